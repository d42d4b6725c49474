/*
 * Declares the battle camera together with the numbers and the state it carries from frame to
 * frame. Callers from outside choose an owner, ask for a phase or change a distance, and the
 * effect mostly shows when the next update runs; resetCamera and comeFrom move the camera at once.
 * The private methods are steps of that update and hand their results on through the fields, so a
 * field is often only right after the step that sets it. Members with a table row start with a
 * default that is overwritten when the component starts.
 */
#pragma once
#include "core/ComponentEx.h"
#include "core/FSMBase.h"
#include "engine/Math.h"
#include "engine/Transform.h"

class TargetBase;
class UnitBase;
class UnitLockCtrl;
namespace Core::Fx {
class OffScreenRenderer;
}
namespace Fx {
class CameraShaker;
}
namespace engine {
class Camera;
class FlareLayer;
class ParticleSystem;
}

enum class BattleCameraOverrideState : int { Off, ToOverride, On, ToDefault };

// The camera that follows the player's character: behind and above her, turned to what she aims at. Each quantity is
// smoothed. Its numbers are the rows of `battleCameraParameter`. A camera move can take its place for a while.
class BattleCameraCtrl : public ComponentEx {
public:
    static constexpr int UpdateOrder = 10;     // after the units, before the display
    static constexpr float LeastHeight = 0.8f; // above the ground
    using OverrideState = BattleCameraOverrideState;

    static BattleCameraCtrl* Instance() { return instance_g; } // null outside of battles

    engine::Camera* getCameraComponent() const { return camera_; }
    void setCameraEnable(bool enable);
    engine::FlareLayer* Flare() const { return flare_; }
    void addShakeForce(engine::Vector2 force, float waitTime, float fadeTime);
    void setupOffScreenRenderer(engine::Transform* behind); // shows the picture as the first child of that

    // --- whom it follows

    void setOwner(engine::Transform* owner);
    // Reads the owner's parts anew; setOwner already does this.
    void resetOwner();
    UnitBase* OwnerUnit() const { return ownerUnit_; }
    engine::Transform* getOwnerTransform() const { return ownerTransform_; }
    engine::Vector3 getOwnerPosition() const;
    engine::Vector3 getLookAtPosition() const { return lookAtPosition_; }
    void resetCamera(engine::Vector3);            // at once behind its owner, wherever that is
    void comeFrom(const engine::Transform& film); // goes on from where that has ended
    // Only leaves a mark. The phase changes at an update while time is running, and only out of
    // the phase the request is meant to end.
    void requestDemoCamera() { isRequestDemoCamera_ = true; }
    void requestBattleCamera() { isRequestBattleCamera_ = true; }
    // Lets the next waiting target be accepted without its delay, provided useDelaySkip_ is set;
    // the mark is cleared once a target is taken.
    void skipDelayTarget() { skipDelayTarget_ = true; }
    // Holds until resetTempLerpScale; the three scales are saved together and come back together.
    void setTempLerpScale(float lookAt, float rotate, float position);
    void resetTempLerpScale();
    engine::Vector3 convertDirection(engine::Vector3 swipeVector, engine::Vector3 unitUp) const; // on the ground

    // --- how far it stands

    float CameraDist() const { return cameraDist_; }
    // Turning this on lets the distance glide to the option's value; turning it off leaves it
    // where it has got to.
    void setEnableOptionCameraDist(bool enable) { enableUpdateOptionCameraDist_ = enable; }
    void resetOptionCameraDist();
    float getOptionCameraDist() const;
    void activateAttackCamera(UnitBase* unit, UnitBase* hitUnit); // nearer with each hit
    bool checkActiveAttackCamera() const { return useAttackCamera_; }
    // The attack's own scale rules while the attack camera is on, so setTempLerpScale has no
    // effect on the place during that time.
    float getPositionLerpScale() const { return useAttackCamera_ ? atkCamPosLerpScale_ : positionLerpScale_; }
    void enableSpeedParticle(bool enable);

    void created() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    int phaseUpdateCamera(int signal);
    int phaseDemoCamera(int signal);
    void setupParameters();
    void updateUnitCamera();
    void updateTowardsAngleRatio(const TargetBase* target);
    void updateDelayedTarget(const UnitLockCtrl* lockCtrl);
    void updateMiddleRangeRatio();
    void shootRangeCamera();
    // Stores the heading it used in prevLastQuat_, so it is not a mere query.
    engine::Quaternion aim(engine::Vector3 toTarget, engine::Quaternion pitch);
    engine::Quaternion rotateLerpTowards(engine::Quaternion goal, float scale, float towardsRatio) const;
    void updateLookAt(float height);
    void keepOwnerInPicture();
    void shootRangeCameraLast();
    void updateOptionCameraDist();
    void updateSpeedParticle();
    bool isChangingPlayer() const;

    // how far it stands, how high it looks
    void updateOffsetDist();
    float getFrameAdjustDist();
    float getFrameDistRatio(engine::Vector3 position) const;
    bool isInsideScreenPosition(engine::Vector3 position) const;
    float getMiddleRangeCameraDist();
    float getEnemyInRangeDist();
    float getTargetCameraDist();
    void updateAttackCamera();
    float calcAttackCameraDist(float defaultDist) const;
    float updateLookHeight(float height);
    bool overrideCamera();

    // Set by the first camera created and cleared only by that one.
    static inline engine::Ref<BattleCameraCtrl> instance_g;

