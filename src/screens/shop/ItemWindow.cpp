/*
 * Shows what the player owns in a window with four tabs, each with a list of its own. At the start
 * and at each change of tab, the entries are collected anew from UserStatus, put into the holder
 * of that tab, and the holders are shown or hidden. A tap goes from the holder to its
 * ScrollHolder, which opens the details.
 */
#include "screens/shop/ItemWindow.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/StrId.h"
#include "screens/catalog/CatalogSortList.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/TabButton.h"
#include "ui/pages/Way.h"
#include "user/UserStatus.h"
#include <algorithm>

namespace Common::ItemWin {

COMPONENT(ScrollHolder)
COMPONENT(ItemHolder)
COMPONENT(ItemWindow)

using CatalogHolder::ElemInfo;
using Category = CatalogTableAccessor::Category;

// The texture manager is asked for inside the closure, so not while static objects are being built
// but when the way is taken.
static const Pages::Way way{"Items", [] { ItemWindow::create(Game::TexManager()); }};

// --- one list

void ScrollHolder::onTapped(const Info& info) {
    // Works with the list's own entry. If the list doesn't have the tapped one, there is neither
    // sound nor window.
    auto* elem = findElemData(info.get());
    if (!elem) return;
    ::Sound::Player::playSE("button_positive");
    showElemDetailWin(elem);
}

void ItemHolder::fields(engine::Fields& f) { f("scrollHolder_", scrollHolder_); }

void ItemHolder::setup(TexClusterForImage::ManagerRoot* texMngr) {
    scrollHolder_->setup(texMngr, [this](const Info& info) { onTapped(info); });
}

void ItemHolder::reset(const std::vector<Info>& infos) {
    // Without this the entries of an earlier visit to the tab would stay beside the new ones.
    scrollHolder_->removeAll();
    scrollHolder_->pushAll(infos);
}

// --- the window

ItemWindow::ItemWindow() = default;
ItemWindow::~ItemWindow() = default;

void ItemWindow::fields(engine::Fields& f) {
    f("tabBtn_", tabBtn_);
    f("normalItemHolder_", normalItemHolder_);
    f("cosItemHolder_", cosItemHolder_);
    f("acsItemHolder_", acsItemHolder_);
    f("otherItemHolder_", otherItemHolder_);
}

FullscreenWindow::RootFrame* ItemWindow::create(TexClusterForImage::ManagerRoot* texMngr,
                                                std::function<void(ItemWindow*)> onClose) {
    return showCore(
        "ItemWindow", Configs::getMessageStr("ITEM_WINDOW_MSG_TITLE"), std::nullopt,
        [texMngr](ItemWindow* body, engine::Unit) { body->setup(texMngr); }, std::move(onClose), true);
}

void ItemWindow::setup(TexClusterForImage::ManagerRoot* texMngr) {
    for (const auto& holder : {otherItemHolder_, cosItemHolder_, acsItemHolder_, normalItemHolder_})
        holder->setup(texMngr);
    // Has to exist before the first tabChanged(), because the Normal tab sorts with it.
    sortList_ = std::make_unique<SortFilterWin::SortList>();
    // -1 stands for no tab before, which makes the first one appear at once. The handler is
    // attached afterwards, so this direct call alone does the first filling.
    tabChanged(-1, 0);
    tabBtn_->onChanged = [this](int before, int after) { tabChanged(before, after); };
}

ItemHolder& ItemWindow::holderOf(ViewMode mode) const {
    switch (mode) {
    case ViewMode::Cos: return *cosItemHolder_;
    case ViewMode::Acs: return *acsItemHolder_;
    case ViewMode::Other: return *otherItemHolder_;
    default: return *normalItemHolder_;
    }
}

void ItemWindow::tabChanged(int before, int after) {
    // Set before anything else, since ownedThings() collects for mode_ and not for a parameter.
    mode_ = ViewMode(after);
    holderOf(mode_).reset(ownedThings());
    // From tab 1 to 3 isForward is true, from 3 to 1 false. The list that comes and those that go
    // get the same direction.
    const bool isImmediate = before < 0, isForward = before < after;
    // All the other holders are hidden, not just the one left, because the first call has no tab
    // to leave.
    for (const ViewMode mode : {ViewMode::Normal, ViewMode::Cos, ViewMode::Acs, ViewMode::Other}) {
        if (mode == mode_)
            holderOf(mode).show(isImmediate, isForward);
        else
            holderOf(mode).hide(isImmediate, isForward);
    }
}

SortFilterWin::SaveData ItemWindow::getNormalItemSortSaveData() const {
    return {SORT_SAVE_NAME, nullptr, sortList_->createSortSetting("SORT_ITEMLIST")};
}

static bool isOther(base::Hash id) {
    switch (CatalogTableAccessor::categoryOf(id)) {
    case Category::Present:
    case Category::Consume:
    case Category::Event:
    // The three cases above end here too, so everything in these four categories is listed except
    // this one ticket.
    case Category::Ticket: return id != StrId::cnv("ticket_010_01"); // which counts as a currency
    default: return false;
    }
}

std::vector<ItemHolder::Info> ItemWindow::ownedThings() const {
    std::vector<ItemHolder::Info> things;
    const auto add = [&](const auto& items, auto isListed) {
        for (const auto& item : items)
            if (isListed(item.id)) things.push_back(std::make_shared<ElemInfo>(item.id, item.amount));
    };
    const auto all = [](base::Hash) { return true; };
    const auto user = UserStatus::Instance();
    switch (mode_) {
    case ViewMode::Normal:
        add(user->itemList, [](base::Hash id) { return CatalogTableAccessor::categoryOf(id) == Category::Material; });
        add(user->memocaList, all);
        // This tab follows the sort setting and returns at once; the sort by priority below would
        // undo that order.
        sortList_->sort(things, *getNormalItemSortSaveData().sortSetting);
        return things;
    case ViewMode::Cos:
        // The list holds bare ids, so these entries are made without an amount, as are the
        // accessories.
        for (const base::Hash id : user->costumeList) things.push_back(std::make_shared<ElemInfo>(id));
        break;
    case ViewMode::Acs:
        for (const base::Hash id : user->accessoryList) things.push_back(std::make_shared<ElemInfo>(id));
        break;
    case ViewMode::Other:
        add(user->itemList, isOther);
        add(user->exResourceList, all);
        break;
    }
    // Stable, so equal priorities keep the order of collecting: in the Other tab, things from
    // itemList stay before those from exResourceList.
    std::ranges::stable_sort(things, {}, &ElemInfo::sortPriority);
    return things;
}

}
