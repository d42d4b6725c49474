/*
 * Fills in what a search must know of a target, with the second attribute taken from the character
 * table or from the enemy's parameters.
 */
#include "battle/units/BattleLockonTargetInfo.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/units/UnitBase.h"
#include "core/Attribute.h"
#include "core/Singleton.h"
#include "tables/characters/Chara_BaseTableAccessor.h"

// Without a target attr2nd is 255. hitPointRatio and weight stay 0 until somebody else sets them.
BattleLockonTargetInfo::BattleLockonTargetInfo(TargetBase* target, float distanceSqr)
    : target(target), distanceSqr(distanceSqr), attr2nd(target ? getAttributeSecond(target->getUnitBase()) : 255) {}

uint8_t BattleLockonTargetInfo::getAttributeSecond(const UnitBase* unit) {
    if (!unit) return Common::Attribute::Nothing;
    if (unit->MainCtrl()) return Singleton<Chara_BaseTableAccessor>::Instance()->getGoodAttr(unit->charaBaseId);
    if (unit->EnemyBase() && unit->EnemyBase()->enemyParams())
        return uint8_t(unit->EnemyBase()->enemyParams()->attribute2nd);
    return Common::Attribute::Nothing;
}
