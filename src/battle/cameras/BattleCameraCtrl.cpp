/*
 * Keeps a camera behind its owner and turns it towards a smoothed target position, one step per
 * update while time runs. A small state machine either does this work or, in the demo phase,
 * leaves the transform alone until the battle camera is asked for again. Within a step the data
 * goes one way: the lock gives a target, the delay decides when to accept it, and from that come
 * the range ratio, the look-at point, the rotation and at last the place. These stages share
 * fields rather than pass results, so their order matters. The table's numbers are read once at
 * the start, and some are then changed for a while by attacks or by the player's option.
 */
#include "battle/cameras/BattleCameraCtrl.h"
#include "app/GraphicsSettingRegister.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/Util.h"
#include "battle/areas/MapSetting.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/LensFlare.h"
#include "engine/machine/Screen.h"
#include "gfx/CameraShaker.h"
#include "tables/battle/BattlecameraparameterTableAccessor.h"
#include "ui/OffScreenRenderer.h"
#include <cmath>

COMPONENT(BattleCameraCtrl)

using Common::AppTime;
using engine::Quaternion, engine::Vector3;
using State = StateMachineBase::FSMBase;

// Tells how far value has come from one end to the other, held within 0 and 1: from 1 to 5, a
// value of 3 gives 0.5. Equal ends give 0 instead of a division by zero.
static constexpr float sharesOf(float from, float to, float value) {
    return from == to ? 0 : engine::clamp01((value - from) / (to - from));
}

void BattleCameraCtrl::fields(engine::Fields& f) {
    f("cameraShaker_", cameraShaker_);
    f("speedEffect_", speedEffect_);
    f("flare_", flare_);
    f("enableOverrideCamera_", enableOverrideCamera_);
}

// The first camera made stays the shared instance while it lives; a later one does not replace it.
// The camera component may be absent, which is why later methods test camera_ before use.
void BattleCameraCtrl::created() {
    if (!instance_g) instance_g = this;
    camera_ = get<engine::Camera>();
    if (camera_) camera_->setClearMode(engine::ClearMode::Colour);
    state_.transition(State::state<&BattleCameraCtrl::phaseUpdateCamera>(this));
}

void BattleCameraCtrl::started() {
    setupParameters();
    switchTargetCurrentDelay_ = switchTargetDelay_;
    if (auto* switcher = BattleCameraSwitcher::Instance()) switcher->battleCameraOn();
}

// Only the registered camera clears the pointer, so destroying a second one leaves the first
// reachable.
void BattleCameraCtrl::destroyed() {
    if (instance_g == this) instance_g = nullptr;
}

void BattleCameraCtrl::eachUpdate() {
    // While the time scale is 0 no phase runs, so a requested change of phase waits until time
    // goes on.
    if (engine::Time::timeScale() != 0) state_.update();
}

int BattleCameraCtrl::phaseUpdateCamera(int signal) {
    if (signal != State::Signal::EXECUTE) return 0;
    if (ownerTransform_) updateUnitCamera();
    // Taking the flag and clearing it in one go makes one request cause one change. The owner has
    // been followed before this, so the camera still moves in the frame that ends the phase.
    if (std::exchange(isRequestDemoCamera_, false))
        state_.transition(State::state<&BattleCameraCtrl::phaseDemoCamera>(this));
    return 0;
}

// Does not touch the transform, so something else can drive the camera here. Signals other than
// EXECUTE, in both phases, have no effect.
int BattleCameraCtrl::phaseDemoCamera(int signal) {
    if (signal == State::Signal::EXECUTE && std::exchange(isRequestBattleCamera_, false))
        state_.transition(State::state<&BattleCameraCtrl::phaseUpdateCamera>(this));
    return 0;
}

