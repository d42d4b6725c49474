/*
 * Takes one skill of a unit through a state machine: waiting, executing, charging anew, or out of
 * uses. A press goes to execute(), which only reserves the skill, and then to executeUnitMain(),
 * which counts the use, takes the points and sends the signal that starts it. From there update()
 * has to be called to move the time on, while other signals end the skill early or make it ready
 * again. The state functions share time_, the counts of uses and the flags for what has been
 * switched on, and what still stands has to be undone when execution is left.
 */
#pragma once
#include "base/Hash.h"
#include "battle/hud/buttons/SkillType.h"
#include "battle/skills/JustCounts.h"
#include "battle/skills/SkillDetail.h"
#include "core/FSMBase.h"
#include "engine/Ref.h"
#include "tables/characters/Chara_Gradeup_BonusTableAccessor.h"
#include <functional>

enum class ShotCommandType : int;
enum class SpType : int;

namespace UnitCtrl {
class ShieldCtrl;
}

namespace UnitCtrl::Skill {

class PassiveSkill;
class SkillNodeEffect;

// Members without a number take the one after the last: ShotSupport is 11 and AttackSupport 21.
// category() hands these numbers out as int, so a member put in between shifts those behind it.
enum class ActiveSkillCategory : int { Shot = 10, ShotSupport, Attack = 20, AttackSupport, Buff = 30 };

// A skill on one of the three buttons. It charges by points or time, can be used so many times, and for its effect time
// holds the unit still, protects her, puts up a shield and keeps its passive skills on.
class ActiveSkill {
public:
    enum class State : int { Wait, Execute, Cool, Disable };
    using Category = ActiveSkillCategory;
    struct SettingFlagType {
        // These are bits in settingFlags_ that can be combined, so a value of 3 sets both.
        enum : uint32_t { PermitTermination = 1, AnimEventPassiveActivate = 2 };
    };
    // They pass through the same int as ENTER, EXECUTE and EXIT and stand in the same switches, so
    // no number may equal one of those. A signal that the present state doesn't handle only
    // reaches onAnyState().
    struct ActiveSkillSignal {
        static constexpr int FirstStateWait = 1, FirstStateCool = 2, ActivateSkill = 3, DeactivateSkill = 4,
                             NormalDeactivateSkill = 5, BeginCoolTime = 6, EndCoolTime = 7, UnusableSkill = 8,
                             RecoverySkill = 9, RetryResetSkill = 10, AbortSkill = 11, ImmediateTermination = 12,
                             DelayPsvSkillExecute = 13, EndFreezeTime = 14, EndInvincibleTime = 15,
                             EndLoopAnimationTime = 16, EndOptionAnimationTime = 17, ActivateLimitChange = 18;
    };
    // What passive skills change in it. The times begin anew with each rebuild; uses that were given stay.
    struct SkillBuffData {
        int countAdd = 0;
        float countPct = 0, effectTimePct = 0, effectTimeAdd = 0, coolTimePct = 0, coolTimeAdd = 0;
        void reset() { effectTimePct = effectTimeAdd = coolTimePct = coolTimeAdd = 0; }
        void clampRangeValue();
    };
    using GradeBonus = Chara_Gradeup_BonusTableAccessor::BonusInfo;
    using PassiveSkillVector = std::vector<std::shared_ptr<PassiveSkill>>;

    struct Source {
        UnitBase* unit = nullptr;
        std::string id;
        BattleUI::SkillType buttonType{};
        base::Hash equipmentId = {};
        ShotCommandType commandType{};
        uint8_t charaGoodAttribute = 0; // of her special attack, in place of its own
        BattleUI::UIStatusIconCtrl* iconCtrl = nullptr;
        const GradeBonus* gradeBonus = nullptr;
    };
    static std::shared_ptr<ActiveSkill> create(const Source& source);
    ActiveSkill();
    ~ActiveSkill();
    void onDestroy();

    // --- used

    bool checkEnableActivate() const;
    bool wantsTarget() const { return !nolockActivate_; }
    bool execute();                               // its button: she begins it with her next step
    bool executeUnitMain(bool skipActivateCheck); // that step
    void setExecRuntimeRandomSeed(uint32_t seed); // for conditions of chance, the same on all devices
    void update() { state_.update(); }
    void updateNodeEffectVisible();
    // Only executeState() answers this. A skill with an effect time doesn't end within this call
    // but with the next update at the earliest.
    void immediateTermination() { state_.call(ActiveSkillSignal::ImmediateTermination); }
    void callPassiveAnimationEventKey() { state_.call(ActiveSkillSignal::DelayPsvSkillExecute); }
    void breakEffect();
    void onContinueReset();
    void onRetryReset();
    bool setFreezeTime(float time); // false: her own is longer

