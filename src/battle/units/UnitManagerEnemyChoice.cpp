// Whom enemies aim at.
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/units/BattleTargetFindHelper.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/containers/ListHelper.h"

using engine::Vector3;

// Fills targetBuffer_, the scratch list shared by findTargetForEnemy and findTargetTrend, which
// leave it empty when they return. Distances stay squared: with a limit of 5, a target at squared
// distance 25 still counts and one at 26 doesn't.
void UnitManager::collectCandidates(const Targets& candidates, Vector3 position, float limit) {
    targetBuffer_.clear();
    for (const auto& target : candidates) {
        if (!target || !target->object()->isActive()) continue;
        const float d = calcSqrDist(position, target);
        if (d <= limit * limit) targetBuffer_.emplace_back(target, d);
    }
}

// Without an interest this is a draw by distance; with one, BattleTargetFindHelper chooses from
// the same buffer, with hit point ratios filled in.
BattleLockonTargetInfo UnitManager::findTargetForEnemy(const Targets& candidates, const BattleLockonOwnerInfo& info) {
    if (!info.interest) return findTargetTrend(candidates, info.position, info.limit, 0.5f);
    collectCandidates(candidates, info.position, info.limit);
    for (auto& candidate : targetBuffer_) candidate.hitPointRatio = candidate.target->getUnitBase()->getHitPointRatio();
    BattleLockonTargetInfo found = BattleTargetFindHelper::findTarget(info, targetBuffer_, rand_);
    targetBuffer_.clear();
    return found;
}

BattleLockonTargetInfo UnitManager::findTargetTrend(const Targets& candidates, Vector3 position, float limit,
                                                    float trend) {
    collectCandidates(candidates, position, limit);
    if (targetBuffer_.empty()) return {};
    std::ranges::sort(targetBuffer_, {}, &BattleLockonTargetInfo::distanceSqr);
    const int index = getTrendIndex(int(targetBuffer_.size()), trend, rand_, evalBuffer_);
    // The list is sorted nearest first. getTrendIndex gives -1 when the draw lands on no weight,
    // and the nearest target is taken then.
    BattleLockonTargetInfo found = targetBuffer_[size_t(std::max(index, 0))];
    targetBuffer_.clear();
    return found;
}

// A trend of 0 weighs the places alike, 1 leaves weight on the first alone, -1 on the last.
// Between them a shrinking share is added to an equal base: for 0.5 and three places the shares
// are 0.5, 0.25 and 0.125, each on top of half of BASE_EVAL.
int UnitManager::getTrendIndex(int count, float trend, PMath::Xorshift& rand, std::vector<float>& weights) {
    trend = std::clamp(trend, -1.f, 1.f);
    const float a = std::abs(trend);
    float rest = 1, sum = 0;
    weights.clear();
    for (int i = 0; i < count; i++) {
        const float part = a * rest, weight = std::max(0.f, (1 - a) * BASE_EVAL + part);
        weights.push_back(weight);
        sum += weight;
        rest -= part;
    }
    if (trend < 0) std::ranges::reverse(weights);
    const float drawn = rand.range(0.f, sum);
    float total = 0;
    for (size_t i = 0; i < weights.size(); i++) {
        if (total <= drawn && drawn < total + weights[i]) return int(i);
        total += weights[i];
    }
    return -1;
}

// A reserve is no target, and a supporter is one just while its active phase lasts. Without a
// UnitMainCtrl, being alive is enough.
bool UnitManager::isEnemyTarget(const UnitBase* player) {
    if (!player || !player->isAlive) return false;
    const UnitMainCtrl* main = player->MainCtrl();
    if (!main) return true;
    if (!main->Supporter) return !main->Reserve;
    return main->getSupportCtrl() && main->getSupportCtrl()->IsActivePhase();
}

UnitManager::Units& UnitManager::findAlivePlayers(Units& outList) const {
    outList.clear();
    for (const auto& [slot, unit] : playerList_)
        if (isEnemyTarget(unit)) outList.push_back(unit);
    return outList;
}

UnitManager::Targets& UnitManager::findAlivePlayerTargets(Targets& outList) const {
    outList.clear();
    for (const auto& [slot, unit] : playerList_) {
        if (!isEnemyTarget(unit)) continue;
        const Targets& targets = unit->getTargetBase();
        outList.insert(outList.end(), targets.begin(), targets.end());
    }
    return outList;
}

UnitManager::Targets& UnitManager::findAlivePlayerTargetsWithShuffle(Targets& outList) {
    findAlivePlayerTargets(outList);
    Container::ListHelper::circularShift(outList, -findAlivePlayerTargetsNextShiftCount_);
    const int players = getPlayerListCount();
    // The shift grows by one per call and wraps: with three players it runs 0, 1, 2, 0. Without
    // players it goes back to 0, which avoids a division by zero.
    findAlivePlayerTargetsNextShiftCount_ = players ? (findAlivePlayerTargetsNextShiftCount_ + 1) % players : 0;
    return outList;
}