void BattleCameraCtrl::setupParameters() {
    const auto table = Singleton<BattlecameraparameterTableAccessor>::Instance();
    const auto read = [&](const char* key, auto& field) {
        // field is a reference parameter, so its decltype is bool& and not bool; compared with
        // plain bool, the flags would go through getValue.
        if constexpr (std::is_same_v<decltype(field), bool&>)
            field = table->getFlag(key);
        else
            field = table->getValue(key);
    };
    read("cameraDist", cameraDist_);
    read("cameraAngle", cameraAngle_);
    read("lookHeight", lookHeight_);
    read("fromForward", fromForward_);
    read("skipQuatUpdate", skipQuatUpdate_);
    read("lookAtLerpScaleShoot", lookAtLerpScaleShoot_);
    read("rotateLerpScale", rotateLerpScale_);
    read("positionLerpScale", positionLerpScale_);
    read("useDelayTowardsAngle", useDelayTowardsAngle_);
    read("towardsAngle", towardsAngle_);
    read("towardsAngleDelaySec", towardsAngleDelaySec_);
    read("upLimitAngle", upLimitAngle_);
    read("lookHeightAdd", lookHeightAdd_);
    read("lookHeightDist", lookHeightDist_);
    read("lookHeightNearMin", lookHeightNearMin_);
    read("lookHeightNearMax", lookHeightNearMax_);
    read("lookHeightAddValue", lookHeightAddValue_);
    read("lookHeightResetRatio", lookHeightResetRatio_);
    read("useMiddleRangeRatio", useMiddleRangeRatio_);
    read("middleRangeLower", middleRangeLower_);
    read("middleRangeHigher", middleRangeHigher_);
    read("useOffsetDist", useOffsetDist_);
    read("offsetDistLerpScale", offsetDistLerpScale_);
    read("useInsideCheck", useInsideCheck_);
    read("useMiddleRangeCameraDist", useMiddleRangeCameraDist_);
    read("middleRangeCameraRatio", middleRangeCameraRatio_);
    read("useEnemyInRangeDist", useEnemyInRangeDist_);
    read("enemyInRangeCheckDist", enemyInRangeCheckDist_);
    read("enemyInRangeCameraDist", enemyInRangeCameraDist_);
    read("useTargetCameraDist", useTargetCameraDist_);
    read("useFrameAdjustDist", useFrameAdjustDist_);
    read("frameOutScale", frameOutScale_);
    read("frameInScale", frameInScale_);
    read("frameOutRatio", frameOutRatio_);
    read("frameInRatio", frameInRatio_);
    read("nolockRotateStart", nolockRotateStart_);
    read("nolockRotateEnd", nolockRotateEnd_);
    read("middleRangeLookAtLerpScale", middleRangeLookAtLerpScale_);
}

// --- whom it follows

void BattleCameraCtrl::setOwner(engine::Transform* owner) {
    ownerTransform_ = owner;
    resetOwner();
}

// Looks up again what depends on the owner, so call it when the owner's components have changed
// but its transform has not. Without a list of attack values, the ones already held stay in force.
void BattleCameraCtrl::resetOwner() {
    ownerUnit_ = ownerTransform_ ? ownerTransform_->get<UnitBase>() : nullptr;
    lookAtNode_ = nullptr;
    if (!ownerUnit_) return;
    if (auto* avatar = ownerUnit_->AvatarCtrl()) lookAtNode_ = avatar->getCollectNode("add_camera");
    const auto* values = ownerUnit_->ActionCtrl() ? ownerUnit_->ActionCtrl()->getAttackCameraParams() : nullptr;
    if (!values) return;
    static const std::vector<float> usual{0, 2, 0.5f, 0.75f, 0.125f};
    // Five values are needed because the lines below index up to 4. A shorter list, or one whose
    // second value is 0, is replaced as a whole, not filled up.
    if (values->size() < usual.size() || (*values)[1] == 0) values = &usual;
    atkCamDistMin_ = (*values)[0];
    atkCamDistLevel_ = (*values)[1];
    atkCamDistLerpScale_ = (*values)[2];
    atkCamPosLerpScale_ = (*values)[3];
    atkCamResetTime_ = (*values)[4];
}

Vector3 BattleCameraCtrl::getOwnerPosition() const {
    // Without an owner the last look-at point stands in, so distances and directions are still
    // measured from somewhere near the picture.
    return ownerTransform_ ? ownerTransform_->position() : lookAtPosition_;
}

bool BattleCameraCtrl::isChangingPlayer() const {
    return ownerUnit_ && ownerUnit_->MainCtrl() && ownerUnit_->MainCtrl()->isExecuteCharaChange();
}

