#pragma once
#include "screens/shop/exchange/Offer.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/pages/InPageBlockBase.h"

namespace UI {
class UITextEx;
}

namespace Common::ItemShop {

// One of the two lists that the shop shows. It goes with its fade-out.
class RootBase : public PageLayout::InPageBlockBase {
protected:
    bool DestroyWhenHidden() const override { return true; }
};

// The groups that can be traded in.
namespace TitleList {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(Group group);
    Group data;
    float sortPriority;
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }

private:
    std::string spriteName_;
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;

private:
    engine::Ref<::UI::UITextEx> expireAt_;
    engine::Ref<engine::Object> expireAtBase_;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
};

class Root : public RootBase {
public:
    using OnSelected = std::function<void(const Group&)>;
    static Root* show(const Root* blockTemplate, engine::RectTransform* parent,
                      TexClusterForImage::ManagerRoot* texMngr, const std::vector<Group>& groups, bool isBack,
                      OnSelected onSelected);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<ScrollHolder> holder_;
};

}

}
