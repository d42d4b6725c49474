#pragma once
#include "screens/catalog/EDtlRoot.h"
#include "screens/laboratory/ArmaBlock.h"
#include "ui/pages/SubPageRoot.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace Common::UI {
class FavBtn;
namespace TabButton {
class Root;
}
}
namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace engine {
class Graphic;
}

namespace Pages::Frame::Laboratory::SubPages {

using ArmamentTop::SubPages::ArmamentList::ArmaBlock;
using ArmamentTop::SubPages::ArmamentList::ElemInfo;
using ArmamentTop::SubPages::ArmamentList::ElemPtr;

// Lets the workshop behind a page become dim and blurred, and clear again.
class BlurFade : public ComponentEx {
public:
    static constexpr int INFRAME = 10, OUTFRAME = 3, COL = 120;
    void blurIn(engine::Graphic* blur, float delay, std::function<void()> cb);
    void blurOut(engine::Graphic* blur, std::function<void()> cb);

private:
    engine::Routine fade(engine::Ref<engine::Graphic> blur, float delay, bool isIn, std::function<void()> cb);
};

// What all pages of the laboratory have on which the player chooses pieces: a list for each place, its order, how much
// she owns, and the picture behind that fades.
class WorkPage : public Common::PageLayout::SubPageBase, public ArmaBlock::Owner {
public:
    using Category = ArmaBlock::Category;
    Category CurTab() const override { return curTab_; }
    void fields(engine::Fields& f) override;

protected:
    using Text = engine::Ref<::UI::UITextEx>;
    using Button = engine::Ref<::UI::UIButtonEx>;

    void setupWork(TexManager* texManager, engine::Graphic* blur, const std::string& whatToChoose); // a message
    void setMessage(const std::string& whatToChoose);
    void showTab(int tab);
    void refill(); // after pieces have changed
    void refreshCapacityText();
    ArmaBlock& block() const { return *armaBlocks_[size_t(curArmaBlkIdx_)]; }
    bool onTappedBackBtnCore() override;

    engine::Ref<Common::UI::TabButton::Root> tab_;

private:
    void openSort();
    void setSortLabel();

    engine::Ref<ArmaBlock> armaBlockTemplate_, armaBlocks_[2]; // which take turns
    engine::Ref<engine::RectTransform> armaBlocksRoot_;
    Button sortButton_;
    Text sortType_, sortAscDsc_, capCurrent_, capMax_, selectMsg_;
    engine::Ref<BlurFade> blur_;
    engine::Ref<engine::Graphic> blurBody_;
    int curArmaBlkIdx_ = 0;
    Category curTab_ = Category::WeaponL;
    bool isFiltered_ = false; // what was hidden the last time is seen first
    enum class Way { FadingIn, Here, FadingOut, Gone } way_ = Way::FadingIn;
};

// The piece that is chosen on pages that work on one: all about it, and who wears it.
class ChosenPiece : public ComponentEx {
public:
    void setup(SubPages::WorkPage::TexManager* texManager, std::function<void()> onFavourite);
    void show(const ElemPtr& elem); // null: none
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> panel_;
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> equipping_, nameRarerity_;
    engine::Ref<Common::UI::FavBtn> favBtn_;
    engine::Ref<::UI::UIButtonEx> detailBtn_;
    Common::CatalogHolder::EDRInst::Templates templates_;
    Common::CatalogHolder::EDRInst edr_;
    SubPages::WorkPage::TexManager* texManager_ = nullptr;
    ElemPtr elem_;
};

// One of the pieces that are to be given up. A tap takes it back.
class SelectedItem : public ComponentEx {
public:
    void setup(SubPages::WorkPage::TexManager* texManager, std::function<void(const ElemPtr&)> onClick);
    void show(const ElemPtr& elem); // null: none
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UIButtonEx> btn_;
    ElemPtr info_;
};

// Pages on which pieces are given up, at most ten at once.
class GivingPage : public WorkPage {
public:
    static constexpr size_t SELECT_MAX = 10;
    void prepare(ElemInfo& elem) override;
    void fields(engine::Fields& f) override;

    // What the levels of a piece have cost, as far as it comes back.
    static int64_t worthOf(const ElemInfo& elem);

protected:
    void setupItems();
    bool selectItem(const ElemPtr& elem); // true: it was added; else it was taken back, or there is no room
    bool mayGive(const ElemInfo& elem);   // else the player hears why not
    bool isSelected(const ElemInfo& elem) const;
    bool isInUse(const ElemInfo& elem) const;
    static void removeOwned(const std::vector<ElemPtr>& pieces); // the server has taken them
    virtual void refreshItems();

    std::vector<ElemPtr> selected_;

private:
    std::vector<engine::Ref<SelectedItem>> items_;
};

}
