/*
 * Shows the points of the last battle in two steps. First the numbers are put to zero and the
 * battle's time is written; later each number gets its real target, and a routine waits for the
 * total to arrive before it switches the flash on. Both steps fetch the result afresh and do
 * nothing without one.
 */
#include "screens/result/Score.h"
#include "base/Format.h"
#include "battle/BattleResult.h"
#include "battle/BattleScoreInfo.h"
#include "engine/animation/Animator.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::StageResult::SubPages {

COMPONENT(Score)

void Score::fields(engine::Fields& f) {
    f("attack_", attack_);
    f("support_", support_);
    f("time_", time_);
    f("timeBonus_", timeBonus_);
    f("hpBonus_", hpBonus_);
    f("total_", total_);
    f("countUpAnim_", countUpAnim_);
}

static std::shared_ptr<BattleResult> played() {
    const auto& result = UserStatus::Instance()->btlResult;
    return result && result->scoreInfo ? result : nullptr;
}

void Score::setup() {
    const auto result = played();
    if (!result) return;
    for (const Number& number : {attack_, support_, timeBonus_, hpBonus_, total_}) number->setTargetValue(0, true);
    const int seconds = int(result->totalTime);
    // 125.8 seconds are cut to 125 and read 2:05.
    time_->setText(base::format("{0}:{1:00}", seconds / 60, seconds % 60));
    if (countUpAnim_) countUpAnim_->object()->setActive(false);
}

void Score::countup() {
    const auto result = played();
    if (!result) return;
    const BattleScoreInfo& score = *result->scoreInfo;
    attack_->setTargetValue(score.DefeatPoint);
    support_->setTargetValue(score.SupportPoint);
    timeBonus_->setTargetValue(score.TimeBonusPoint);
    hpBonus_->setTargetValue(score.HPBonusPoint);
    total_->setTargetValue(score.Point);
    // Without this a second call would leave two routines waiting for the same total.
    playEffectCor_.stop();
    playEffectCor_ = start(playEffect());
}

engine::Routine Score::playEffect() {
    while (total_->CurrentValue() != total_->TargetValue()) co_await engine::nextFrame();
    // A battle worth nothing gets no flash.
    if (total_->TargetValue().value_or(0) > 0 && countUpAnim_) countUpAnim_->object()->setActive(true);
}

}