    engine::Ref<engine::Camera> camera_;
    engine::Ref<Core::Fx::OffScreenRenderer> offscreenRenderer_;
    engine::Ref<Fx::CameraShaker> cameraShaker_;
    engine::Ref<engine::FlareLayer> flare_;
    engine::Ref<engine::Object> speedEffect_; // lines that fly past
    engine::Ref<engine::ParticleSystem> speedParticle_;
    StateMachineBase::FSMBase state_;
    // Each is cleared by the phase that acts on it, so asking twice before an update counts once.
    bool isRequestDemoCamera_ = false, isRequestBattleCamera_ = false;

    // ownerUnit_ and lookAtNode_ are found through ownerTransform_ and can be null even when that
    // is set.
    engine::Ref<engine::Transform> ownerTransform_, lookAtNode_;
    engine::Ref<UnitBase> ownerUnit_;
    // The target passes through three stages: lastTargetPosition_ comes from the lock,
    // delayedPosition_ is what has been accepted after the wait, and targetPosition_ is that
    // smoothed, which the camera turns to.
    engine::Vector3 targetPosition_, lastTargetPosition_, delayedPosition_, lookAtPosition_, middleRangeLookAt_;
    // Both ratios run from 0 for near to 1 for far; the second follows the first slowly, so the
    // look-at point does not jerk.
    float delayedDist_ = 0, cameraRollAngle_ = 0, middleRangeRatio_ = 0, middleRangeLookAtRatio_ = 0;
    // Share of the full turning speed that is allowed now; 1 means no slowing.
    float towardsAngleRatio_ = 1;
    // The last heading without pitch, reused as it is while skipQuatUpdate_ is set.
    engine::Quaternion prevLastQuat_;

    // A new target has to wait before the camera turns to it.
    engine::Ref<TargetBase> delayedTarget_, requestedDelayedTarget_;
    // In seconds: the usual delay, the one in force this frame, which is 0 for an immediate
    // target, and the time still to wait.
    float switchTargetDelay_ = 0.5f, switchTargetCurrentDelay_ = 0, switchTargetTime_ = 0;
    // isDelayedTarget_ is true while a new target waits. isDelayedTargetTrigger_ is true only in
    // the update in which a target is taken or dropped.
    bool isDelayedTarget_ = false, isDelayedTargetTrigger_ = false, useDelaySkip_ = true, skipDelayTarget_ = false;
    float delayedLerpScale_ = 0.2f, targetPositionLerpScale_ = 0.2f, retargetTimeRatio_ = 0.25f;

    bool useTempLerpScale_ = false;
    // Meaningful only while useTempLerpScale_ is true.
    float lookAtLerpScaleBackup_ = 0, rotateLerpScaleBackup_ = 0, positionLerpScaleBackup_ = 0;
    bool enableUpdateOptionCameraDist_ = false;

    float offsetCameraDist_ = 0, middleRangeCameraDist_ = 0, enemyInRangeDist_ = 0, targetCameraDist_ = 0;
    float frameAdjustDist_ = 0, frameDistRatio_ = 0, nearDistHeight_ = 0;
    bool useAttackCamera_ = false;
    float atkCamActivateTime_ = 0;
    int atkCamActivateCallCount_ = 0;
    // Filled from the owner's list of attack values; the defaults here are the same numbers that
    // resetOwner falls back to.
    float atkCamDistMin_ = 0, atkCamDistLevel_ = 2, atkCamDistLerpScale_ = 0.5f, atkCamPosLerpScale_ = 0.75f;
    float atkCamResetTime_ = 0.125f;
    bool enableOverrideCamera_ = false;
    OverrideState overrideState_ = OverrideState::Off;
    float overrideSec_ = 0, overrideSecStartMax_ = 0.5f, overrideSecEndMax_ = 0.25f;

    // --- rows of the table, by their names

    float cameraDist_ = 4, cameraAngle_ = 13.5f, lookHeight_ = 0.5f;
    bool fromForward_ = false, skipQuatUpdate_ = false;
    // Shares of the remaining way, multiplied by the frame's ratio where they are used; larger
    // values follow faster.
    float lookAtLerpScaleShoot_ = 0.25f, rotateLerpScale_ = 0.1f, positionLerpScale_ = 0.25f;
    bool useDelayTowardsAngle_ = true;
    // Degrees per second, seconds, and degrees from the vertical below which turning is slowed.
    float towardsAngle_ = 360, towardsAngleDelaySec_ = 1.5f, upLimitAngle_ = 45;
    float lookHeightAdd_ = 2.5f, lookHeightDist_ = 25, lookHeightNearMin_ = 1, lookHeightNearMax_ = 4;
    float lookHeightAddValue_ = 1.25f, lookHeightResetRatio_ = 0.75f;
    bool useMiddleRangeRatio_ = true;
    // The two bounds are distances to the target. Equal bounds give a ratio of 0, so a locked
    // target then counts as near at any distance.
    float middleRangeLower_ = 0, middleRangeHigher_ = 12, middleRangeLookAtLerpScale_ = 0.05f;
    bool useOffsetDist_ = true, useInsideCheck_ = false;
    float offsetDistLerpScale_ = 0.05f;
    bool useMiddleRangeCameraDist_ = true, useEnemyInRangeDist_ = true, useTargetCameraDist_ = true;
    float middleRangeCameraRatio_ = 0.5f, enemyInRangeCheckDist_ = 12, enemyInRangeCameraDist_ = 10;
    bool useFrameAdjustDist_ = true;
    float frameOutScale_ = 0.1f, frameInScale_ = 0.025f, frameOutRatio_ = 0.8f, frameInRatio_ = 0.6f;
    // Seconds without a lock: up to the first the camera does not turn by itself, and from the
    // second on it does so at full scale.
    float nolockRotateStart_ = 1, nolockRotateEnd_ = 5;
};
