/*
 * Declares the entries and rows of the cube list and the two dialogs around it. An entry carries
 * its dealer's number, which AnalyzeWindow sets and the row's ElemAttachment reads on its own,
 * without a call between them. Both dialogs are opened through a static create() that hands its
 * arguments to a private setup().
 */
#pragma once
#include "screens/catalog/ScrollHolder_Old.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace engine {
class Image;
}

namespace Pages::Frame::HomeTop::AnalyzeWin {

// The player's cubes, one by one. One that lies at a dealer has his number.
namespace ScrollHolder {

// One entry is one cube, not one kind. `uniId` tells those of the same id apart; AnalyzeWindow
// numbers them from 0.
struct ElemInfo : Common::CatalogHolder::ElemInfo {
    ElemInfo(base::Hash id, int64_t uniId) : Common::CatalogHolder::ElemInfo(id, -1, uniId) {}
    int Num() const { return num_; } // of the dealer; -1: none
    // The number counts from 0 and has to match the cube's place in AnalyzeWindow's elemInfo_. It
    // doesn't touch isSelected, so whoever takes a cube back has to clear both.
    void numSelect(int num) { num_ = num; }
    void outSelect() { num_ = -1; }

private:
    int num_ = -1;
};

class ScrollHolder : public Common::CatalogHolder::ScrollHolder_Old {
public:
    bool LinkSel2CatIcon() const override { return false; }

protected:
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   Common::PageLayout::BaseHolders::InnerElemData* elem) override;
};

class ElemAttachment : public Common::CatalogHolder::ElemAttachment {
public:
    using Info = std::shared_ptr<Common::CatalogHolder::ElemInfo>;
    using ShowMode = Common::CatalogHolder::ShowMode;
    void reset(Common::CatalogHolder::Elem* parent, const Info& info) override;
    void update(float dt, ShowMode mode) override;
    // Draws even if nothing has changed, unlike update().
    void refreshShowMode(ShowMode mode) override;
    void fields(engine::Fields& f) override;

private:
    void show(ShowMode mode);
    engine::Ref<engine::Object> normalDealerFrame_, normalSelector_, detailDealerFrame_, detailSelector_;
    engine::Ref<engine::Image> normalDealerNum_, detailDealerNum_;
    // Indexed by dealer number, so their order must be that of the dealers.
    std::vector<engine::Ref<engine::Sprite>> dealerSprite_;
    ShowMode mode_ = ShowMode::Simple; // as it was drawn, with the next two
    bool lastSelected_ = false;
    int num_ = -1;
};

}

// What a cube is.
class CubeInfoWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Category = CatalogTableAccessor::Category;
    using OnClose = std::function<void(CubeInfoWindow*)>;
    // `category` must be Cube; another one ends in Error::stop().
    static void create(engine::RectTransform* parent, base::Hash id, const std::string& titleId, Category category,
                       OnClose onClose);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(base::Hash id, const std::string& titleId, Category category, const OnClose& onClose);
    engine::Ref<::UI::UIButtonEx> closeButton_;
    engine::Ref<::UI::UITextEx> title_, name_, detail_;
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
};

// Before all cubes are sold.
namespace CautionSellWindow {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(engine::RectTransform* parent, std::function<void()> onSubmit);
    // Static and public, so the count can be had without opening the dialog.
    static int64_t ownedCubes();
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(const std::function<void()>& onSubmit);
    engine::Ref<::UI::UITextEx> desc_, resultLbl_;
    // No field holds the toggle's state; whether yesBtn_ is interactable tells it.
    engine::Ref<::UI::UIButtonEx> yesBtn_, noBtn_, realySellToggle_;
    engine::Ref<engine::Object> realySellCheckMark_;
};

}

}