// The order counts: updateDelayedTarget needs lastTargetPosition_ and sets delayedDist_, which
// updateMiddleRangeRatio turns into the ratio that shootRangeCamera uses. The option distance is
// eased last and so shows in the next step.
void BattleCameraCtrl::updateUnitCamera() {
    middleRangeRatio_ = 1;
    const UnitLockCtrl* lockCtrl = ownerUnit_ ? ownerUnit_->LockCtrl() : nullptr;
    if (lockCtrl) {
        lastTargetPosition_ = lockCtrl->getLastTargetPositionAlias();
        updateTowardsAngleRatio(lockCtrl->getLockTargetAlias());
    }
    if (ownerUnit_ && ownerUnit_->MainCtrl() && ownerUnit_->MainCtrl()->Receiver) skipDelayTarget_ = true;
    updateDelayedTarget(lockCtrl);
    updateMiddleRangeRatio();
    shootRangeCamera();
    updateSpeedParticle();
    updateOptionCameraDist();
}

// The camera turns slowly to who has just appeared.
void BattleCameraCtrl::updateTowardsAngleRatio(const TargetBase* target) {
    if (!useDelayTowardsAngle_) return;
    // The ratio grows with the time the target has been alive and scales the turning speed in
    // rotateLerpTowards. At 0.5 s of a 1.5 s delay it is a third, so a limit of 360 degrees a
    // second becomes 120.
    if (target && target->getUnitBase() && towardsAngleDelaySec_ > 0)
        towardsAngleRatio_ =
            std::min(target->getUnitBase()->AliveTime(), towardsAngleDelaySec_) / towardsAngleDelaySec_;
    else if (towardsAngleRatio_ < 1) {
        towardsAngleRatio_ = engine::lerp(towardsAngleRatio_, 1, 0.1f);
        // Easing by a tenth of the rest would only creep towards 1; the snap ends it, and the test
        // above then skips the work.
        if (towardsAngleRatio_ > 0.999f) towardsAngleRatio_ = 1;
    }
}

// Decides which target the camera accepts and moves targetPosition_ towards it. The accepted
// target is followed directly, while a different one must stay requested until switchTargetTime_
// has run out. Meanwhile delayedPosition_ stays where the old target was last seen.
void BattleCameraCtrl::updateDelayedTarget(const UnitLockCtrl* lockCtrl) {
    TargetBase* target = lockCtrl ? lockCtrl->getLockTargetAlias() : nullptr;
    float scale = targetPositionLerpScale_;
    switchTargetCurrentDelay_ = switchTargetDelay_;
    // An immediate target has a delay of 0, which also caps any time still left at 0, and the
    // largest smoothing scale.
    if (lockCtrl && lockCtrl->IsImmediateTarget) {
        switchTargetCurrentDelay_ = 0;
        scale = 1;
    }
    isDelayedTarget_ = isDelayedTargetTrigger_ = false;
    const Battle* battle = Battle::Instance();
    // When the owner is dead in online mode, the view goes straight to the last target position,
    // and the accepted target and its timer are left as they are.
    if (battle && battle->IsOnlineMode() && ownerUnit_ && !ownerUnit_->isAlive) {
        targetPosition_ = lastTargetPosition_;
        return;
    }

    const Vector3 owner = getOwnerPosition();
    const auto take = [&] {
        // The timer is filled again on accepting, so the next change of target has to wait too.
        switchTargetTime_ = switchTargetCurrentDelay_;
        delayedTarget_ = target;
        skipDelayTarget_ = false;
        isDelayedTargetTrigger_ = true;
        delayedPosition_ = lastTargetPosition_;
    };
    const auto wait = [&] { switchTargetTime_ = std::max(0.f, switchTargetTime_ - AppTime::DeltaTime()); };
    if (target && target == delayedTarget_) {
        delayedPosition_ = lastTargetPosition_;
    } else if (target) {
        // With nothing accepted yet there is no old target to hold on to, so the first one is
        // taken without waiting.
        if (!delayedTarget_) take();
        if (switchTargetTime_ <= 0 || (useDelaySkip_ && skipDelayTarget_)) {
            take();
        } else if (target == requestedDelayedTarget_) {
            wait();
            isDelayedTarget_ = true;
        } else {
            // Another change of mind adds only a quarter of the delay, never beyond the full one.
            // With 0.2 s left of 0.5 s, the new wait is 0.2 + 0.5 * 0.25 = 0.325 s.
            requestedDelayedTarget_ = target;
            switchTargetTime_ =
                std::min(switchTargetTime_ + switchTargetCurrentDelay_ * retargetTimeRatio_, switchTargetCurrentDelay_);
        }
    } else if (!delayedTarget_) {
        wait();
        // With no target at all, the view drifts to a point in front of the owner, at the upper
        // end of the middle range.
        const Vector3 ahead = ownerTransform_ ? ownerTransform_->forward() * middleRangeHigher_ : Vector3();
        delayedPosition_ = engine::lerp(delayedPosition_, owner + ahead, delayedLerpScale_);
    } else {
        // The target has just gone: drop it now, and drift ahead only from the next update on.
        delayedTarget_ = nullptr;
        isDelayedTargetTrigger_ = true;
        switchTargetTime_ = switchTargetCurrentDelay_;
    }
    // In the frame in which the target is dropped the old distance is kept. The min below stops a
    // long frame from overshooting the goal.
    if (delayedTarget_ || !isDelayedTargetTrigger_) delayedDist_ = distance(owner, delayedPosition_);
    targetPosition_ = engine::lerp(targetPosition_, delayedPosition_, std::min(1.f, scale * AppTime::DeltaRatio()));
}

