/*
 * Declares the window of the player's belongings, the holder for one tab and the scrolling list
 * inside it. The window chooses a holder by its ViewMode, fills it and shows it, while taps travel
 * the other way, from the holder to the list that opens the details.
 */
#pragma once
#include "screens/catalog/CatalogSortSetting.h"
#include "screens/catalog/ScrollHolder_Old.h"
#include "ui/pages/InPageBlockBase.h"
#include "ui/windows/FullscreenWindow.h"

namespace Common::SortFilterWin {
class SortList;
}
namespace Common::UI::TabButton {
class Root;
}

namespace Common::ItemWin {

class ScrollHolder : public CatalogHolder::ScrollHolder_Old {
public:
    using ScrollHolder_Old::onTapped;
    // The using line above keeps the base's overloads of this name visible, which this one would
    // otherwise hide.
    void onTapped(const Info& info); // shows its details
};

// The list of one tab.
class ItemHolder : public PageLayout::InPageBlockBase {
public:
    using Info = ScrollHolder::Info;
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void reset(const std::vector<Info>& infos); // in their order
    void show(bool isImmediate, bool fadeDirSign) { showCore(isImmediate, fadeDirSign, 0); }
    void onTapped(const Info& info) { scrollHolder_->onTapped(info); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<ScrollHolder> scrollHolder_;
};

// All that the player owns beside characters and armaments.
class ItemWindow : public FullscreenWindow::BodyBaseT<ItemWindow, engine::Unit> {
public:
    // tabChanged() casts the number of the tab straight to this type, so the order must match the
    // buttons: 0 is Normal, 3 is Other.
    enum class ViewMode { Normal, Cos, Acs, Other }; // the tabs, from the left
    static constexpr const char* SORT_SAVE_NAME = "ItemList";

    ItemWindow();
    // Defined in the source file, because the unique_ptr needs the complete SortList to delete it
    // and here it is only declared.
    ~ItemWindow() override;
    static FullscreenWindow::RootFrame* create(TexClusterForImage::ManagerRoot* texMngr,
                                               std::function<void(ItemWindow*)> onClose = nullptr);
    void fields(engine::Fields& f) override;

private:
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void tabChanged(int before, int after);
    ItemHolder& holderOf(ViewMode mode) const;
    SortFilterWin::SaveData getNormalItemSortSaveData() const;
    std::vector<ItemHolder::Info> ownedThings() const; // of this tab

    engine::Ref<UI::TabButton::Root> tabBtn_;
    engine::Ref<ItemHolder> normalItemHolder_, cosItemHolder_, acsItemHolder_, otherItemHolder_;
    ViewMode mode_ = ViewMode::Normal;
    // Null until setup(); only the Normal tab uses it.
    std::unique_ptr<SortFilterWin::SortList> sortList_;
};

}
