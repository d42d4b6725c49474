/*
 * Declares the component that turns requests to run, dash, step or glide into a character's
 * movement. Callers set a direction, a force or an event move, and the private update methods
 * share that state through the fields below. checkMoveLimit asks eventMove_ and the attack state
 * whether she is held at the field's edge or may pass it, and leaves the outcome in two public
 * flags. Other controllers switch abilities off through EnableMove and EnableDash; an entering
 * supporter gets finishMove, resetMove and resetEventMove before she is placed.
 */
#pragma once
#include "battle/control/StepParams.h"
#include "battle/control/StopDisposable.h"
#include "battle/control/UnitEventMove.h"
#include "core/ComponentEx.h"

struct BattleDivisionSetting;
class TargetBase;
class UnitBase;
// The underlying type is fixed, so the enum can be declared without its values; it has to match
// the full definition.
enum class LockTargetYAdjustType : int;
namespace UnitCtrl::Skill {
class JustCounts;
}

// Moves a character: runs, dashes, steps, the glides of her shots and attacks, and what pulls or pushes her. Keeps her
// within the field. Forces are parts of her speed.
class UnitMoveCtrl : public ComponentEx {
public:
    using StepDirection = ::StepDirection;
    using StepParams = ::StepParams;

    UnitMoveCtrl();
    ~UnitMoveCtrl() override;
    void setupDivisionSetting(const BattleDivisionSetting& setting, int shortWeaponType, int legEquipType,
                              int legArmaListIndex);

    // --- run and dash

    void requestMove(engine::Vector3 direction, float forceRatio); // renewed in each frame
    // Replaces the direction alone; the forces and isMoveRequest_ stay as they were.
    void requestMoveDirection(engine::Vector3 direction) { moveDirection_ = direction; }
    void finishMove(); // slows down
    void resetMove();  // stands still
    void setDashMode(bool enable);
    void quickTurn(engine::Vector3 direction);
    void requestMoveReceive(engine::Vector3 position, engine::Vector3 direction, float force, bool dash);
    void setAttractionParams(float power, float distance, engine::Vector3 direction);
    void resetAttractionParams();
    engine::Vector3 getMoveDirection() const { return moveDirection_; }
    float getMoveForce() const { return moveForce_; }
    float getRequestMoveForce() const { return requestMoveForce_; }
    bool isAccel() const { return isAccel_; }
    bool isDash() const { return isDash_; }
    float DashDurationTime() const { return dashDurationTime_; }
    // Returns a reference out of a shared pointer without a test, so the pointer must be filled
    // before the first call.
    UnitCtrl::Skill::JustCounts& DashDurationTimeChecker() { return *dashDurationTimeChecker_; }
    bool EnableMove() const { return isEnableMove_; }
    // Flips the flag and nothing else, so a run in progress is not slowed by it; UnitTutorialCtrl
    // therefore calls finishMove after switching it off.
    void EnableMove(bool enable) { isEnableMove_ = enable; }

    // --- steps

    bool requestStepMove(engine::Vector3 direction); // false: not enough stamina
    void cancelStep();
    bool isEnableStepMove() const;
    bool isEnableCancelStep() const;
    bool isStep() const { return isStep_; }
    bool isRainbowStep() const { return isRainbowStep_; } // it broke off an attack
    StepDirection getStepDirection() const { return stepParams_.stepDirection; }
    float getCorrectCancelRange() const { return stepParams_.getCorrectCancelRange(); }
    float getCorrectCancelRangeForSkill() const { return correctCancelRangeForSkill_; }
    void setCorrectCancelRangeForSkill(float range) { correctCancelRangeForSkill_ = range; }

    // --- moves of shots and attacks

    void requestEventMove(int commandId, std::span<const float> values); // as the shot event has them
    // The move is handed to eventMove_, which checkMoveLimit asks for a running event move; while
    // one runs she isn't pulled back to the edge.
    void requestEventMoveMD(const UnitEventMove::DirectionMove& move) { eventMove_.requestMD(move); }
    void requestEventMoveTP(const UnitEventMove::TargetMove& move);
    void resetEventMove() { eventMove_.reset(); }
    float getEventMoveAngle() const { return eventMove_.getEventMoveAngle(); }

    // --- the field

    static engine::Vector3 clampMoveLimitPosition(engine::Vector3 position, bool& failedRadius, bool& failedHeight);
    static float calcFieldOverMoveRatio(engine::Vector3 position, bool failedRadius, float rangeRadius);
    float getEvMoveLimitRangeRadius() const { return evMoveLimitRangeRadius_; }
    float getEvMoveLimitRangeHeight() const { return evMoveLimitRangeHeight_; }

    // --- trails

    void playWindTrail(engine::Colour colour, float sec);
    void stopWindTrail();
    // Active means that the stop handle has not been disposed. The handle is read without a null
    // test, so whatever replaces it must be a real object.
    bool IsDashWindTrailActive() const { return !dashTrailStop_->IsDisposed(); }
    void resetEffect();

