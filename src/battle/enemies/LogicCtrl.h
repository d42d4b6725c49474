#pragma once
#include "battle/enemies/LogicSectionMultiJumpCond.h"
#include "math/Xorshift.h"
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>

class ActionCtrlBase;
class AttackCtrl;
class BulletBase;
class EnemyBase;
class ShotCtrl;
class UnitBase;
class UnitLockCtrl;
class UnitMainCtrl;
class UnitSkillCtrl;
class UnitSupportCtrl;
enum class UnitActionWeaponRangeType : int;
namespace engine {
class Object;
}

// Decides for one unit: goes through the sections of its decision logic and starts the actions that they choose.
//
// It keeps the way that it has come as a stack. Sections on it are asked again while later ones run, and can take over.
class LogicCtrl {
public:
    LogicCtrl(engine::Object* unitRoot, LogicPerson* person);
    ~LogicCtrl();
    LogicCtrl(const LogicCtrl&) = delete;

    // A step. Gives the name of the action that began, or "".
    const std::string& Update(ActionCtrlBase* actionCtrl);
    void requestResetSection() { hasResetSection_ = true; } // after the next step it begins anew
    LogicPerson* Person() const { return logicPerson_; }

    // For those who want to look at it.
    int RunActionIndex() const { return runActionIndex_; } // the pattern, -1: none
    int RunActionParamIndex() const { return runActionParamIndex_; }
    float GetJudgeCount(const LogicJudgeDecision& decision) const; // -1: this condition doesn't count
    void DebugResetAllDecision();

    bool CheckJudgeParams(const LogicJudge& judge, bool contains); // contains: of a section that waits on the stack

private:
    struct SectionCtrl {
        int id;
        const LogicSection* data;
        bool pass; // not asked again
        float startTime;
    };

    // --- the way through the sections
    void judgeSection(int index);
    bool runPatterns(int index); // true: the section is done
    bool playPattern();          // likewise
    void advance(int nextIndex, int sectionId, bool pass, bool isForced = false);
    int topIndex() const { return int(runSectionCtrls_.size()) - 1; }
    const LogicActionPattern* runPattern() const;
    void measureTarget();
    float targetAngle() const; // 0 to 180; -1 without a target

    // --- jumps
    int findNextSectionId(int index); // -1: none

    // --- conditions
    void collect(const LogicJudge& judge);
    enum class Reset { Completed, Entered };
    void resetCounts(const LogicJudge& judge, Reset why);
    bool checkJudgeDecision(const LogicJudgeDecision& decision, bool contains);
    bool checkRepeat(const LogicJudgeDecision& decision, bool contains);
    bool checkPast(const LogicJudgeDecision& decision, float value, float bound);
    bool checkWait(const LogicJudgeDecision& decision);
    bool checkSkillReady(const LogicJudgeDecision& decision) const;
    bool checkDemo(const LogicJudgeDecision& decision) const;
    bool checkCrueAliveCount(const LogicJudgeDecision& decision) const;
    bool checkAnyFlag(const LogicJudgeDecision& decision) const;
    bool isInfighter() const;
    bool isRingOut(bool withHeight) const;
    bool matchesBullet(const BulletBase* bullet, LogicJudgeConscious whose, int attributes) const;
    static float valueOf(const UnitBase* unit, LogicJudgeMethod method);
    float supportRestTime() const;
    float spAltShotRestTime() const;
    UnitSupportCtrl* supportCtrl() const;
    const UnitBase* lockedUnit() const;

    engine::Ref<LogicPerson> logicPerson_;
    std::vector<SectionCtrl> runSectionCtrls_;
    PMath::Xorshift rand_;
    int independentSectionIndex_ = 0; // those before it aren't asked
    int runActionIndex_ = -1, runActionParamIndex_ = -1;
    std::unordered_map<const LogicJudgeDecision*, float> judgeCounts_;

    engine::Ref<UnitBase> unitBase_;
    engine::Ref<EnemyBase> enemyBase_;
    engine::Ref<UnitMainCtrl> mainCtrl_;
    engine::Ref<UnitLockCtrl> lockCtrl_;
    engine::Ref<UnitSkillCtrl> skillCtrl_;
    ShotCtrl* shotCtrl_ = nullptr; // as long as its unit
    AttackCtrl* attackCtrl_ = nullptr;
    ActionCtrlBase* actionCtrl_ = nullptr; // during a step

    bool isBoss_ = false;
    bool isCheckedBranch_ = false; // the running section's patterns are due
    bool hasResetSection_ = false;
    std::optional<std::string> lastSectionLabel_; // of the last one that has any
    float elapsedTime_ = 0;
    float targetDist_ = -1; // -1: there is no target
    using JumpItem = LogicSectionMultiJumpCond::JumpItem;
    std::map<std::pair<std::string, int>, const JumpItem*> lastLots_; // by label and judge: what was drawn last
    std::vector<const JumpItem*> jumpTargets_;
    std::string startedAction_;
};
