/*
 * Lists the units hostile to one unit with distance and angle. The first request builds the list,
 * and later ones get the same until clearForFrame() marks it stale.
 */
#include "battle/units/UnitJudgeWorkCacheData.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/containers/TemporaryListPool.h"
#include "engine/Transform.h"

namespace UnitCtrl {

const std::vector<UnitJudgeWorkCacheData::UnitRelation>& UnitJudgeWorkCacheData::hostileUnitRelationList() {
    const UnitManager* units = UnitManager::Instance();
    // Without a manager the flag stays set, so a later call tries again.
    if (!isNeedRefleshRelationList_ || !units) return relationList_;
    isNeedRefleshRelationList_ = false;
    if (unitBase_.EnemyBase()) {
        auto players = Container::TemporaryListPool<>::alloc<engine::Ref<UnitBase>>();
        initRelationList(relationList_, unitBase_, units->findAlivePlayers(players.List));
    } else {
        initRelationList(relationList_, unitBase_, units->getEnemyList());
    }
    return relationList_;
}

void UnitJudgeWorkCacheData::clearForFrame() {
    isNeedRefleshRelationList_ = true;
    relationList_.clear();
}

void UnitJudgeWorkCacheData::initRelationList(std::vector<UnitRelation>& outList, const UnitBase& unitBase,
                                              const std::vector<engine::Ref<UnitBase>>& hostileUnits) {
    const engine::Vector3 centre = unitBase.getCenter(), forward = unitBase.transform()->forward();
    outList.clear();
    for (const auto& unit : hostileUnits) {
        if (!unit) continue;
        const engine::Vector3 way = unit->getCenter() - centre;
        // Linear in the cosine, not the angle: 60 degrees off gives (1 - 0.5) * 90 = 45. Just 0,
        // 90 and 180 match true degrees.
        outList.push_back({unit, way.length(), (1 - dot(way.normalized(), forward)) * 90});
    }
}

}
