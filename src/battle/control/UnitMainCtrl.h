/*
 * Keeps the shared state of one battle character and declares the operations that change it, from
 * touch input to falling and changing places. Events such as a hit or a fall write timers,
 * counters and trigger flags; update steps count the timers down and pass the outcome to the
 * avatar, movement, lock and skill controllers reached through parentUnit_. Protection rests on a
 * timer and counters from which the glow and the body collider are worked out, so change these
 * through their setters and not directly. A fall or a return is flagged first and carried out in a
 * separate step.
 */
#pragma once
#include "base/Hash.h"
#include "battle/control/StopDisposable.h"
#include "battle/units/UnitBase.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <optional>

// Forward declarations are enough for types that are used here through pointers, references or
// shared_ptr; a source file that calls into one of them needs its full header.
struct BattleDivisionSetting;
class BulletBase;
class LogicCtrl;
class LogicPerson;
class MirelActionCtrl;
class TargetBase;
class UnitSupportCtrl;
// The fixed underlying type makes these enums complete without their enumerators, so they can be
// passed by value and defaulted with {} below.
enum class ShotCommandType : int;
enum class TransAmEffectType : int;
namespace UnitCtrl {
class BarrierEffectCtrl;
class CircleHitEffectCtrl;
}

// A character in the battle: who drives her, what the finger makes her do, her stamina, how she falls, comes back and
// takes turns with the others. Her other controllers ask here for her role.
class UnitMainCtrl : public engine::Component {
public:
    // A flick of the player's own finger while the auto-pilot steers.
    struct AIInterrupt {
        engine::Vector2 srcVec, dstVec;
    };

    UnitMainCtrl();
    ~UnitMainCtrl() override;

    // --- made, and given a role

    void setupFromActressId(base::Hash actressId);
    void setupDivisionSetting(const BattleDivisionSetting& setting);
    void setGoodAttribute(uint8_t attribute2nd) { goodAttribute_ = attribute2nd; }
    uint8_t GoodAttribute() const { return goodAttribute_; }
    void setSupporter(const std::string& aiType, float aiTime, engine::Vector3 aiPos);
    void startupSetting();
    void setLogic(LogicPerson* logic);
    void setAssistMode(bool isAssist);
    void onEffectLoadedSetup();
    base::Hash ActressId() const { return actressId_; }
    int LegMobilityType() const { return legTypeId_; }
    UnitSupportCtrl* getSupportCtrl() const { return supportCtrl_.get(); } // null: no supporter
    // Lent from a shared_ptr member, like its two neighbours; a caller must not keep the pointer
    // longer than the object it came from.
    MirelActionCtrl* ActionCtrl() const { return actionCtrl_.get(); }
    ::LogicCtrl* LogicCtrl() const { return logicCtrl_.get(); }

    // While this is set, updateResurrection leaves her revival timer alone and waitResurrectAnim
    // does not give her input back.
    bool Receiver = false; // another player drives her
    bool Reserve = false;  // not on the field
    // These roles change how a fall is handled: a Supporter staggers even offline where others
    // leap away, and an EscortClient gets her dead trigger although she is not the current
    // player's unit.
    bool Supporter = false, EnemyActress = false, EscortClient = false;
    base::Hash ExActressId; // for voices

    // --- whom she obeys

    void enableCtrl(bool isPause, bool charaChange);
    void disableCtrl(bool isCharaChange, bool isPause);
    void setEnableUnitComponents(bool enable);
    void setEnableInput(bool enable);
    void setInput(bool flag);
    bool IsInput() const { return isInput; }
    void enableAIRegulation(bool enable) { isEnableAIRegulation_ = enable; }
    engine::Stream<AIInterrupt> onInterruptAsObservable() const { return interrupt_.stream(); }
    bool AssistMode = false, AssistFlickMove = false, AssistTargetLock = false, AssistDashEnd = false;
    bool AssistMidAttack = false, DisableFlickFirstCombo = false;
    bool DisableForceCombatMode() const; // options of the player
    void DisableForceCombatMode(bool disable);
    bool DisableTapTargetChange() const;
    void DisableTapTargetChange(bool disable);

    // --- touch

