/*
 * Walks one unit through the sections of its decision logic. The constructor gives the conditions
 * that count something a counter and puts section 0 on the stack. From then on Update is the step:
 * it measures the target, asks the sections from the last independent one up to the running one,
 * and lets the running one play the actions of its chosen pattern. To change the section, these
 * methods call advance, which cuts the stack, enters the new section and drops the current action.
 */
#include "battle/enemies/LogicCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/ActionCtrlBase.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/LogicSectionMultiJumpCond.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

using engine::Quaternion;
using engine::Vector3;

LogicCtrl::LogicCtrl(engine::Object* unitRoot, LogicPerson* person)
    : logicPerson_(person), rand_(UnitManager::Instance()->Rand().Random()), unitBase_(unitRoot->get<UnitBase>()) {
    enemyBase_ = unitBase_->EnemyBase();
    mainCtrl_ = unitBase_->MainCtrl();
    lockCtrl_ = unitBase_->LockCtrl();
    skillCtrl_ = unitBase_->SkillCtrl();
    if (enemyBase_) {
        if (!enemyBase_->shotCtrls().empty()) shotCtrl_ = enemyBase_->shotCtrls().front().get();
        isBoss_ = enemyBase_->enemyParams() && enemyBase_->enemyParams()->isBoss();
    } else if (PlayerActionCtrl* action = unitBase_->ActionCtrl()) {
        shotCtrl_ = action->getShotCtrl();
        attackCtrl_ = action->getAttackCtrl();
    }
    // The counts are kept by the address of each condition, so the sections of person have to stay
    // where they are as long as this object lives.
    for (const LogicSection& section : person->Sections()) {
        if (section.BranchType() == LogicSectionBranchType::Multi && section.MultiJumpCond())
            for (const auto& item : section.MultiJumpCond()->judgeList) collect(item.judge);
        for (const LogicActionPattern& pattern : section.Patterns()) collect(pattern.judge);
        collect(section.BranchJudge());
    }
    // From here on the stack isn't empty, as advance puts a section back after each cut; calls of
    // back() rely on it.
    runSectionCtrls_.push_back({0, &person->getSection(0), false, 0});
}

LogicCtrl::~LogicCtrl() = default;

// --- a step

const std::string& LogicCtrl::Update(ActionCtrlBase* actionCtrl) {
    actionCtrl_ = actionCtrl;
    elapsedTime_ += Common::AppTime::DeltaTime();
    measureTarget();
    startedAction_.clear();
    const LogicActionPattern* running = runPattern();
    if (running && running->persistence) {
        // topIndex() is asked again after runPatterns, which has moved on to the next section by
        // then; that one is judged in the same step.
        if (runPatterns(topIndex())) judgeSection(topIndex());
    } else {
        // Asks from the bottom up. If 3 on the stack 0, 3 fails and links to 7, the stack becomes
        // 0, 3, 7 and 7 is judged in the same step. A section that holds plays its patterns only
        // from the next step on.
        for (int i = independentSectionIndex_; i <= topIndex(); ++i) // the way grows and shrinks meanwhile
            i == topIndex() && isCheckedBranch_ ? void(runPatterns(i)) : judgeSection(i);
    }
    if (std::exchange(hasResetSection_, false)) {
        DebugResetAllDecision();
        // Forced, since advance would otherwise do nothing if section 0 is the one already
        // running.
        advance(0, 0, false, true);
        isCheckedBranch_ = false;
    }
    if (unitBase_) {
        unitBase_->resetAimBullets();
        unitBase_->resetHitBullets();
    }
    return startedAction_;
}

void LogicCtrl::measureTarget() {
    const TargetBase* target = lockCtrl_ ? lockCtrl_->getLockTarget() : nullptr;
    targetDist_ = target ? lockCtrl_->getTargetDist() : -1;
}

float LogicCtrl::targetAngle() const {
    const TargetBase* target = lockCtrl_ ? lockCtrl_->getLockTarget() : nullptr;
    if (!target) return -1;
    const engine::Transform& unit = *unitBase_->transform();
    const Vector3 way = (target->transform()->position() - unit.position()).normalized();
    return std::abs(UnitActionUtility::clampAngle(Quaternion::fromTo(unit.forward(), way).euler().y));
}

void LogicCtrl::judgeSection(int index) {
    // advance resizes the stack, so entry must not be used after it.
    SectionCtrl& entry = runSectionCtrls_[size_t(index)];
    const LogicSection& section = *entry.data;
    const int runningId = runSectionCtrls_.back().id;
    const bool isTop = index == topIndex();
    if (section.BranchType() == LogicSectionBranchType::Multi) {
        if (const int next = findNextSectionId(index); next >= 0) return advance(index + 1, next, true);
        if (!isTop) return;
    } else {
        // How long a section that waits is still asked. With FalseSection and a false link to 5,
        // it is asked while it runs itself or 5 does, and no longer once 5 has gone on to 8; with
        // OneFrame only while it runs itself; otherwise at any depth.
        switch (section.JudgeContinueType()) {
        case LogicSectionJudgeContinueType::FalseSection:
            if (runningId != entry.id && runningId != section.FalseLink().id) return;
            break;
        case LogicSectionJudgeContinueType::OneFrame:
            if (!isTop) return;
            break;
        default: break;
        }
    }
    // One left by its true branch has pass set and isn't asked again; one left by its false branch
    // can still take over.
    if (!isTop && entry.pass) return;
    if (!CheckJudgeParams(section.BranchJudge(), !isTop)) {
        if (!isTop) return;
        entry.pass = false;
        return advance(index + 1, section.FalseLink().id, false);
    }
    resetCounts(section.BranchJudge(), Reset::Completed);
    if (isTop)
        entry.pass = true;
    else
        advance(index, entry.id, true); // it takes over from those behind it
    isCheckedBranch_ = true;
}

