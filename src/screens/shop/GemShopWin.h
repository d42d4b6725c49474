#pragma once
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Image;
class Sprite;
}

// The window that sells gems for money, and how a purchase goes.
namespace Common::GemShopWin {

// --- the products

namespace Holder {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    base::Hash cId, bonusId; // no bonus: 0
    std::string name, productId, spriteName_;
    int pgem = 0, fgem = 0, price = 0, bonusAmount = 0; // paid and free gems; yen
    float sortPriority = 0;
    std::optional<int64_t> expireAt; // the end of the sale, where it is shown

    base::Hash CatId() const override { return cId; }
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    struct VisSwitcher {
        bool include = true;
        engine::Ref<engine::Object> obj; // may be missing
        void fields(engine::Fields& f);
    };
    static std::string calcBreakdown(int paid, int free, engine::Colour colour); // nothing without free ones
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    float calcWidth() override { return width_; }

private:
    void showBonus(const ElemInfo& info);

    engine::Ref<::UI::UITextEx> nameLbl_, breakdown_, bonusNameLbl_, bonusAmountLbl_, bonusLimitLbl_;
    engine::Ref<::UI::NumericText::Root> price_, priceZAV_;
    engine::Colour breakdownColor_ = engine::Colour::white();
    engine::Ref<engine::Image> bonusImage_;
    std::vector<engine::Ref<engine::Sprite>> bonusIcons_; // for one, for two …
    std::vector<VisSwitcher> visFreeGem_, visBonus_;
    float normalHeight_ = 145, bonusHeight_ = 345, width_ = -1;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    bool LinkSel2CatIcon() const override { return false; }
};

}

// --- the window

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using SimpleWindow = Sub::UI::SimpleWindow::SimpleWindow;
    using Action = std::function<void()>;
    using OnClosed = std::function<void(SimpleWindow*)>;

    // `onClose` runs when she leaves by the button or has bought something, `onClosed` when the window is gone.
    static void create(TexMngr* texMngr, Action onClose = {}, engine::RectTransform* parent = nullptr,
                       OnClosed onClosed = {});
    static void createForSeasonal(TexMngr* texMngr, Action onClose = {}, engine::RectTransform* parent = nullptr,
                                  OnClosed onClosed = {}); // only what comes with a bonus

    // Whether what was paid for earlier is credited when the store tells of it, without a window.
    static void setReprocceingPurchasing(bool flag);

    using BodyBase::setup;
    using ProductPtr = std::shared_ptr<Holder::ElemInfo>;
    void close();
    void onCheckAndPayment(const ProductPtr& product);
    void onPayment(const ProductPtr& product, const std::optional<std::string>& password);
    static std::string calcName(base::Hash catId, int amount);
    void fields(engine::Fields& f) override;

private:
    struct Options {
        bool isSeasonal;
        TexMngr* texMngr;
        Action onClose;
        engine::RectTransform* parent;
        OnClosed onClosed;
    };
    static void create(const Options& options);
    void setup(const Options& options);
    void resetItemHolder();
    void purchase(const ProductPtr& product);

    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<Holder::ScrollHolder> itemHolder_;
    std::vector<engine::Ref<::UI::UIButtonEx>> webviewButton_;
    engine::Ref<::UI::UITextEx> emptyText_;
    TexMngr* texManager_ = nullptr;
    Action onClose_;
    OnClosed onClosed_;
    engine::Ref<engine::RectTransform> parent_;
    bool isSeasonal_ = false;
    engine::Serial apiDisp_;
};

// Tells that it has worked.
class Result : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(Body::OnClosed onClosed, engine::RectTransform* parent);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<::UI::UITextEx> title_, desc_;
};

}