    void changeTarget(TargetBase* target, bool checkOption);
    void pressCombat();      // the sword button
    void assistTargetLock(); // she looks round for somebody
    engine::Vector3 calcMoveDirection(engine::Vector3 swipeVector) const;
    void requestMoveDash(engine::Vector3 swipeVector);
    engine::Vector3 getSwipeVector() const;
    engine::Vector3 getSwipeVectorNonScale() const;
    void setLastSwipeVector(engine::Vector3 dir) { lastSwipeVector_ = dir; }
    ShotCommandType getActionCommandType() const;
    bool isFlickEnd() const;
    void requestFreeze(float wait, bool isForce);
    void requestFreezeOw(float wait, bool isForce);
    // Keeps the longer of the two waits: with 0.5 left, a request for 0.2 changes nothing and one
    // for 0.8 raises it to 0.8.
    void requestActionFreeze(float wait) { actionFreezeWait_ = std::max(actionFreezeWait_, wait); }
    // Replaces the wait whatever is left of it, so it can also shorten it; 0 ends the action
    // freeze.
    void requestActionFreezeOw(float wait) { actionFreezeWait_ = wait; }
    void resetFreeze();
    bool checkFreeze() const { return freezeWait_ > 0; }
    bool checkActionFreeze() const { return actionFreezeWait_ > 0; }
    // The flag alone means nothing; it counts only while freezeWait_ is still running.
    bool checkForceFreeze() const { return checkFreeze() && disableSkipFreeze_; }
    float getFreezeWait() const { return freezeWait_; }
    float getActionFreezeWait() const { return actionFreezeWait_; }
    bool isDisableSkipFreeze() const { return disableSkipFreeze_; }
    int ExecSkillIndex = -1;   // a skill to begin with her next step; -1: none
    std::string ExecSpSkillId; // likewise

    // --- stamina

    void useStamina(float value, float addWaitSec);
    void useStaminaRatio(float ratio, float addWaitSec);
    void resetStamina(float ratio);
    float getStamina() const { return stamina_; }
    // Needs a staminaMax_ other than zero, since it divides without a test; 25 of 100 gives 0.25.
    float getStaminaRatio() const { return stamina_ / staminaMax_; }
    // Overwrites the working value and leaves staminaBaseRecoverSec_ as it was.
    void setStaminaRecoverRatio(float sec) { staminaRecoverSec_ = sec; }
    bool StaminaRecover() const { return isStaminaRecover_; }
    void StaminaRecover(bool recover);
    float StaminaRecoverWait() const { return staminaRecvWait_; }
    float OverheatSpeedRatio() const { return overheatSpeedRatio_; }
    bool OverheatAtatckLimit() const { return overheatAttackLimit_; }
    bool OverHeat = false;
    bool IsBuffParamDirty = false;

    // --- hit, fallen and back

    void onAddDamage(BulletBase* bullet, UnitBase* target, float damage, engine::Vector3 hitPosition);
    void setAddDamageAbsorb(float time, float ratio);
    void resetAddDamageAbsorb() { setAddDamageAbsorb(0, 0); }
    // Both halves must be positive. The countdown may stop slightly below zero, which is why the
    // time is compared with > 0 and not tested for being exactly 0.
    bool isAddDamageAbsorb() const { return addDamageAbsorbTime_ > 0 && addDamageAbsorbRatio_ > 0; }
    void resetResurrectParams();
    // Drops a fall or a return that was flagged by onDead or onResurrect but not yet carried out.
    // Once executeDead or executeResurrect has run, its own flag is down already.
    void resetAliveTrigger() { OnDeadTrigger = OnResurrectTrigger = false; }
    // Seconds still to wait: with a maximum of 23 and 8 already counted, 15 are left.
    float ResurrectTime() const { return resurrectTimeMax_ - resurrectTimer_; } // left
    bool IsExecResurrect = false;
    bool OnDeadTrigger = false, OnResurrectTrigger = false; // done with her next update

    // --- turns with the others

    void setReserve(bool isImmediate);
    void readySetReserve();
    void setFront(UnitBase* prevUnit, bool isImmediate);
    void instantlyChangePlayer();
    bool isExecuteCharaChange() const { return charaChangeWaitSec_ > 0; }
    float charaChangeWaitSec() const { return charaChangeWaitSec_; }
    // Allowed as soon as the wait is used up; the member is initialised to 0, so it does not block
    // a change until something sets it.
    bool enableCharaChange() const { return charaChangeAuthSec_ <= 0; }
    float charaChangeAuthRation() const; // 1: she may
    void playAppearEffect();
    void playExitEffect();

    void onClearArea();
    void onFinishAreaEnd();
    void resetGameRetry();
    void resetAreaChange();
    void recoverHpAreaChange(float ratio, float lowerRatio);

    // --- protection and glow

