/*
 * Holds a unit in a stun and runs its time down. setup stops her actions and settles whether taps
 * count. With each update the time shrinks; a tap takes off some more and starts a short struggle,
 * seen in a faster animation and a wider effect. reset ends the status and brings the animation
 * back to normal speed.
 */
#include "battle/skills/ActionRestrict.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

void ActionRestrict::setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl) {
    BadStatusBase::setup(unit, param, iconCtrl);
    enableTapRecover_ = param.tapRecover && unit->isCurrentPlayer();
    tapRecoverTime_ = param.recoverTime;
    cutActions(unit);
    if (!unit->EnemyBase()) loopEffectActive(true, unit);
    playSe(unit);
}

void ActionRestrict::update(UnitBase* unit) {
    updateLoopEffectPosition(unit);
    if (!isActive()) return;
    const float dt = Common::AppTime::DeltaTime();
    time_ -= dt;
    if (!enableTapRecover_) return;
    const MouseCtrl* finger = unit->getActiveMouseCtrl();
    if (finger && finger->Tap() == MouseState::End) {
        constexpr float changeAnimFrame = 8;
        time_ -= tapRecoverTime_;
        // Eight frames of the current length: at 1/60 s about 0.133 s, of which the countdown
        // below takes off this frame at once.
        animSpeedCount_ = dt * changeAnimFrame;
        unit->playSE(TAP_RECOVER_SE, false);
    }
    animSpeedCount_ = std::max(0.f, animSpeedCount_ - dt);
    const bool isStruggling = animSpeedCount_ > 0;
    const float speed = isStruggling ? 5 : 1;
    if (unit->AvatarCtrl() && unit->AvatarCtrl()->CurrentAnimSpeed() != speed)
        unit->AvatarCtrl()->requestAnimSpeed(speed);
    setLoopEffectScale(isStruggling ? engine::Vector3(1.3f, 1, 1.3f) : engine::Vector3::one());
}

void ActionRestrict::reset(UnitBase* unit) {
    BadStatusBase::reset(unit);
    // update may have left the speed at 5.
    if (unit->AvatarCtrl()) unit->AvatarCtrl()->requestAnimSpeed(1);
}
