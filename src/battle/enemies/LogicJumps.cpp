// Sections of the type Multi: where they lead is drawn by lot.
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/LogicSectionMultiJumpCond.h"
#include "battle/units/UnitBase.h"
#include "core/containers/ListHelper.h"

using JumpItem = LogicSectionMultiJumpCond::JumpItem;

static bool isOpen(const JumpItem& item, int round, float runningFor) {
    const bool isRound = item.round >= 0 ? round >= item.round : round < -item.round;
    // While a later section runs, only those with a start time count.
    return isRound && (runningFor < 0 || (item.judgeStartTime >= 0 && runningFor >= item.judgeStartTime));
}

int LogicCtrl::findNextSectionId(int index) {
    const LogicSectionMultiJumpCond* cond = runSectionCtrls_[size_t(index)].data->MultiJumpCond();
    if (!cond || cond->jumpList.empty()) return -1;
    const bool isTop = index == topIndex();
    const float runningFor = isTop ? -1 : elapsedTime_ - runSectionCtrls_.back().startTime;
    jumpTargets_.clear();
    const auto findTargets = [&](int judgeId) {
        for (const JumpItem& item : cond->jumpList)
            if (item.judgeId == judgeId && lastSectionLabel_ == item.currentLabel &&
                isOpen(item, unitBase_->getRound(), runningFor))
                jumpTargets_.push_back(&item);
        return !jumpTargets_.empty();
    };
    const bool isFound = std::any_of(cond->judgeList.begin(), cond->judgeList.end(), [&](const auto& item) {
        return CheckJudgeParams(item.judge, false) && findTargets(item.id);
    });
    if (!isFound && !(isTop && findTargets(0))) return -1;

    // What came last comes half as often.
    const auto groupOf = [](const JumpItem* item) { return std::pair(item->currentLabel, item->judgeId); };
    const JumpItem* drawn = Container::ListHelper::findByWeightAndRandom(
        jumpTargets_, rand_,
        [&](const JumpItem* item, int) {
            const auto last = lastLots_.find(groupOf(item));
            return last != lastLots_.end() && last->second == item ? item->weight * 100 / 2 : item->weight * 100;
        },
        static_cast<const JumpItem*>(nullptr));
    if (!drawn) return -1;
    lastLots_[groupOf(drawn)] = drawn;
    return drawn->nextLabel.empty() ? -1 : logicPerson_->findSectionIndex(drawn->nextLabel);
}