    void update();

    void loaded() override;
    void started() override;
    void eachUpdate() override;
    void eachLateUpdate() override;
    void disabled() override { resetEffect(); }

    bool EnableDash = true;
    bool CheckMoveLimit = true;
    bool IsBuffParamDirty = false;
    bool IsJustTimingStep = false, IsCombatRangeStep = false, IsStepToDash = false;
    bool hitPushBack = false; // touches an obstacle
    engine::Vector3 hitPosition, hitPushVector;
    // The first flag marks an overrun by an attack and falls again once she is within
    // resetReasonThres of the edge; the second stays set as long as checkMoveLimit finds her
    // outside. Back inside, both are cleared.
    bool isOverReasonAttack = false, isOverFieldLimit = false; // an attack has led her out of the field

private:
    void updateDash();
    void continueDash(float dt);
    void updateMove();
    void updateStep();
    void updateStepAssist();
    void updatePosition();
    void updateBuffParams();
    void updateQuickTurn();
    void syncReceivePosition();
    void setVernierAnim(engine::Vector3 direction, bool isLocal);
    void resetVernierAnim();
    void playStepTrail(bool isRainbow);
    engine::Vector3 calcMoveVector() const;
    engine::Vector3 calcAttraction();
    void checkMoveLimit(engine::Vector3& position);
    void playFieldLimitEffect(engine::Vector3 position, engine::Quaternion rotation, bool pushBack, bool isAttack);
    engine::Vector3 adjustYForLockTargetIfNeeded(engine::Vector3 previous, engine::Vector3 position) const;

    // checkMoveLimit and playFieldLimitEffect dereference this without a test, so it must be set
    // before they run.
    engine::Ref<UnitBase> parentUnit_;
    UnitEventMove eventMove_;
    bool isEnableMove_ = true, isMoveRequest_ = false, isAccel_ = false, isDash_ = false;
    bool isStep_ = false, isRainbowStep_ = false;
    float moveAccelRatio_ = 0.125f, moveDecelRatio_ = 0.025f, useDashStaminaSec_ = 5;
    float moveForceMax_ = 1, dashForceMax_ = 1.5f, dashStartForceMax_ = 3, dashStartSec_ = 0.1f;
    float moveAccelRatioBase_ = 0, moveDecelRatioBase_ = 0, useDashStaminaSecBase_ = 0; // without buffs
    float dashForceMaxBase_ = 0, dashStartForceMaxBase_ = 0, dashStartSecBase_ = 0;
    float dashAccelTime_ = 0, dashStartStaminaRatio_ = 0.5f;
    float accelForceThreshold_ = 0.01f, decelForceThreshold_ = 0.01f;
    float noInputDashSec_ = 0, dashAbortSec_ = 1, dashDurationTime_ = 0;
    std::shared_ptr<UnitCtrl::Skill::JustCounts> dashDurationTimeChecker_;
    float stepTime_ = 0;
    StepParams stepParams_, stepBaseParams_;
    bool isQuickTurn_ = false;
    float quickTurnLerpRatio_ = 0.1f;
    engine::Vector3 quickTurnDirection_;
    float requestMoveForce_ = 0, moveForce_ = 0;
    engine::Vector3 moveDirection_;
    float correctCancelRangeForSkill_ = 0, hitPushBackForce = 0.25f;
    // fieldEffectTime_ is the wait left before the next warning: playFieldLimitEffect does nothing
    // while it is above 0, and otherwise loads it with 0.5, or 0.4 during an attack.
    float fieldEffectInterval_ = 0.5f, fieldEffectForceThreshold_ = 0.5f, fieldEffectTime_ = 0;
    float fieldEffectIntervalAttack_ = 0.4f;
    engine::Serial stepTrail_, dashTrail_;
    StopHandle stepTrailStop_ = std::make_shared<StopDisposable>();
    StopHandle dashTrailStop_ = std::make_shared<StopDisposable>();
    int legArmaListIndex_ = 0, seHandleBoost_ = 0;
    // A distance, squared by checkMoveLimit before it is compared, and the share of the way back
    // to the edge taken per call: 1 puts her right on it, 0.25 would leave three quarters of the
    // overshoot.
    float resetReasonThres = 1, adjustLerpScale = 1;
    float evMoveLimitRangeRadius_ = 20, evMoveLimitRangeHeight_ = 7.5f;
    bool evMoveSearchTarget_ = false;
    float forceSyncPositionDistSqr_ = 100, syncPositionForceRatio_ = 0.1f, syncPositionRatio_ = 0.01f;
    bool receivePositionUpdate_ = false;
    engine::Vector3 receivePosition_, attractionVector_, attractionDirection_;
    float attractionPower_ = 0, attractionDistance_ = 0;
};