    void enableSuperArmor(bool enable); // counted
    bool isSuperArmor() const { return superArmorCount_ > 0; }
    void setEnableInvincibleCount(bool isEnable, bool shining);
    void setDisableBodyCollider(float time); // at least so long
    // Two independent reasons keep the collider off, a timer and a counter, and it comes back only
    // when both are gone. With the timer at 0 and the counter at 1 she still cannot be hit.
    bool isDisableBodyCollider() const { return disableBodyColliderTime_ > 0 || invincibleCount_ > 0; }
    float disableBodyColliderTime() const { return disableBodyColliderTime_; }
    void resetTimerBodyCollider();
    void refreshBodyCollider(bool shining);
    void refreshAvatarShining(bool callBodyCollider);
    void setSuperArmorEffect(bool on);
    void setEnableAvatarShining(bool on, engine::Colour colour);
    void setEnableAvatarSpTransAmEffect(bool on, engine::Colour colour = engine::Colour::black(),
                                        TransAmEffectType type = {});
    // Holds for a single call of setEnableAvatarSpTransAmEffect, which puts the defaults back at
    // its end even when it switches the effect off. Call this right before switching it on.
    void setTransAmInterval(float sec) { transAmInterval_ = sec; } // for the next one
    void setTransAmKeep(float sec) { transAmKeep_ = sec; }
    engine::Stream<engine::Unit> playSpComboEffectTransAmClone(TransAmEffectType type, engine::Colour colour);
    engine::Colour SpComboColor() const { return spComboColor_; }
    engine::Colour SpShineColor() const { return spShineColor_; }
    void setSpShineColor(engine::Colour colour) { spShineColor_ = colour; }
    engine::Colour SuperArmorColor() const;
    engine::Colour InvincibleColor() const;
    // onDamage passes her remaining hit point ratio together with the place of the hit;
    // executeDead passes 0 and no place.
    void onBarrier(float scaleRatio, std::optional<engine::Vector3> hitPosition = {});
    std::shared_ptr<UnitCtrl::BarrierEffectCtrl> Barrier;
    std::shared_ptr<UnitCtrl::CircleHitEffectCtrl> CircleEff;

    bool isUpdateFreeLookAt() const { return freeLookAtWait_ >= freeLookAtStartTime_; }
    engine::Vector3 PrevPosition;           // before her last update
    static inline bool stepBugFix_g = true; // a step that is refused breaks nothing off
    void update();

    void loaded() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    // touch
    void input();
    bool inputFlick();
    bool flick();
    bool inputFlickAssist(bool checkCombatRange);
    void inputMove();
    void inputMoveAssist();
    void swipe(const MouseCtrl& touch, float max, float higher);
    void inputAction();
    void inputAttack();
    ShotCommandType getStanceCommand() const;
    void overwriteMasterFlick();
    engine::Vector3 calcMoveDirectionLast(engine::Vector3 lastVector) const;
    engine::Routine delayedAttack();
    // each frame
    void updateFreeze();
    void updateStamina();
    void updateBuffParams();
    void updateCharaChange();
    void takePlaceOf(UnitBase& prevUnit, bool isImmediate);
    void breakSkillEffects(bool isVisualOn);
    void updateResurrection();
    void updateMultiDeadCamera();
    void updateAddDamageAbsorb();
    void updateSuperArmor();
    void updateBodyCollider();
    void updateLookAtTarget();
    void updateLogic();
    void updateBarrier();
    // hit, fallen and back
    void onDamage(BulletBase* bullet, const AdditionalInfo* info, engine::Vector3 hitPosition, float damage);
    // Only raises the trigger and records the fall; executeDead does the actual work and lowers
    // the trigger again. onResurrect and executeResurrect are split in the same way.
    void onDead();
    float calcDamage(BulletBase* bullet, const AdditionalInfo& info) const;
    UnitBase::Availability calcAvailability(BulletBase* bullet) const;
    void absorb(BulletBase* bullet, float value);
    void onResurrect();
    void addSkillPoint(BulletBase* bullet, UnitBase* target);
    void executeDead();
    void executeResurrect();
    void executeResurrectOwner();
    // Runs over several frames, and IsExecResurrect stays true from its start to its end.
    engine::Routine waitResurrectAnim();
    engine::Routine playAppearEffectNextFrame();
    engine::Colour glowOr(engine::Colour colour) const;
    void setEnableAvatarSpComboEffect(bool isEnable);
    void setEnableAvatarSpShineEffect(bool isEnable);
    void playSpecialGlow(bool isEnable, engine::Colour colour, TransAmEffectType type);

