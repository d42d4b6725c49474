/*
 * Runs two timed gauges on targets, both on a clock that stands still while enemies are paused.
 * The chance gauge empties over its show time and then fades out. The limit gauge is a race
 * between damage and time: play must come first, because it finds the enemy that setParam needs to
 * work out the hit point goal. After that eachUpdate checks the damage, then the time, and
 * stopCore reports the outcome to the enemy and to the callback.
 */
#include "battle/hud/targets/UILockGauges.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/widgets/Canvas.h"
#include "sound/Player.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::Lock::UIChanceGauge)
COMPONENT(BattleUI::Lock::UILimitGauge)

namespace BattleUI::Lock {

// With 0 as the step the gauges freeze but still follow their targets.
static float enemyTime() { return UnitManager::enemyPause_g ? 0 : engine::Time::delta(); }

void UIChanceGauge::fields(engine::Fields& f) {
    f("bar_", bar_);
    f("canvas_", canvas_);
}

void UIChanceGauge::play(UnitBase* owner, TargetBase* target) {
    elapsedTime_ = 0;
    begin(owner, target);
}

void UIChanceGauge::eachUpdate() {
    if (!IsTargetAlive()) return stop();
    constexpr float fadeIn = 0.05f, fadeOut = 0.02f; // shares of its time
    elapsedTime_ += enemyTime();
    // A show time of 0 would divide by zero; with the small floor the gauge is past its end as
    // soon as any time has passed.
    const float share = elapsedTime_ / std::max(0.0001f, showTime_);
    if (bar_) bar_->setRatio(engine::clamp01(1 - share));
    updatePosition();
    // With 10 s to show, it fades in during the first 0.5 s and fades out in the 0.2 s after the
    // end: share = 1.01 gives an alpha of 0.5.
    const float alpha = engine::clamp01(share < 1 ? share / fadeIn : (1 + fadeOut - share) / fadeOut);
    if (canvas_) canvas_->setAlpha(alpha);
    // Alpha is also 0 at the very start, so the share has to be tested as well.
    if (share >= 1 && alpha <= 0) stop();
}

void UILimitGauge::fields(engine::Fields& f) {
    f("words_", words_);
    f("title_", title_);
    f("name_", name_);
    f("bar_", bar_);
    f("circleRoot_", circleRoot_);
    f("time_", time_);
    f("breakPt_", breakPt_);
    f("circleScaleMax_", circleScaleMax_);
    f("circleScaleMin_", circleScaleMin_);
}

void UILimitGauge::play(UnitBase* owner, TargetBase* target) {
    enemy_ = target && target->getUnitBase() ? target->getUnitBase()->EnemyBase() : nullptr;
    if (!enemy_) return UILockBase::stop(); // or this place would be lost
    begin(owner, target);
    isActive_ = true;
    isBreaked_ = false;
    elapsedTime_ = raised_ = 0;
    setTime(0);
    if (breakPt_) breakPt_->object()->setActive(false);
    if (words_) words_->setActive(true);
    const EnemyParams* params = enemy_->enemyParams();
    if (name_ && params) name_->setText(params->limitBreakName.value_or(""));
    // The enemy counts as charging from here until stopCore takes it back.
    enemy_->IsLimitCharging(true);
}

void UILimitGauge::setParam(float time, float hpVal, bool isRatio, OnEnd onEnd) {
    // Without an enemy nothing is taken over, onEnd included.
    if (!enemy_ || !enemy_->UnitBase()) return;
    onEnd_ = std::move(onEnd);
    finishTime_ = time;
    setTime(time);
    setScale();
    const UnitBase& unit = *enemy_->UnitBase();
    startHp_ = unit.getHitPoint();
    // A ratio refers to the maximum, not to what is left: 8000 of 10000 hit points with hpVal =
    // 0.2 gives a goal of 6000. The goal doesn't go below 1.
    endHp_ = std::max(1.f, startHp_ - (isRatio ? hpVal * unit.getMaxHitPoint() : hpVal));
}

void UILimitGauge::setTime(float time) {
    if (time_) time_->setValue(std::max(0.f, time), true);
}

bool UILimitGauge::setScale() {
    // No time at all counts as over, which also avoids dividing by zero. Otherwise the circle
    // shrinks evenly: from 5 to 1, it is at 3 when half the time is gone.
    if (finishTime_ == 0) return true;
    const float share = engine::clamp01(elapsedTime_ / finishTime_);
    const float scale = engine::lerp(circleScaleMax_, circleScaleMin_, share);
    if (circleRoot_) circleRoot_->setLocalScale({scale, scale, 0});
    return share >= 1;
}

bool UILimitGauge::setBar() {
    if (!bar_) return false;
    const float hitPoint = enemy_->UnitBase()->getHitPoint();
    // The bar shows what is left of the damage to be done: from 8000 down to 6000, a boss at 7000
    // gives 0.5. If start and goal are equal it is empty.
    bar_->setRatio(startHp_ > endHp_ ? (hitPoint - endHp_) / (startHp_ - endHp_) : 0);
    return hitPoint <= endHp_;
}

// From a low camera she stands before the boss: the words keep above her hair. First the name closes up to the seconds,
// then both rise.
void UILimitGauge::placeWords() {
    constexpr float toHair = 0.78f;               // m, from her middle
    constexpr float below = 168, halfWidth = 160; // on the canvas: how far they reach
    constexpr float gap = 82, most = 270, speed = 600;
    const UnitBase* player = UnitManager::currentPlayer();
    if (!words_ || !title_ || !player) return;
    const engine::Vector3 hair =
        BattleUICtrl::worldToCanvas(player->getCenter() + engine::Vector3(0, toHair, 0)) - transform()->localPosition();
    // The words give way only when she is less than halfWidth to the side: hair.y = -100 then asks
    // for 68.
    const float wanted = std::abs(hair.x) < halfWidth ? std::clamp(hair.y + below, 0.f, most) : 0;
    const float step = speed * engine::Time::delta();
    // Moves towards the wanted height by at most one step, which is 10 at 60 frames a second, so
    // the words don't jump.
    raised_ = std::clamp(wanted, raised_ - step, raised_ + step);
    // The first 82 go to the title and the rest to the words: raised_ = 200 gives 82 and 118.
    title_->setAnchoredPosition({0, std::min(raised_, gap)});
    words_->rect()->setAnchoredPosition({0, std::max(0.f, raised_ - gap)});
}

void UILimitGauge::eachUpdate() {
    if (!enemy_ || !enemy_->UnitBase() || !TargetUnit()) return stopCore(false);
    const bool isBreaking = isBreaked_ && breakPt_ && breakPt_->isPlaying();
    // The end was reported when the gauge broke. Once the burst has played out, the base stop is
    // enough and nothing is reported twice.
    if (isBreaked_ && !isBreaking) return UILockBase::stop();
    updatePosition();
    if (isBreaking) return;
    placeWords();
    // Damage comes before time, so reaching the goal in the last frame still counts as a break.
    if (setBar()) return stopCore(true);
    elapsedTime_ += enemyTime();
    const bool isOver = setScale();
    setTime(finishTime_ - elapsedTime_);
    if (isOver) stopCore(false);
}

void UILimitGauge::stopCore(bool isBreak) {
    isActive_ = false;
    isBreaked_ = isBreak;
    if (!isBreak) UILockBase::stop();
    // Taken out before the call, so the callback can't run twice, and one that sets a new onEnd_
    // doesn't have it wiped.
    const auto onEnd = std::exchange(onEnd_, nullptr);
    // After a break enemy_ is kept, because eachUpdate needs it while the burst plays. Otherwise
    // it is let go, and a further stop reports nothing.
    const engine::Ref<EnemyBase> enemy = isBreak ? enemy_ : std::exchange(enemy_, nullptr);
    if (!enemy) return;
    enemy->IsStopedLimit(isBreak);
    enemy->IsLimitCharging(false);
    if (isBreak) {
        if (breakPt_) {
            if (circleRoot_) circleRoot_->setLocalScale({}); // it has burst
            breakPt_->object()->setActive(true);
            if (words_) words_->setActive(false);
            breakPt_->play();
        }
        Sound::Player::playSE("se_boss_jamm_exskill_01");
    }
    if (onEnd) onEnd(isBreak);
}

}
