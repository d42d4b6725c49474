// How far the battle's camera stands from what it looks at, and how high it looks.
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/drawing/Camera.h"
#include <cmath>

using Common::AppTime;
using engine::Vector3;
using AttackState = PlayerActionCtrl::AttackState;

// Works out a goal for the extra distance and moves offsetCameraDist_ toward it by the share
// `scale` on each call: with 0.1 and a goal of 10 it goes from 0 to 1, then to 1.9. Without a lock
// target the goal stays 0, so the offset fades out.
void BattleCameraCtrl::updateOffsetDist() {
    float scale = offsetDistLerpScale_, goal = 0;
    // Comes first, so that a melee camera whose time is up no longer counts in this call.
    updateAttackCamera();
    const UnitLockCtrl* lockCtrl = ownerUnit_ && ownerUnit_->MainCtrl() ? ownerUnit_->LockCtrl() : nullptr;
    if (useOffsetDist_ && lockCtrl && lockCtrl->getLockTarget()) {
        goal = getFrameAdjustDist();
        if (!useInsideCheck_ || isInsideScreenPosition(delayedPosition_)) {
            const float middle = getMiddleRangeCameraDist(), crowd = getEnemyInRangeDist();
            // The largest of the three wins; they are not added to each other, but the winner is
            // added to the frame's part above.
            goal += std::max({middle, crowd, getTargetCameraDist()});
        }
        if (useAttackCamera_) {
            goal = calcAttackCameraDist(goal);
            scale = atkCamDistLerpScale_;
        }
    }
    offsetCameraDist_ = engine::lerp(offsetCameraDist_, goal, scale);
}

// Steps back while the owner stands near the picture's edge.
float BattleCameraCtrl::getFrameAdjustDist() {
    if (!useFrameAdjustDist_) return frameAdjustDist_ = 0;
    const bool canGrow = !isChangingPlayer() && overrideState_ == OverrideState::Off && middleRangeRatio_ >= 1;
    frameDistRatio_ = getFrameDistRatio(getOwnerPosition());
    // A ratio neither at frameOutRatio_ nor below frameInRatio_ leaves the distance as it is.
    // Shrinking does not ask for canGrow.
    if (canGrow && frameDistRatio_ >= frameOutRatio_)
        frameAdjustDist_ += frameOutScale_ * AppTime::DeltaRatio();
    else if (frameDistRatio_ < frameInRatio_ && frameAdjustDist_ > 0)
        frameAdjustDist_ = std::max(0.f, frameAdjustDist_ - frameInScale_ * AppTime::DeltaRatio());
    return frameAdjustDist_;
}

// How far aside it lies, in halves of the picture's height.
float BattleCameraCtrl::getFrameDistRatio(Vector3 position) const {
    if (!camera_) return 0;
    const Vector3 seen = camera_->view().point(position);
    // The factor 0.017453292 turns degrees into radians. At a field of view of 90 degrees and a
    // depth of 10, half the height is 10, so a point 15 aside gives 1.5; in a 16:9 picture the
    // edge lies at 1.78.
    const float half = std::abs(seen.z) * std::tan(camera_->fieldOfView() * 0.5f * 0.017453292f);
    return half > 0 ? std::abs(seen.x) / half : 0;
}

bool BattleCameraCtrl::isInsideScreenPosition(Vector3 position) const {
    // Without a camera the point counts as outside.
    const Vector3 point = camera_ ? camera_->worldToViewport(position) : Vector3(-1, -1);
    return point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1;
}

float BattleCameraCtrl::getMiddleRangeCameraDist() {
    // Fades out as middleRangeRatio_ nears 1: 20 * 0.5 * (1 - 0.4) gives 6.
    middleRangeCameraDist_ =
        useMiddleRangeCameraDist_ ? delayedDist_ * middleRangeCameraRatio_ * (1 - middleRangeRatio_) : 0;
    return middleRangeCameraDist_;
}

float BattleCameraCtrl::getEnemyInRangeDist() {
    enemyInRangeDist_ = 0;
    const UnitManager* units = UnitManager::Instance();
    // A single enemy in range is not enough. The result is what the wanted distance has beyond
    // cameraDist_: 12 against 8 gives 4.
    if (useEnemyInRangeDist_ && middleRangeRatio_ < 1 && !isChangingPlayer() && units &&
        units->countEnemyInRange(delayedPosition_, enemyInRangeCheckDist_) > 1)
        enemyInRangeDist_ = enemyInRangeCameraDist_ - cameraDist_;
    return enemyInRangeDist_;
}