const LogicActionPattern* LogicCtrl::runPattern() const {
    const auto& patterns = runSectionCtrls_.back().data->Patterns();
    return runActionIndex_ >= 0 && runActionIndex_ < int(patterns.size()) ? &patterns[size_t(runActionIndex_)]
                                                                          : nullptr;
}

bool LogicCtrl::runPatterns(int index) {
    if (!playPattern()) return false;
    advance(index + 1, runSectionCtrls_[size_t(index)].data->TrueLink().id, false);
    isCheckedBranch_ = false;
    return true;
}

// Only the running section plays. True: it has nothing more to do.
bool LogicCtrl::playPattern() {
    const auto& patterns = runSectionCtrls_.back().data->Patterns();
    for (size_t i = 0; i < patterns.size(); ++i) { // all are asked in every step, since some conditions count that
        // The index is tested after CheckJudgeParams, so that the later patterns are asked too.
        // The first that holds wins.
        if (int(i) == runActionIndex_ || !CheckJudgeParams(patterns[i].judge, false) || runActionIndex_ >= 0) continue;
        runActionIndex_ = int(i);
        runActionParamIndex_ = -1;
        resetCounts(patterns[i].judge, Reset::Completed);
    }
    const LogicActionPattern* pattern = runPattern();
    // Without a pattern the section is done at once. With two actions the index goes from -1 over
    // 0 and 1 to 2, and the step that finds 2 reports the end.
    if (!pattern || runActionParamIndex_ >= pattern->ActionCount()) return true;
    if (actionCtrl_ && actionCtrl_->IsPlaying()) return false;
    if (const LogicAction* action = pattern->getAction(++runActionParamIndex_)) {
        startedAction_ = action->action;
        if (actionCtrl_) actionCtrl_->SetAction(UnitManager::Instance()->getUnitAction(action->action));
    }
    return false;
}

void LogicCtrl::advance(int nextIndex, int sectionId, bool pass, bool isForced) {
    if (!isForced && nextIndex == topIndex() && sectionId == runSectionCtrls_.back().id) return;
    // A section that is on the stack already is gone back to: from 0, 3, 5 to 3 gives 0, 3. So no
    // id is there twice, and logic that runs in a circle doesn't make the stack grow.
    const auto known = std::find_if(runSectionCtrls_.begin(), runSectionCtrls_.end(),
                                    [=](const SectionCtrl& entry) { return entry.id == sectionId; });
    const size_t cut = known == runSectionCtrls_.end() ? size_t(nextIndex) : size_t(known - runSectionCtrls_.begin());
    runSectionCtrls_.resize(std::min(cut, runSectionCtrls_.size()));
    const LogicSection& section = logicPerson_->getSection(sectionId);
    runSectionCtrls_.push_back({sectionId, &section, pass, elapsedTime_});

    resetCounts(section.BranchJudge(), Reset::Entered);
    for (const LogicActionPattern& pattern : section.Patterns()) resetCounts(pattern.judge, Reset::Entered);
    // Those below the last independent section aren't asked: with 0, 3, 5 and 3 independent,
    // Update starts at index 1.
    independentSectionIndex_ = 0;
    for (int i = 1; i <= topIndex(); ++i)
        if (runSectionCtrls_[size_t(i)].data->Independent()) independentSectionIndex_ = i;
    if (!section.Label().empty()) lastSectionLabel_ = section.Label();
    runActionIndex_ = runActionParamIndex_ = -1;
    if (actionCtrl_) actionCtrl_->SetAction(nullptr);
}

// --- what conditions count

static std::optional<float> firstCount(const LogicJudgeDecision& decision) {
    switch (decision.Type()) {
    case LogicJudgeType::Repeat:
    case LogicJudgeType::RepeatOrUnder:
    case LogicJudgeType::RepeatOrOver: return 0;
    case LogicJudgeType::LifePast:
    case LogicJudgeType::PartLifePast: return 100;
    case LogicJudgeType::WaitTime:
    case LogicJudgeType::WaitTime2: return decision.GetTypeParamFloat(1);
    default: return {};
    }
}

void LogicCtrl::collect(const LogicJudge& judge) {
    for (const LogicJudgeDecision& decision : judge.decisions)
        if (const auto count = firstCount(decision)) judgeCounts_.emplace(&decision, *count);
}

void LogicCtrl::resetCounts(const LogicJudge& judge, Reset why) {
    for (const LogicJudgeDecision& decision : judge.decisions) {
        const LogicJudgeType type = decision.Type();
        // Repeat and WaitTime start over when their condition has held, WaitTime2 when its section
        // is entered; the other counts are left alone here.
        if (why == Reset::Completed ? type == LogicJudgeType::Repeat || type == LogicJudgeType::WaitTime
                                    : type == LogicJudgeType::WaitTime2)
            judgeCounts_[&decision] = 0;
    }
}

float LogicCtrl::GetJudgeCount(const LogicJudgeDecision& decision) const {
    const auto count = judgeCounts_.find(&decision);
    return count == judgeCounts_.end() ? -1 : count->second;
}

// Not just for debugging: Update uses it when the logic begins anew.
void LogicCtrl::DebugResetAllDecision() {
    for (auto& [decision, count] : judgeCounts_) count = 0;
}