    // --- charged

    bool IsSkillPointValid() const { return needSkillPoint_ > 0; }
    float NeedSkillPoint() const { return IsSkillPointValid() ? needSkillPoint_ : 0; }
    float SkillPoint() const { return IsSkillPointValid() ? skillPoint_ : 0; }
    // It isn't clamped: with a need of 100, 130 points give 1.3.
    float SkillPointNormalizedRatio() const { return IsSkillPointValid() ? skillPoint_ / needSkillPoint_ : 0; }
    float BonusSkillPoint() const { return bonusSkillPoint_; } // that she can hold beyond the need
    void setSkillPoint(float point);
    void addSkillPoint(float addPoint) { setSkillPoint(skillPoint_ + addPoint); }
    float ChargeNormalizedRatio() const;
    void endCoolTime(); // with the next update
    void refreshCoolTimePoint();

    int ActivateLimit() const; // -1: none
    int ActivateLimitBase() const { return activateLimit_; }
    int BonusActivateLimit() const { return bonusActivateLimit_; }
    int ActivateCount() const { return activateCount_; }
    // 0 can mean used up or unlimited, since remaining() also gives 0 for a limit of -1.
    // ActivateLimit() tells the two apart.
    int ReminingActivateCount() const { return remaining(ActivateLimit(), activateCount_); }
    int ReminingActivateCountBase() const { return remaining(activateLimit_, activateCount_); }
    // activateCount_ rises when a use begins, activateCountAfter_ when its execution is left. With
    // a limit of 3 and the second use running, this gives 2 and ReminingActivateCount() gives 1.
    int ReminingActivateCountAfter() const {
        return remaining(ActivateLimit(), activateCountAfter_);
    } // those that ended
    void addActivateCount(int addCount);
    void setDeactivateLimit();
    void refreshActivateLimit() { state_.call(ActiveSkillSignal::ActivateLimitChange); }
    void setUsageConditions(int count); // from an earlier battle
    void resetUsageConditions();

    // --- how it stands

    State getState() const { return currentState_; } // for the display; runs ahead of the machine
    // This and the next two ask the machine itself. After execute() and before executeUnitMain(),
    // getState() already gives Execute although the machine hasn't got there.
    bool IsExecuteState() const { return isIn<&ActiveSkill::executeState>(); }
    bool IsCoolState() const { return isIn<&ActiveSkill::coolState>(); }
    bool IsUnusableState() const { return isIn<&ActiveSkill::unusableState>(); }
    float getTime() const { return time_; } // in its state
    float CoolTime() const { return buffed(coolTime_, detailBuffData_.coolTimePct, detailBuffData_.coolTimeAdd); }
    // It is worked out on each call, so buffs that change during execution move the end of a skill
    // that is already running.
    float EffectTime() const { // -1: without an end
        return buffed(effectTime_, detailBuffData_.effectTimePct, detailBuffData_.effectTimeAdd);
    }
    float EffectTimeNormalizedRatio() const; // left of it
    float EffectRestTime() const;
    // The longer one counts: 1.5 of its own and 2 from a detail give 2.
    float FreezeTime() const { return std::max(freezeTime_, detailEffectFreezeTime_); }
    bool IsFreezing() const { return isFreezing_; }

    // --- what it is

    const std::string& SheetId() const { return sheetId_; }
    bool IsSpecialSkill() const { return special_; }
    ::SpType SpSkillType() const { return spSkillType_; }
    bool IsExclusive() const { return isExclusive_; } // no other skill may begin meanwhile
    bool IsCancellationPermitted() const { return settingFlags_ & SettingFlagType::PermitTermination; }
    int category() const { return int(category_); }
    bool isCategory(Category category) const { return category_ == category; }
    uint8_t Attribute1st() const { return attribute1st_; }
    uint8_t Attribute2nd() const { return attribute2nd_; }
    int AttackParamType() const { return attackParamType_; }
    UnitBase* getOwnerUnit() const { return unit_; }
    const PassiveSkillVector& PassiveSkills() const { return passiveSkillList_; }
    SkillBuffData& DetailBuffData() { return detailBuffData_; }
    // It is null unless the skill is special, so callers have to check. onAnyState() feeds this
    // counter under the same condition.
    JustCounts* SPSkillPointChecker() { return special_ ? &specialSkillPointChecker_ : nullptr; }
    JustCounts& UsageActiveSkillChecker() { return usageActiveSkillChecker_; }
    void setIconCtrl(BattleUI::UIStatusIconCtrl* iconCtrl);
    void registardActiveDitaile(std::vector<std::shared_ptr<SkillDetail>>& details);