    // calcDamage, calcAvailability, glowOr and setSuperArmorEffect cope with null here. The damage
    // handlers and many update steps dereference it directly, so it has to be set before they run.
    engine::Ref<UnitBase> parentUnit_;
    bool isInput = true;
    std::string aiType_;
    float aiTime_ = 0;
    engine::Vector3 aiPos_;
    base::Hash actressId_;
    engine::Colour spShineColor_ = engine::Colour::white(), spComboColor_ = engine::Colour::white();
    bool isEnableAIRegulation_ = false;
    std::shared_ptr<MirelActionCtrl> actionCtrl_;
    std::shared_ptr<::LogicCtrl> logicCtrl_;
    std::shared_ptr<UnitSupportCtrl> supportCtrl_;
    bool isAutomatic_ = false;

    bool isStaminaRecover_ = true;
    float staminaMax_ = 100, stamina_ = 100, staminaRecvWait_ = 0;
    float staminaRecoverSec_ = 0.5f, staminaRecoverWait_ = 0.25f;
    float staminaBaseRecoverSec_ = 0.5f, staminaBaseRecoverWait_ = 0.25f;
    float overheatRecoverSec_ = 5, overheatSpeedRatio_ = 0.25f;
    bool overheatAttackLimit_ = false;

    // resurrectTimer_ counts up to resurrectTimeMax_, which executeDead works out anew at each
    // fall from the default and the penalty. Their quotient is also what fills her hit point bar
    // while she waits.
    float resurrectTimer_ = 0, resurrectTimeMax_ = 15, resurrectTimeDefault_ = 15, resurrectPenalty_ = 8;
    // Falls since the last resetResurrectParams; each earlier one makes the next wait longer.
    int deadCount_ = 0;
    float charaChangeWaitSecMax_ = 2, charaChangeWaitSec_ = 0, charaChangeAuthSecMax_ = 5, charaChangeAuthSec_ = 0;
    float areaChangeRecoverHpRatio_ = 0.1f, areaChangeRecoverHpRatioFloor_ = 0.2f;
    float moveSwipeMin_ = 0.2f, moveSwipeMax_ = 0.375f, moveForceLower_ = 0.5f, moveForceHigher_ = 1;
    // Counters and not flags, so that effects may overlap: each enable needs its own disable, and
    // the protection lasts until the last one is withdrawn.
    int superArmorCount_ = 0, invincibleCount_ = 0;
    // The invincible state the glow was last set for. refreshAvatarShining compares against it so
    // that the glow is not begun again with every refresh.
    bool isInvincibleShining_ = false;
    // disableBodyColliderTime_ is the running countdown; resurrectInvTime_ is a setting that
    // executeResurrectOwner feeds into it.
    float disableBodyColliderTime_ = 0, resurrectInvTime_ = 0, charaChangeInvTime_ = 0;
    int legTypeId_ = 0;
    // 255 is also the attribute calcAvailability reports when it has no bullet or no battle
    // parameters.
    uint8_t goodAttribute_ = 255;
    float addDamageAbsorbTime_ = 0, addDamageAbsorbRatio_ = 0;
    float delayedAttackSecMax_ = 0.15f, delayedAttackSec_ = 0;
    engine::Serial shining_, spComboShining_, transAm_;
    // Built at once and not left null, so Dispose can be called before any glow has begun.
    // spComboStop_ is handed to both the special shine and the avatar clones, so one Dispose
    // reaches both.
    StopHandle shiningStop_ = std::make_shared<StopDisposable>(), spComboStop_ = std::make_shared<StopDisposable>();
    engine::Reactive<bool> isSuperArmorEffect_;
    // The two working values below start from these and return to them after each call of
    // setEnableAvatarSpTransAmEffect.
    static constexpr float TransAmIntervalDefault = 0.3f, TransAmKeepDefault = 0.25f;
    float transAmInterval_ = TransAmIntervalDefault, transAmKeep_ = TransAmKeepDefault;
    float deadCameraAngleRatio_ = 16;
    float freeLookAtWait_ = 0, freeLookAtStartTime_ = 0.275f;
    float moveDirBlendRatio_ = 1;
    engine::Vector3 lastSwipeVector_;
    bool disableSkipFreeze_ = false;
    float freezeWait_ = 0, actionFreezeWait_ = 0;
    engine::Subject<AIInterrupt> interrupt_;
    bool skipInputAction_ = false;
};