void BattleCameraCtrl::updateMiddleRangeRatio() {
    middleRangeRatio_ = 1;
    if (!useMiddleRangeRatio_ || !ownerUnit_ || isChangingPlayer()) return;
    // Only a locked target lowers the ratio from 1: 0 at the lower bound or nearer, 1 at the
    // higher one. With bounds 0 and 12, a distance of 6 gives 0.5.
    if (ownerUnit_->LockCtrl() && ownerUnit_->LockCtrl()->getLockTarget())
        middleRangeRatio_ = sharesOf(0, middleRangeHigher_ - middleRangeLower_, delayedDist_ - middleRangeLower_);
}

// --- where it stands

void BattleCameraCtrl::shootRangeCamera() {
    updateOffsetDist();
    const float height = updateLookHeight(lookHeight_);
    float pitchAngle = cameraAngle_;
    Vector3 toTarget = targetPosition_ - getOwnerPosition();
    // The angle between the target's direction and straight down: 90 for a level target, 0 for one
    // right below.
    const float fromBelow = 180 - angle(toTarget, Vector3::up());
    // For a target steeply below, the usual pitch would carry the view past the vertical, so it
    // fades into its opposite over 20 degrees. With a pitch of 13.5 it is still 13.5 at 33.5
    // degrees from below, 0 at 23.5, and -13.5 from 13.5 down, without a jump at either end.
    if (fromBelow < pitchAngle + 20)
        pitchAngle =
            pitchAngle <= fromBelow ? 2 * pitchAngle * (fromBelow - pitchAngle) / 20 - pitchAngle : -pitchAngle;
    // Holds the pitch just chosen, for convertDirection to take out again.
    cameraRollAngle_ = pitchAngle;
    // Turned round only after the pitch was worked out, which needs the real direction of the
    // target. updateLookAt must follow before the distance and the place are taken from
    // lookAtPosition_.
    if (fromForward_) toTarget = -toTarget;
    updateLookAt(height);

    const Quaternion rotation = aim(toTarget, Quaternion::about(Vector3::right(), pitchAngle));
    // Starts from the distance that is there now, measured to the new look-at point, so the camera
    // trails behind a moving owner and catches up smoothly.
    const float dist = engine::lerp(distance(lookAtPosition_, transform()->position()), cameraDist_ + offsetCameraDist_,
                                    getPositionLerpScale() * AppTime::DeltaRatio());
    Vector3 place = lookAtPosition_ + rotation * Vector3(0, 0, -1) * dist;
    place.y = std::max(place.y, MapSetting::Ground + LeastHeight); // beside a giant it would sink below his feet
    transform()->setPosition(place);
    // Aimed again from the final place, because lifting it above the ground changes the angle to
    // the look-at point.
    transform()->lookAt(lookAtPosition_);
    keepOwnerInPicture();
    overrideCamera();
}

