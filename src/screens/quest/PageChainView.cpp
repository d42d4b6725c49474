/*
 * Keeps a row of plates in step with the history of sub pages. The history side compares the new
 * list with the one it noted last, takes off the plates from the first difference on and puts on
 * the new ones. The view side packs the shown plates at the front of a fixed array, so the first
 * null marks the end, and its update eases the first plate so that the row stays centred.
 */
#include "screens/quest/PageChainView.h"
#include "core/Diagnostics.h"
#include "math/Statics.h"
#include "screens/quest/briefing/StoryBriefing.h"
#include "screens/quest/lists/ChapterList.h"
#include "screens/quest/lists/StorySecList.h"
#include "screens/quest/lists/StoryTop.h"
#include "screens/quest/lists/UpdateSecList.h"
#include "screens/quest/lists/UpdateTop.h"

namespace Pages::Frame::QuestTop {

COMPONENT(PageChainView)

using Error = Diagnostics::Error;

void PageChainView::OnePage::fields(engine::Fields& f) {
    f("root", root);
    f("anim", anim);
    f("posY", posY);
}

void PageChainView::fields(engine::Fields& f) {
    f("pages_", pages_);
    f("dletaPos_", dletaPos_);
    f("posEasingHL_", posEasingHL_);
}

int PageChainView::last() const { return int(std::ranges::find(curShowPages_, nullptr) - curShowPages_.begin()) - 1; }

void PageChainView::push(PageType type) {
    const OnePage& page = pages_.at(size_t(type));
    page.root->object()->setActive(true);
    if (std::ranges::count(curShowPages_, &page))
        return Error::warn("same type page is pushed:" + std::to_string(int(type)));
    const int before = last();
    curShowPages_.at(size_t(before + 1)) = &page;
    // Each later plate is a child of the one before it, so moving the first moves the whole row.
    page.root->setParent(before < 0 ? rectTransform() : curShowPages_[size_t(before)]->root.get(), false);
    // A lone plate starts at once where update would bring it; a later one needs only its gap from
    // its parent.
    page.root->setAnchoredPosition(before < 0 ? engine::Vector2{-0.5f * page.root->size().x, page.posY}
                                              : engine::Vector2{dletaPos_, 0});
}

void PageChainView::pop() {
    const int at = last();
    if (at < 0) return Error::warn("already page count = 0");
    std::exchange(curShowPages_[size_t(at)], nullptr)->root->object()->setActive(false);
}

void PageChainView::update(float dt) {
    const int end = last();
    if (end < 0) return;
    // It starts one gap short because the loop adds a gap for each plate: plates of 200 and 100
    // with a gap of 20 give -20 + 220 + 120 = 320.
    float width = -dletaPos_;
    for (int i = 0; i <= end; i++) {
        const OnePage& page = *curShowPages_[size_t(i)];
        if (page.anim && page.anim->isInitialized()) page.anim->setInteger("State", i == end);
        width += page.root->size().x + dletaPos_;
    }
    engine::RectTransform& first = *curShowPages_[0]->root;
    const engine::Vector2 target{-width / 2, curShowPages_[size_t(end)]->posY};
    const float rate = PMath::Statics::calcRateByHalfLife(posEasingHL_, dt);
    first.setAnchoredPosition(first.anchoredPosition() * rate + target * (1 - rate));
}

// --- from the history

using PageType = PageChainView::PageType;

static const PageType* plateOf(std::type_index type) {
    using namespace SubPages;
    static const std::pair<std::type_index, PageType> plates[]{
        {typeid(StoryTop::Main), PageType::Part},      {typeid(UpdateTop::Main), PageType::Part},
        {typeid(StoryChapList::Main), PageType::Chap}, {typeid(StorySecList::Main), PageType::Sec},
        {typeid(UpdateSecList::Main), PageType::Sec},  {typeid(StoryBriefing::Main), PageType::Briefing}};
    const auto found = std::ranges::find(plates, type, &std::pair<std::type_index, PageType>::first);
    return found == std::end(plates) ? nullptr : &found->second;
}

void SubPageHistory2PCV::update(const SubPageTypes& history) {
    const auto [now, before] = std::ranges::mismatch(history, lastHis_);
    const SubPageTypes more(now, history.end());
    // With A, B, C noted and A, D given, the first difference is at B, so C and B go and D comes.
    // A shorter history only takes off, and an equal one changes nothing.
    if (before != lastHis_.end()) popRepeat(*before);
    for (std::type_index type : more) push(type);
}

void SubPageHistory2PCV::push(std::type_index type) {
    lastHis_.push_back(type);
    if (const PageType* plate = plateOf(type))
        pcv_->push(*plate);
    else
        Error::warn("no plate for this sub page");
}

void SubPageHistory2PCV::popRepeat(std::type_index type) {
    while (!lastHis_.empty()) {
        const std::type_index gone = lastHis_.back();
        lastHis_.pop_back();
        // A type without a plate was noted but not pushed, so it must not take a plate off.
        if (plateOf(gone)) pcv_->pop();
        if (gone == type) return;
    }
}

}
