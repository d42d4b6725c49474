/*
 * Lays covers over the treasures and lifts them in turn. setup() makes the covers and numbers
 * them, leaving open treasures out of the count; update() compares a running clock with those
 * numbers, and stop() switches the object off, which is what IsFinish() looks at.
 */
#include "screens/result/ChestCovers.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"

namespace Pages::Frame::StageResult::SubPages::Reward {

COMPONENT(ChestCovers)

constexpr float OpeningTime = 0.5f;

void ChestCovers::fields(engine::Fields& f) {
    f("coverTemplates_", coverTemplates_);
    f("elemRoot_", elemRoot_);
    f("slotNumX_", slotNumX_);
    f("slotNumY_", slotNumY_);
    f("delay_", delay_);
}

void ChestCovers::setup(const std::vector<int>& rarityList, float preDelay) {
    timeCnt_ = -preDelay;
    elem_.assign(std::min(rarityList.size(), size_t(slotNumX_ * slotNumY_)), {});
    maxIdx_ = -1;
    for (size_t i = 0; i < elem_.size(); i++) {
        // A rarity above the number of templates takes the last one: 5 with three templates gives
        // the third.
        const int rarity = std::min(rarityList[i], int(coverTemplates_.size()));
        if (rarity > 0) elem_[i] = {engine::instantiate(coverTemplates_[size_t(rarity - 1)], elemRoot_), ++maxIdx_};
    }
    if (maxIdx_ < 0) object()->setActive(false);
}

void ChestCovers::update(float dt) {
    if (!object()->isActive() || elem_.empty()) return;
    timeCnt_ += dt;
    for (const Elem& each : elem_)
        if (each.anim) each.anim->setFlag("Visible", !isForceFinish_ && timeCnt_ < float(each.idx) * delay_);
    // Three covers with a delay of 0.3 open at 0, 0.3 and 0.6; all is switched off after 0.5 + 0.9
    // = 1.4 seconds.
    if (timeCnt_ > OpeningTime + (isForceFinish_ ? 0 : delay_ * float(maxIdx_ + 1))) stop();
}

void ChestCovers::forceFinish() {
    if (std::exchange(isForceFinish_, true)) return;
    // From here on OpeningTime alone is waited for, so the clock has to start anew, even out of
    // the preDelay.
    timeCnt_ = 0;
}

void ChestCovers::stop() {
    object()->setActive(false);
    for (const Elem& each : elem_)
        if (each.anim) each.anim->object()->setActive(false);
}

}
