/*
 * Glides a unit along for a shot or an attack, and triggers the follow-up once when the glide
 * begins to slow down. A request sets up one of two kinds, which replace each other: isMD_ moves
 * along the unit's own direction by an easing curve, isTP_ towards a fixed point near the last
 * target. update then carries it on frame by frame until its slowing down is over. Both requests
 * call reset, which forgets the follow-up, so requestDecelEvent has to come after them.
 */
#include "battle/control/UnitEventMove.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

using Common::AppTime;
using engine::Vector3;
using Phase = MathUtil::CustomEase::Phase;

void UnitEventMove::reset() {
    isMD_ = isTP_ = false;
    decelEvType_ = DecelEventType::None;
    decelEvValue_ = 0;
}

void UnitEventMove::requestDecelEvent(DecelEventType type, int value, int command) {
    decelEvType_ = type;
    decelEvValue_ = value;
    decelEvCommand_ = command;
}

void UnitEventMove::requestMD(const DirectionMove& move) {
    reset();
    customEase_.reset();
    customEase_.setup(move.easeInType, move.easeOutType, move.easeInTime, move.easeKeepTime, move.easeOutTime);
    easingPhase_ = Phase::None;
    // A step per base frame; DeltaRatio fits it to the real frame when it is used.
    evMoveForce_ = move.force / AppTime::BASE_FPS;
    evMoveDirection_ = move.direction.normalized();
    isMD_ = true;
}

void UnitEventMove::requestTP(UnitBase& unit, const TargetMove& move, bool searchTarget) {
    reset();
    UnitLockCtrl* lock = unit.LockCtrl();
    // Must come before the target position is read below. findPlayerTargetImmediate sets just the
    // target, so its position has to be stored by hand.
    if (searchTarget && lock && !lock->getLockTarget()) {
        lock->findPlayerTargetImmediate();
        if (TargetBase* target = lock->getLockTarget()) {
            lock->setLastTarget(target->transform()->position(), target->radius);
            lock->changePlayerTarget();
        }
    }
    const engine::Transform* place = unit.transform();
    targetMove_ = move;
    // The offset turns with the unit, not with the target. Place and direction are fixed here, so
    // a target that moves on isn't followed.
    movePosition_ = (lock ? lock->getLastTargetPosition() : Vector3()) + place->rotation() * move.offset;
    moveDirection_ = (movePosition_ - place->position()).normalized();
    eventMoveAngle_ = engine::angle(place->forward(), moveDirection_);
    easeOutPhase_ = false;
    easeTime_ = 0;
    isTP_ = true;
}

void UnitEventMove::update(UnitBase& unit) {
    // Starting one kind ends the other, but a follow-up triggered in the first may start the
    // second, which then moves in this same frame.
    if (isMD_) updateMD(unit);
    if (isTP_) updateTP(unit);
}

// Slower and slower beyond the border of the field.
static void move(UnitBase& unit, Vector3 way) {
    bool failedRadius = false, failedHeight = false;
    const Vector3 now = unit.transform()->position();
    // Wanted for its flag alone: the position itself isn't clamped, the step is scaled instead.
    UnitMoveCtrl::clampMoveLimitPosition(now, failedRadius, failedHeight);
    const float range = unit.MoveCtrl() ? unit.MoveCtrl()->getEvMoveLimitRangeRadius() : 0;
    unit.transform()->setPosition(now + way * UnitMoveCtrl::calcFieldOverMoveRatio(now, failedRadius, range));
}

void UnitEventMove::updateMD(UnitBase& unit) {
    Phase phase{};
    const float ratio = customEase_.update(AppTime::DeltaTime(), phase);
    // The rotation is read anew in each frame, so the path bends when the unit turns.
    move(unit, unit.transform()->rotation() * (evMoveDirection_ * (ratio * evMoveForce_ * AppTime::DeltaRatio())));
    // Past this line only in the frame in which the phase changes, so the follow-up isn't repeated
    // during the whole of Out.
    if (phase == std::exchange(easingPhase_, phase)) return;
    if (phase == Phase::Finish) isMD_ = false;
    if (phase == Phase::Out) decelTriggerCallback(unit);
}

void UnitEventMove::updateTP(UnitBase& unit) {
    const TargetMove& m = targetMove_;
    const float distanceSqr = (movePosition_ - unit.transform()->position()).lengthSquared();
    // Reaching the range doesn't stop the unit, it starts the slowing down. easeTime_ counts from
    // the request here, ease-in included, and from zero again afterwards.
    if (!easeOutPhase_ && (distanceSqr <= m.range * m.range || m.timeOut < easeTime_)) {
        easeOutPhase_ = true;
        easeTime_ = 0;
        decelTriggerCallback(unit);
        // The follow-up may have reset this move or put another in its place.
        if (!isTP_) return;
    }
    easeTime_ += AppTime::DeltaTime();
    float speed = m.force / AppTime::BASE_FPS;
    if (easeOutPhase_) {
        // Checked before the division below, so an easeOutTime of 0 ends the move at once. With
        // 0.4 s and 0.1 s gone, the curve gets 0.75.
        if (easeTime_ >= m.easeOutTime) {
            isTP_ = false;
            return;
        }
        speed *= MathUtil::easeRatio(m.easeOutType, engine::clamp01(1 - easeTime_ / m.easeOutTime));
    } else if (easeTime_ < m.easeInTime) {
        speed *= MathUtil::easeRatio(m.easeInType, easeTime_ / m.easeInTime);
    }
    move(unit, moveDirection_ * (speed * AppTime::DeltaRatio()));
}

void UnitEventMove::decelTriggerCallback(UnitBase& unit) {
    PlayerActionCtrl* action = unit.ActionCtrl();
    if (!action) return;
    if (decelEvType_ == DecelEventType::ShotCommand && action->getShotCtrl())
        action->getShotCtrl()->abortShotEvent(&unit, false, decelEvCommand_, decelEvValue_);
    if (decelEvType_ == DecelEventType::AttackCommand) action->attack(false);
}
