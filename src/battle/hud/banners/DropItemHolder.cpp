/*
 * Fills a scrolling grid with what a battle has dropped and opens a detail window for a tile.
 * ScrollHolder's setup passes on the tile prefab and the touch handlers, and show then rebuilds
 * the list from sorted ElemInfo entries. Each tile paints itself from its entry in reset. The grid
 * owns at most one detail window, which it closes before opening another and when it is destroyed.
 */
#include "battle/hud/banners/DropItemHolder.h"
#include "battle/hud/BattleUICtrl.h"
#include "screens/shop/ItemWin.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleWindow.h"
#include <algorithm>

COMPONENT(BattleUI::DropItem::Elem)
COMPONENT(BattleUI::DropItem::ScrollHolder)

namespace BattleUI::DropItem {

// The mask is asked first, so a masked cube is sorted with the boxes and not with the cubes.
ElemInfo::ElemInfo(const UIDropItems::Info& drop)
    : id(drop.catId),
      tresureType(drop.tresureType),
      amount(drop.amount),
      group(drop.isMask                                                  ? 1
            : drop.category == int(CatalogTableAccessor::Category::Cube) ? 0
                                                                         : 2) {
    // An id without a catalog line keeps priority 0, and so does a masked drop, even if it has a
    // line.
    const auto* line = CatalogTableAccessor::lineOf(id);
    if (line && !drop.isMask) sortPriority = line->sortPriority;
}

// --- a tile

void Elem::fields(engine::Fields& f) {
    Holders::Elem<ElemInfo>::fields(f);
    f("amount_", amount_);
    f("img_", img_);
    f("treasures_", treasures_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Holders::Entry& info) {
    ElementBase::reset(parent, info);
    const ElemInfo& drop = *Info();
    // Type 1 takes the first colour. Type 0 wraps round to the largest size_t, which fails the
    // range check below, so no colour is read for it.
    const size_t box = size_t(drop.tresureType) - 1;
    if (img_) img_->object()->setActive(drop.tresureType > 0);
    if (img_ && box < treasures_.size()) img_->setColour(treasures_[box]);
    if (amount_) amount_->setText(drop.tresureType ? "" : "×" + std::to_string(drop.amount));
}

// --- the grid

void ScrollHolder::setup(Holders::TexManager* texMngr) {
    constexpr int lineCount = 4;
    // The width of a tile is read from the height of the row prefab, so row_ must be set before
    // this call.
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = Holders::Holder::BlanckElementAlignType::BottomXBottomY,
               .defaultElementWidth = row_->rectTransform()->sizeDelta().y,
               .defaultLineCount = lineCount,
               .maxLineCount = lineCount,
               .minLineCount = lineCount,
               .onHoldingBegin = [this](const Info& drop) { openDetail(*drop); },
               .onShortTapped =
                   [this](const Info& drop) {
                       // A box stays silent, as openDetail does nothing for it.
                       if (!drop->tresureType) Sound::Player::playSE("button_positive");
                       openDetail(*drop);
                   }});
}

void ScrollHolder::show(const UIDropItems& drops) {
    removeAll();
    std::vector<Info> all;
    for (const auto& list : {drops.CubeList(), drops.TresureList(), drops.NoneMaskList()})
        for (const auto& drop : list) all.push_back(std::make_shared<ElemInfo>(drop));
    // The group counts first, then the priority: (0, 9) comes before (1, 0), and that before (2,
    // 3). The sort is stable, so equal pairs keep the order of the lists above.
    std::ranges::stable_sort(all, {}, [](const Info& drop) { return std::pair(drop->group, drop->sortPriority); });
    for (const Info& drop : all) pushBack(drop);
}

void ScrollHolder::openDetail(const ElemInfo& drop) {
    auto* display = BattleUICtrl::Instance();
    if (drop.tresureType || !display) return;
    closeDetailWindow();
    detWin_ = Common::ItemWin::RewardItemDetailWindow::create(display->getImportantMessageRoot(), drop.id,
                                                              "ITEM_WINDOW_MSG_DETAIL_TITLE", drop.amount, nullptr);
}

void ScrollHolder::closeDetailWindow() {
    // The reference is emptied before the window closes, so a second call finds nothing to close.
    if (const auto window = std::exchange(detWin_, nullptr)) window->close();
}

void ScrollHolder::destroyed() {
    ScrollHolderSingle::destroyed();
    // The window was created on the display's message root, not in this grid, so it has to be
    // closed by hand.
    closeDetailWindow();
}

}