// However fast she is, and however narrow the window: the camera goes along with her before she leaves the picture.
void BattleCameraCtrl::keepOwnerInPicture() {
    constexpr float middle = 0.1f, nearest = 2.2f, side = 0.2f;
    constexpr float steepest = 0.29f; // below the picture's middle, for each metre away; she runs a little above that
    if (!ownerTransform_ || !camera_) return;
    // Turns a slope of 0.29 into a height in the picture, where 0 is the lower edge and 1 the
    // upper. With a field of view of 60 degrees, half of it has a tangent of 0.577, so the bound
    // is 0.5 - 0.145 / 0.577, about 0.25.
    const float below = 0.5f - steepest * 0.5f / std::tan(camera_->fieldOfView() * 0.5f * 0.017453292f);
    const Vector3 owner = getOwnerPosition() + Vector3::up() * middle;
    // Moves camera and look-at point by the same amount, so the direction of view stays and the
    // next update starts from a matching pair. The height is limited first, or the push could take
    // the camera below its least height.
    const auto move = [this](Vector3 way) {
        way.y = std::max(way.y, MapSetting::Ground + LeastHeight - transform()->position().y);
        lookAtPosition_ = lookAtPosition_ + way;
        transform()->setPosition(transform()->position() + way);
    };
    const Vector3 ahead = transform()->forward();
    const float depth = dot(owner - transform()->position(), ahead);
    // Steps back along the view when the owner is too near or behind: a depth of 1.5 gives 0.7
    // back. This has to come before the projection below, which is of no use for a point behind
    // the camera.
    if (depth < nearest) move(ahead * (depth - nearest));
    const Vector3 seen = camera_->worldToViewport(owner);
    const Vector3 wanted{std::clamp(seen.x, side, 1 - side), std::clamp(seen.y, below, 1 - side), seen.z};
    // Both points have the same depth, so this shifts the camera across the view by just as much
    // as brings the owner back to the edge of the allowed area.
    if (wanted != seen) move(owner - camera_->viewportToWorld(wanted));
}

// Turned to the target; or, where there is none for a while, slowly behind a character who runs across the picture.
Quaternion BattleCameraCtrl::aim(Vector3 toTarget, Quaternion pitch) {
    const UnitLockCtrl* lockCtrl = ownerUnit_ ? ownerUnit_->LockCtrl() : nullptr;
    const UnitMoveCtrl* moveCtrl = ownerUnit_ ? ownerUnit_->MoveCtrl() : nullptr;
    const UnitMainCtrl* mainCtrl = ownerUnit_ ? ownerUnit_->MainCtrl() : nullptr;
    const bool isLockOn = lockCtrl && lockCtrl->isLockOn();
    const float noLock = lockCtrl ? sharesOf(nolockRotateStart_, nolockRotateEnd_, lockCtrl->getNoLockTime()) : 1;
    // The nearer the locked target, the slower the turn: at a range ratio of 0 it stops, so a
    // target at arm's length does not whirl the camera round.
    float scale = engine::lerp(0, rotateLerpScale_, middleRangeRatio_) * AppTime::DeltaRatio();
    const auto turned = [&](Vector3 direction) {
        // With skipQuatUpdate_ set, the heading stays at the last one stored and the new direction
        // is ignored.
        if (!skipQuatUpdate_) prevLastQuat_ = Quaternion::look(direction);
        return prevLastQuat_;
    };

    const bool isFree =
        ownerUnit_ && !isLockOn && moveCtrl && moveCtrl->isAccel() && mainCtrl && mainCtrl->isUpdateFreeLookAt();
    if (!isFree) {
        const float fromAbove = angle(toTarget, Vector3::up());
        // The angle to the vertical, up or down, from 0 to 90. Close to it a small step of the
        // target swings the heading widely, so the turning limit shrinks: with a bound of 45, an
        // angle of 22.5 halves it.
        const float steep = std::min(fromAbove, 180 - fromAbove);
        const float towardsRatio = upLimitAngle_ > 0 ? std::min(steep, upLimitAngle_) / upLimitAngle_ : 1;
        // Just after a lock is lost the camera hardly turns; its speed comes back between
        // nolockRotateStart_ and nolockRotateEnd_.
        if (!isLockOn) scale *= noLock;
        return rotateLerpTowards(turned(toTarget) * pitch, scale, towardsRatio);
    }
    const Vector3 direction = moveCtrl->getMoveDirection();
    const Quaternion look = turned(direction == Vector3() ? ownerTransform_->forward() : direction);
    // Largest, 0.75, when she runs at right angles to the view, and 0 within 22.5 degrees of
    // straight away or straight towards it. Running at the camera therefore does not spin it
    // round.
    const float across = std::max(0.f, 0.75f - std::abs(angle(transform()->rotation(), look) - 90) / 90);
    return rotateLerpTowards(look * pitch, across * 0.25f * scale * noLock, 1);
}