float BattleCameraCtrl::getTargetCameraDist() {
    targetCameraDist_ = 0;
    const UnitBase* unit = delayedTarget_ ? delayedTarget_->getUnitBase() : nullptr;
    const EnemyParams* enemy = unit && unit->EnemyBase() ? unit->EnemyBase()->enemyParams() : nullptr;
    if (!useTargetCameraDist_ || !enemy || isChangingPlayer()) return 0;
    // Full below cameraFix, nothing from cameraStart on, a straight slope between. With 10, 20 and
    // a cameraDist of 4, a target at 15 gives 2. The divisor is above 0 whenever the slope is
    // reached.
    if (delayedDist_ < enemy->cameraFix)
        targetCameraDist_ = enemy->cameraDist;
    else if (delayedDist_ < enemy->cameraStart)
        targetCameraDist_ = engine::lerp(enemy->cameraDist, 0,
                                         (delayedDist_ - enemy->cameraFix) / (enemy->cameraStart - enemy->cameraFix));
    return targetCameraDist_;
}

// --- melee

void BattleCameraCtrl::activateAttackCamera(UnitBase* unit, UnitBase* hitUnit) {
    const UnitLockCtrl* lockCtrl = unit && unit == ownerUnit_ ? unit->LockCtrl() : nullptr;
    const TargetBase* target = lockCtrl ? lockCtrl->getLockTarget() : nullptr;
    // Counts just those hits that the owner lands on the unit she is locked on. Each one restarts
    // the time and raises the count that calcAttackCameraDist() uses.
    if (!target || target->getUnitBase() != hitUnit) return;
    useAttackCamera_ = true;
    atkCamActivateTime_ = atkCamResetTime_;
    ++atkCamActivateCallCount_;
}

void BattleCameraCtrl::updateAttackCamera() {
    if (!useAttackCamera_) return;
    const PlayerActionCtrl* action = ownerUnit_ ? ownerUnit_->ActionCtrl() : nullptr;
    // The time stands still while the attack state lasts, so atkCamResetTime_ is measured from its
    // end.
    if (!action || action->checkAttackState(AttackState::Attack)) return;
    atkCamActivateTime_ -= AppTime::DeltaTime();
    if (atkCamActivateTime_ > 0) return;
    useAttackCamera_ = false;
    atkCamActivateTime_ = 0;
    atkCamActivateCallCount_ = 0;
}

float BattleCameraCtrl::calcAttackCameraDist(float defaultDist) const {
    // Each counted hit brings the camera closer, down to atkCamDistMin_. From 3 with a level of
    // 0.5, four hits give 1.
    return std::max(defaultDist - float(atkCamActivateCallCount_) * atkCamDistLevel_, atkCamDistMin_);
}

float BattleCameraCtrl::updateLookHeight(float height) {
    if (offsetCameraDist_ > 0 && lookHeightDist_ > 0)
        height += engine::lerp(0, lookHeightAdd_, offsetCameraDist_ / lookHeightDist_);
    const float dist = distance(getOwnerPosition(), transform()->position());
    if (dist < lookHeightNearMax_) {
        const float range = lookHeightNearMax_ - lookHeightNearMin_;
        // Below lookHeightNearMin_ the full height is added. With limits 2 and 6, a distance of 3
        // gives a share of 0.25 and so three quarters of lookHeightAddValue_.
        const float share = dist < lookHeightNearMin_ ? 0 : (dist - lookHeightNearMin_) / range;
        // Within the near range the height can rise but not sink; it eases back to 0 once the
        // camera is farther away.
        nearDistHeight_ = std::max(nearDistHeight_, engine::lerp(lookHeightAddValue_, 0, share));
    } else {
        nearDistHeight_ = engine::lerp(nearDistHeight_, 0, AppTime::DeltaTime() * lookHeightResetRatio_);
    }
    return height + nearDistHeight_;
}

// A node of the owner's figure may lead the camera through her attacks.
bool BattleCameraCtrl::overrideCamera() {
    const PlayerActionCtrl* action = ownerUnit_ ? ownerUnit_->ActionCtrl() : nullptr;
    if (!enableOverrideCamera_ || !lookAtNode_ || !action) return false;
    const bool isAttack = action->checkAttackState(AttackState::Attack);
    float share = 1;
    if (overrideState_ == OverrideState::Off) {
        // The attack's first call just starts the blend; the camera is moved from the next call
        // on.
        if (isAttack) {
            overrideSec_ = 0;
            overrideState_ = OverrideState::ToOverride;
        }
        return false;
    }
    if (overrideState_ == OverrideState::ToOverride) {
        // The cap makes the comparison below exact. An attack that ends during the blend is
        // noticed after On has been reached.
        overrideSec_ = std::min(overrideSec_ + AppTime::DeltaTime(), overrideSecStartMax_);
        if (overrideSec_ == overrideSecStartMax_) overrideState_ = OverrideState::On;
        share = overrideSec_ / overrideSecStartMax_;
    } else if (!isAttack) {
        // The share is still 1 here, so the node leads the camera for this one last call.
        overrideState_ = OverrideState::Off;
        overrideSec_ = overrideSecEndMax_;
    }
    transform()->setPlace(engine::lerp(transform()->position(), lookAtNode_->position(), share),
                          lerp(transform()->rotation(), lookAtNode_->rotation(), share));
    return true;
}
