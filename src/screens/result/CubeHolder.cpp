/*
 * Lists the cubes in the order of their priority and plays their opening. push() finds the place,
 * then setPlayTime() gives each cube the time at which it opens and works out how long the whole
 * takes. Each Elem runs its own clock against that time, while ScrollHolder counts down to the end
 * and scrolls back. Whether a cube has opened is kept in its ElemInfo, so it is still known when
 * another element shows that cube.
 */
#include "screens/result/CubeHolder.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "screens/result/ChestHolder.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::StageResult::SubPages::Reward::CubeHolder {

COMPONENT(Pattern)
COMPONENT(Elem)
COMPONENT(ScrollHolder)

ElemInfo::ElemInfo(const std::string& idText, int amount, int type)
    : id(StrId::cnv(idText)), amount(amount), type(type) {
    if (const auto* line = CatalogTableAccessor::lineOf(id)) sortPriority = line->sortPriority;
}

void Pattern::fields(engine::Fields& f) {
    f("imgRoot_", imgRoot_);
    f("amtRoot_", amtRoot_);
}

// --- a cube

void Elem::fields(engine::Fields& f) {
    BaseHolders::Elem<ElemInfo>::fields(f);
    f("amount_", amount_);
    f("patterns_", patterns_);
    f("anim_", anim_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const BaseHolders::Entry& info) {
    BaseHolders::Elem<ElemInfo>::reset(parent, info);
    amount_->setText(std::to_string(Info()->amount));
    for (const auto& pattern : patterns_) pattern->object()->setActive(false);
    isPlay_ = false;
    // A cube that has opened before doesn't wait for its turn again when it comes back into view.
    if (Info()->isPlayed) Info()->time = 0;

    const auto* line = CatalogTableAccessor::lineOf(Info()->id);
    // Rarity 4 gives place 2, the third pattern, and below that the trigger "Rare3", or "Rare32"
    // if the cube has been played. Rarities up to 2, and ids without a line, share place 0. Past
    // the last pattern there is neither pattern nor trigger.
    const size_t place = size_t(std::max(line ? line->rarity - 2 : 0, 0));
    current_ = place < patterns_.size() ? patterns_[place] : nullptr;
    trigger_.clear();
    if (!current_) return;
    // There is one picture and one number for all patterns, so both move into the pattern that is
    // about to be shown.
    if (artImageRoot_) artImageRoot_->setParent(current_->imgRoot_, false);
    amount_->transform()->setParent(current_->amtRoot_, false);
    trigger_ = "Rare" + std::to_string(place + 1) + (Info()->isPlayed ? "2" : "");
}

void Elem::update(float dt) {
    BaseHolders::Elem<ElemInfo>::update(dt);
    if (isPlay_ || !Info()) return;
    elapsedTime_ += dt;
    if (elapsedTime_ > Info()->time) play();
}

void Elem::play() {
    // The flag in the info belongs to the cube, isPlay_ to this element; the latter is cleared at
    // each reset().
    Info()->isPlayed = isPlay_ = true;
    if (current_) current_->object()->setActive(true);
    if (!trigger_.empty()) anim_->setTrigger(trigger_);
}

// --- the list

void ScrollHolder::fields(engine::Fields& f) {
    PrizeList::fields(f);
    f("elementTemplate_", elementTemplate_);
}

void ScrollHolder::setup(BaseHolders::TexManager* texManager) {
    setupCore({.texMngr = texManager,
               .elementPrefab = elementTemplate_,
               .scrollDirection = ScrollDirectionType::Horizontal,
               .pivot = PivotType::Bottom,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .defaultElemLocalScale = 0.85f,
               .defaultElementWidth = 162.5f,
               .slidableDirection = BaseHolders::SlidableDirectionType::BothUpDown});
}

void ScrollHolder::push(const Info& info) {
    BaseHolders::InnerElemData* before = nullptr;
    // Equal priorities keep the order in which they were pushed: a 2 put into 1, 2, 2, 5 goes
    // behind the second 2. before stays null if the new one belongs in front of all.
    for (auto* each = firstElemData(); each && infoOf(each)->sortPriority <= info->sortPriority;
         each = each->NextElem())
        before = each;
    pushAfter(before, info);
}

void ScrollHolder::setPlayTime() {
    int visible = 0;
    // With three cubes in view the last one opens at 0, the next at 0.3 and the first of them at
    // 0.6. Those out of view get 0 and open as soon as an element shows them.
    for (auto* each = lastElemData(); each; each = each->PrevElem())
        infoOf(each)->time = each->IsVisible() ? float(visible++) * INTERVAL_OPEN_TIME : 0;
    // For three cubes both times are 1.5: 3 * 0.3 + 0.6 until the end, and 3 * 0.5 for the
    // scrolling.
    finishTime_ = visible > 0 ? float(visible) * INTERVAL_OPEN_TIME + WAIT : 0;
    scrollTime_ = float(visible) * SCROLL_TIME;
}

void ScrollHolder::eachUpdate() {
    const engine::Ref<ScrollHolder> self(this); // a tap may close the page
    PrizeList::eachUpdate();
    if (!self) return;
    // The game's own clock may stand still since the battle.
    const float dt = engine::Time::delta();
    if (finishTime_ > 0) finishTime_ -= dt;
    // The scrolling waits until only WAIT is left, which is after 0.9 of those 1.5 seconds.
    // scrollBaseTime_ keeps the full length, so the position runs from 1 down to 0.
    if (finishTime_ < WAIT && scrollTime_ > 0) {
        if (scrollBaseTime_ <= 0) scrollBaseTime_ = scrollTime_;
        scrollTime_ -= dt;
        resetViewPos(std::clamp(scrollTime_ / scrollBaseTime_, 0.f, 1.f));
    }
    if (isPlayedSE_ || AllActiveElemObj().empty()) return;
    isPlayedSE_ = true;
    ::Sound::Player::playSE("jgl_get_treasure");
}

void ScrollHolder::forceFinish() {
    if (std::exchange(isForceFinish_, true)) return;
    for (const Info& each : Elements()) each->time = 0;
    // A countdown that has already run below 0 is left alone, so a finished list doesn't become
    // unfinished again.
    if (finishTime_ >= 0) finishTime_ = 0.5f;
    resetViewPos(0);
    scrollTime_ = 0;
}

}