Quaternion BattleCameraCtrl::rotateLerpTowards(Quaternion goal, float scale, float towardsRatio) const {
    const Quaternion now = transform()->rotation(), next = lerp(now, goal, scale);
    // The most degrees for this frame, whatever the smoothing asks for: 360 a second at 1/60 s is
    // 6. towardsRatio comes in only when that is exceeded; a smaller step passes unchanged.
    const float most = towardsAngle_ * towardsAngleRatio_ * AppTime::DeltaTime();
    return angle(now, next) > most ? turnTowards(now, next, most * towardsRatio) : next;
}

// Half-way to a near target, at the owner where it is far.
void BattleCameraCtrl::updateLookAt(float height) {
    const Vector3 owner = getOwnerPosition();
    float share = 1;
    if (isDelayedTarget_) {
        // While a new target waits, the offset to the old one shrinks with the time left, 0.25 of
        // 0.5 s giving half, and the look-at point returns to the owner. A delay of 0 keeps the
        // share at 1 and avoids the division.
        if (switchTargetCurrentDelay_ > 0) share = switchTargetTime_ / switchTargetCurrentDelay_;
    } else {
        // A ratio of 1 means no offset, so after a change of target the look-at point leaves from
        // the owner and does not jump to the new middle.
        if (isDelayedTargetTrigger_) middleRangeLookAtRatio_ = 1;
        middleRangeLookAt_ = delayedPosition_ - owner;
        middleRangeLookAtRatio_ = engine::lerp(middleRangeLookAtRatio_, middleRangeRatio_, middleRangeLookAtLerpScale_);
    }
    const Vector3 goal =
        owner + Vector3::up() * height + middleRangeLookAt_ * (0.5f * (1 - middleRangeLookAtRatio_) * share);
    lookAtPosition_ = engine::lerp(lookAtPosition_, goal, lookAtLerpScaleShoot_ * AppTime::DeltaRatio());
}

void BattleCameraCtrl::resetCamera(Vector3) {
    const Vector3 forward = ownerTransform_ ? ownerTransform_->forward() : Vector3(0, 0, -1);
    // A point far ahead of the owner serves as the target, which puts the camera behind its back.
    // Both positions are set, or the smoothing would pull the view back to the old one.
    delayedPosition_ = targetPosition_ = getOwnerPosition() + forward * 100;
    enemyInRangeDist_ = targetCameraDist_ = frameAdjustDist_ = offsetCameraDist_ = 0;
    shootRangeCameraLast();
}

void BattleCameraCtrl::comeFrom(const engine::Transform& film) {
    offsetCameraDist_ = 0;
    delayedTarget_ = nullptr; // she may look at the next one already, and the film with her
    targetPosition_ = lastTargetPosition_;
    // The look-at point is put at the usual distance along the film's view, so the next update
    // measures cameraDist_ and starts without a leap.
    lookAtPosition_ = film.position() + film.forward() * cameraDist_;
    transform()->setPlace(film.position(), film.rotation());
}

// Sets the place in one go, with no smoothing, no extra distance and the plain table pitch. The
// axis is level and at right angles to the target's direction, so a positive angle puts the camera
// above the look-at point.
void BattleCameraCtrl::shootRangeCameraLast() {
    Vector3 toTarget = targetPosition_ - getOwnerPosition();
    if (fromForward_) toTarget = -toTarget;
    const Quaternion pitch = Quaternion::about(cross(Vector3::up(), toTarget).normalized(), cameraAngle_);
    lookAtPosition_ = getOwnerPosition() + Vector3::up() * lookHeight_;
    transform()->setPosition(lookAtPosition_ - pitch * toTarget.normalized() * cameraDist_);
    transform()->lookAt(lookAtPosition_);
}

Vector3 BattleCameraCtrl::convertDirection(Vector3 swipeVector, Vector3) const {
    // Takes the pitch out again, so that an upward swipe leads away from the camera and not into
    // the ground. Only the direction of the swipe counts, as its length is normalised away.
    const Quaternion level = transform()->rotation() * Quaternion::about(Vector3::right(), -cameraRollAngle_);
    const Vector3 swipe = swipeVector.normalized();
    return (level * Vector3(swipe.x, 0, swipe.y)).normalized();
}

