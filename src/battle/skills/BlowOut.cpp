/*
 * Moves the thrown unit itself, frame by frame, and slows it down until its time runs out. The
 * state goes from Exec through Recover to Finish, and isActive stays true until the last, so
 * getting up still counts as part of the ailment. A unit without an avatar skips Recover. The
 * collision data that setup registers stays with the unit until reset takes it off.
 */
#include "battle/skills/BlowOut.h"
#include "battle/bullets/CollidedAngleCheckData.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

using Common::AppTime;

void BlowOut::setup(UnitBase* unit, const BadStatusParam& param, const BadStatusExParam& exParam, IconCtrl* iconCtrl) {
    BadStatusBase::setup(unit, param, iconCtrl);
    // Must follow the base setup: the hit, not the row of the table, decides how long the flight
    // lasts.
    time_ = exParam.blowTime;
    blowForce_ = exParam.blowForce;
    blowVector_ = exParam.blowVector;
    enableTapRecover_ = param.tapRecover && unit->isCurrentPlayer();
    tapRecoverTime_ = param.recoverTime;
    cutActions(unit);
    if (unit->MoveCtrl()) {
        unit->MoveCtrl()->resetMove();
        unit->MoveCtrl()->requestMoveDirection(blowVector_);
    }
    ignoreCollisionData_ =
        std::make_shared<CollidedAngleCheckData>(180.f, CollidedCheckOriginType::BadStatus_Blow, engine::Vector3());
    unit->addCollidedAngleCheckTarget(ignoreCollisionData_);
    playSe(unit);
}

void BlowOut::update(UnitBase* unit) {
    UnitAvatarCtrl* avatar = unit->AvatarCtrl();
    // The step in fly is not scaled by the frame time, so a stopped clock has to be caught here or
    // the unit would drift on.
    if (state_ == State::Exec && AppTime::TimeScale() != 0)
        fly(unit);
    else if (state_ == State::Recover && (!avatar || avatar->isAnimEnd(1)))
        state_ = State::Finish;
}

// Once a frame, however long that was.
void BlowOut::fly(UnitBase* unit) {
    const float dt = AppTime::DeltaTime();
    unit->transform()->setPosition(unit->transform()->position() + blowVector_ * blowForce_);
    constexpr float blowDecelRatio = 0.5f;
    // Half of the force goes per second: at 0.02 seconds, 0.5 becomes 0.495. The clamp keeps a
    // very long frame from turning the force round.
    blowForce_ -= blowForce_ * std::clamp(blowDecelRatio * dt, 0.f, 1.f);
    time_ -= dt;
    const MouseCtrl* finger = enableTapRecover_ ? unit->getActiveMouseCtrl() : nullptr;
    // Counts when the finger lifts, so holding it down gains nothing.
    if (finger && finger->Tap() == MouseState::End) time_ -= tapRecoverTime_;
    if (time_ > 0) return;
    state_ = unit->AvatarCtrl() ? State::Recover : State::Finish;
    if (unit->AvatarCtrl()) unit->AvatarCtrl()->requestAnim({.id = "b16", .force = true});
    unit->setKnockBackParams(blowForce_, blowVector_, true);
}

void BlowOut::reset(UnitBase* unit) {
    if (ignoreCollisionData_) unit->removeCollidedAngleCheckTarget(ignoreCollisionData_);
    // Cleared so that a second reset removes nothing.
    ignoreCollisionData_ = nullptr;
}
