/*
 * Picks one of several targets by a weighted draw. findTarget has setSummary gather the extremes
 * of distance and hit points, then weighs each candidate against them, and last lets lot draw an
 * index. This order matters, because a condition such as DIST_MIN compares with an extreme that is
 * right only once every candidate has been seen.
 */
#include "battle/units/BattleTargetFindHelper.h"
#include "battle/units/BattleLockonInterest.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/Attribute.h"
#include "core/GearType.h"
#include "core/containers/ListHelper.h"
#include "math/Xorshift.h"

using Common::Attribute;

static bool hasGearType(const UnitBase* unit, int gearType) {
    const UnitBattleParam* params = unit ? unit->getBattleParam() : nullptr;
    if (!params) return false;
    // Places in the set can be empty, so each is tested before use. The gear type isn't stored
    // with the weapon but derived from its place and type.
    return std::ranges::any_of(params->weaponParams.paramSet, [&](const auto& weapon) {
        return weapon &&
               int(Common::GearTypeHelper::fromWeaponType(int(weapon->place), weapon->weaponType)) == gearType;
    });
}

static bool isMatch(const BattleLockonInterestItem& item, const BattleLockonTargetInfo& target,
                    const BattleLockonSummary& summary) {
    switch (item.type) {
    // The extremes were taken from these same values, so the comparison holds for the nearest
    // target, and for several of them if they are equally near.
    case BattleLockonInterestType::DIST_MIN: return target.distanceSqr <= summary.sqrDistanceMin;
    case BattleLockonInterestType::DIST_MAX: return target.distanceSqr >= summary.sqrDistanceMax;
    case BattleLockonInterestType::HPR_MIN: return target.hitPointRatio <= summary.hpRatioMin;
    case BattleLockonInterestType::HPR_MAX: return target.hitPointRatio >= summary.hpRatioMax;
    case BattleLockonInterestType::ATTR2ND_ST: {
        auto strong = Attribute::SecondHelper::getStrong(Attribute::Second(summary.ownerInfo.attribute2nd));
        // Nothing has to be ruled out first. Otherwise, where getStrong gives Nothing, each target
        // without an attribute would match.
        return strong != Attribute::Nothing && strong == target.attr2nd;
    }
    case BattleLockonInterestType::GEAR_TYPE:
        return hasGearType(target.target ? target.target->getUnitBase() : nullptr, item.prm1i);
    case BattleLockonInterestType::ACTRESS:
    case BattleLockonInterestType::GEAR: return false;
    }
    return false;
}

int BattleTargetFindHelper::calcWeight(const BattleLockonTargetInfo& target, const BattleLockonSummary& summary) {
    // Everybody starts with the base weight, so a target that meets no condition can still be
    // drawn. One that meets two, with weights 50 and 30, gets 100 + 50 + 30 = 180.
    int weight = BASE_WEIGHT;
    if (summary.ownerInfo.interest)
        for (const auto& item : summary.ownerInfo.interest->items)
            if (isMatch(item, target, summary)) weight += item.weight;
    return weight;
}

void BattleTargetFindHelper::setSummary(BattleLockonSummary& summary) {
    for (const BattleLockonTargetInfo& info : summary.targetInfoList) {
        summary.hpRatioMax = std::max(summary.hpRatioMax, info.hitPointRatio);
        summary.hpRatioMin = std::min(summary.hpRatioMin, info.hitPointRatio);
        summary.sqrDistanceMax = std::max(summary.sqrDistanceMax, info.distanceSqr);
        summary.sqrDistanceMin = std::min(summary.sqrDistanceMin, info.distanceSqr);
    }
}

int BattleTargetFindHelper::lot(const std::vector<BattleLockonTargetInfo>& candidates, PMath::Xorshift& rand) {
    return Container::ListHelper::findIndexByWeightAndRandom(candidates, rand,
                                                             [](const auto& info, int) { return info.weight; });
}

BattleLockonTargetInfo BattleTargetFindHelper::findTarget(const BattleLockonOwnerInfo& ownerInfo,
                                                          std::vector<BattleLockonTargetInfo>& candidates,
                                                          PMath::Xorshift& rand, WeightFunc weightFunc) {
    if (candidates.empty()) return {};
    BattleLockonSummary summary{ownerInfo, candidates};
    setSummary(summary);
    // The weights go into the caller's own list, because lot reads them from there.
    for (BattleLockonTargetInfo& info : candidates) info.weight = weightFunc(info, summary);
    const int index = lot(candidates, rand);
    // A draw without a result gives the same blank info as an empty list.
    return index < 0 ? BattleLockonTargetInfo() : candidates[size_t(index)];
}