    // Its number matters, too: it is left in ExecSkillIndex, chooses the voice and is sent to
    // other devices.
    BattleUI::SkillType ButtonType{};
    std::string DetailCategoryName;
    uint32_t ExecRuntimeRandomSeed = 0; // 1 to 120
    float LockTargetDistance = -1;      // as it began; -1: without a target
    bool IsChangeState = false;         // one of its passive skills has changed
    std::function<void()> onFinishMove; // a press while it runs

private:
    void setupSheetData(const Source& source);
    void setupGradeBonus(const GradeBonus& bonus);
    void setupNodeEffects();
    void setupPassiveSkills();
    void setupAttacks();
    ::SpType findSpType() const;
    std::shared_ptr<PassiveSkill> createActivePassiveSkill(base::Hash id);

    int initState(int signal);
    int waitState(int signal);
    int executeState(int signal);
    int coolState(int signal);
    int unusableState(int signal);
    int onAnyState(int signal);
    void updateExecute();
    void updateCoolTime();
    void endExecution();
    // The state to compare with is built from the member function and this object. The const_cast
    // is there because a state is made from a non-const pointer.
    template <auto state>
    bool isIn() const {
        return state_.equals(StateMachineBase::FSMBase::state<state>(const_cast<ActiveSkill*>(this)));
    }
    template <auto state>
    void go() {
        state_.transition(StateMachineBase::FSMBase::state<state>(this));
    }

    void writeLog();
    void playBeginning();
    void activatePassiveSkillCheck();
    void enableOptionAnimation(bool enable);
    void endLoopAnimation();
    void setFreezeRegulation(bool isEnable);
    void setPushReserve(bool enable) const;
    void syncShieldBreak();
    bool isHeldByAttack() const;
    bool isReceiver() const;
    static float buffed(float time, float pct, float add);
    // The limit is tested first because std::clamp is undefined when its upper bound lies below
    // the lower, as it would with -1. Otherwise the result stays between 0 and the limit: 5 uses
    // of 3 give 0.
    static int remaining(int limit, int count) { return limit <= 0 ? 0 : std::clamp(limit - count, 0, limit); }

    static constexpr float CROSS_FADE_ANIM_TIME = 0.2f, OPTION_ANIM_TIME = 0.1f;

    StateMachineBase::FSMBase state_;
    // The state functions set it on ENTER, but execute() and executeUnitMain() also write it
    // before the machine has moved. Code that needs the true state has to ask the machine.
    State currentState_ = State::Cool;
    // It starts from 0 when a use begins, when it ends and when charging is done.
    float time_ = 0;
    engine::Ref<UnitBase> unit_;
    std::string sheetId_;
    base::Hash equipmentIdHash_;
    Category category_{};
    bool special_ = false, isExclusive_ = false, nolockActivate_ = true;
    ::SpType spSkillType_;
    ShotCommandType shotCommand_{};
    std::string shotId_, attackId_, comboId_;
    uint8_t attribute1st_ = 0, attribute2nd_ = 0;
    int attackParamType_ = 0;
    uint32_t settingFlags_ = 0;

    float effectTime_ = -1, coolTime_ = -1, coolTimePoint_ = 0; // points a second
    float needSkillPoint_ = -1, skillPoint_ = 0, bonusSkillPoint_ = 0;
    int activateCount_ = 0, activateCountAfter_ = 0, activateLimit_ = 0, bonusActivateLimit_ = 0;
    float activateLimitFloat_ = 0;
    SkillBuffData detailBuffData_;
    JustCounts specialSkillPointChecker_, usageActiveSkillChecker_; // charge in percent, and uses

    PassiveSkillVector passiveSkillList_;
    bool isExecDelayPassive_ = false; // they have come on in this execution
    engine::Ref<ShieldCtrl> shield_;
    float freezeTime_ = 0, detailEffectFreezeTime_ = 0, invincibleTime_ = 0, animationLoopTime_ = 0;
    // These flags tell what this execution has switched on and not yet off. Whichever comes first,
    // its time running out or the end of the skill, clears the flag, so nothing is undone twice.
    bool isFreezing_ = false, isInvincible_ = false, isLoopAnimation_ = false, isEnableOptionAnimation_ = false;
    std::string enterMotionId_, oneShotEffectId_, oneShotSeId_;
    std::vector<std::unique_ptr<SkillNodeEffect>> nodeEffects_;
    BattleUI::UIStatusIconCtrl* iconCtrl_ = nullptr;
};

}