// The backup must hold the lasting values: without the reset first, a second call would save the
// first call's temporary scales, and they would then stay for good.
void BattleCameraCtrl::setTempLerpScale(float lookAt, float rotate, float position) {
    resetTempLerpScale(); // an attack that was broken off may have left its own
    useTempLerpScale_ = true;
    lookAtLerpScaleBackup_ = std::exchange(lookAtLerpScaleShoot_, lookAt);
    rotateLerpScaleBackup_ = std::exchange(rotateLerpScale_, rotate);
    positionLerpScaleBackup_ = std::exchange(positionLerpScale_, position);
}

void BattleCameraCtrl::resetTempLerpScale() {
    // Without a set before it this does nothing, so calling it twice is harmless and old backups
    // are not written over current values.
    if (!std::exchange(useTempLerpScale_, false)) return;
    lookAtLerpScaleShoot_ = lookAtLerpScaleBackup_;
    rotateLerpScale_ = rotateLerpScaleBackup_;
    positionLerpScale_ = positionLerpScaleBackup_;
}

// --- the player's option, and what hangs on the camera

float BattleCameraCtrl::getOptionCameraDist() const {
    // Option 1 is the middle distance and 2 the far one; any other value falls back to the near
    // one.
    const int option = Singleton<Config::OptionParameters>::Instance()->BattleCameraSetting.value();
    return Singleton<BattlecameraparameterTableAccessor>::Instance()->getValue(option == 1   ? "cameraDistMiddle"
                                                                               : option == 2 ? "cameraDistFar"
                                                                                             : "cameraDist");
}

void BattleCameraCtrl::resetOptionCameraDist() {
    // Switched off first, or the next update would ease the distance back to the player's option.
    enableUpdateOptionCameraDist_ = false;
    cameraDist_ = Singleton<BattlecameraparameterTableAccessor>::Instance()->getValue("cameraDist");
}

void BattleCameraCtrl::updateOptionCameraDist() {
    if (!enableUpdateOptionCameraDist_) return;
    const float option = getOptionCameraDist();
    if (cameraDist_ == option) return;
    cameraDist_ = engine::lerp(cameraDist_, option, 0.05f);
    // A twentieth of the rest is covered at each step, from 4 towards 6 first 4.1 and then 4.195.
    // The snap makes the two equal, so the comparison above can end the easing.
    if (std::abs(cameraDist_ - option) < 0.01f) cameraDist_ = option;
}

// Keeps one effect for as long as the owner is the current player; it is made when first needed
// and destroyed when that ends.
void BattleCameraCtrl::updateSpeedParticle() {
    const bool isPlayer = ownerUnit_ && ownerUnit_->isCurrentPlayer();
    if (isPlayer && !speedParticle_ && speedEffect_)
        speedParticle_ = Util::createParticle(speedEffect_, transform(), {}, {});
    if (!isPlayer && speedParticle_) {
        engine::destroy(speedParticle_->object());
        speedParticle_ = nullptr;
    }
}

void BattleCameraCtrl::enableSpeedParticle(bool enable) {
    if (speedParticle_) speedParticle_->object()->setActive(enable);
}

void BattleCameraCtrl::setCameraEnable(bool enable) {
    if (!camera_) return;
    camera_->setEnabled(enable);
    const auto graphics = Singleton<Config::GraphicsSettingRegister>::Instance();
    // Anti-aliasing is a setting of the whole screen: off while this camera draws, back to the
    // player's choice when it is disabled.
    engine::Screen::setAntiAliasing(enable ? 0 : graphics->CurrentAntiAliasing);
}

void BattleCameraCtrl::addShakeForce(engine::Vector2 force, float waitTime, float fadeTime) {
    if (cameraShaker_) cameraShaker_->addForce(force, waitTime, fadeTime);
}

void BattleCameraCtrl::setupOffScreenRenderer(engine::Transform* behind) {
    if (!camera_) return;
    // Repeated calls use the same renderer component. The function given to it keeps the bare
    // pointer, so behind must live until it has run.
    offscreenRenderer_ = object()->getOrAdd<Core::Fx::OffScreenRenderer>();
    offscreenRenderer_->setup([behind](engine::RectTransform* panel) {
        panel->setParent(behind, false);
        panel->setFirst();
        // Only the direct children take over the layer; deeper ones keep their own.
        for (engine::Transform* child : panel->children()) child->object()->setLayer(behind->object()->layer());
    });
}
