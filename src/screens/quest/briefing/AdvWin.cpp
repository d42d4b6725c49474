/*
 * Fills a scrolling side panel with rows that each pair a catalog entry with its points text. Body
 * keeps the list and hands the entries to the scroll holder, which shows them through Elem rows.
 * Hiding stores the scroll position, and showing builds the rows again at that position.
 */
#include "screens/quest/briefing/AdvWin.h"
#include "app/Configs.h"
#include "screens/catalog/CatalogName.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::AdvWin {

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::fields(engine::Fields& f) {
    ElemCore::fields(f);
    f("target_", target_);
    f("charaName_", charaName_);
    f("point_", point_);
    f("rarity_", rarity_);
}

void Elem::firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           Common::PageLayout::BaseHolders::TexManager* texManager) {
    ElemCore::firstInitialize(slidableDirection, texManager);
    charaName_->setup(texManager);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    ElemCore::reset(parent, entry);
    const auto info = Info();
    const auto* line = CatalogTableAccessor::lineOf(info->id);
    const bool isChara = info->kind == ElemInfo::Kind::Chara;
    // One row serves both kinds, so each reset switches every label on or off; otherwise a row
    // that showed a character could keep its stars for an item.
    target_->object()->setActive(!isChara);
    rarity_->object()->setActive(isChara);
    charaName_->object()->setActive(isChara);
    if (isChara) {
        charaName_->setName(info->id);
        // An id without a catalog line shows 0 stars here, and an empty name in the other branch.
        rarity_->setText(Configs::getMessageStr("P_QUESTTOP_MSG_BRIEF_STAR") + std::to_string(line ? line->rarity : 0));
    } else {
        target_->setText(line ? Configs::getMessageStr(line->getName()) : "");
    }
    point_->setText(info->pts);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .holdingMode = Common::PageLayout::BaseHolders::HoldingModeType::NoChange,
               .slidableDirection = Common::PageLayout::BaseHolders::SlidableDirectionType::BothUpDown});
}

}

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("anim_", panel_.anim_, "Panel; ReVisible!");
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr) { holder_->setup(texMngr); }

// The list comes by value, so show() can pass list_ itself: the copy is moved back in. viewPos
// isn't kept, so a later show() starts from panel_.lastViewPos_ instead.
void Body::resetupList(float viewPos, List list) {
    list_ = std::move(list);
    holder_->removeAll();
    for (const auto& each : list_) holder_->push(each);
    holder_->resetViewPos(viewPos);
}

void Body::show() {
    resetupList(panel_.lastViewPos_, list_);
    panel_.setVisible(true);
}

void Body::hide() {
    // Only a visible panel has its position stored, so a second hide() leaves the first one's
    // value alone.
    if (panel_.visible_) panel_.lastViewPos_ = holder_->ViewPos();
    panel_.setVisible(false);
}

}
