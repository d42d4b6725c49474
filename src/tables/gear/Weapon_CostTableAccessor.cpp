/*
 * Looks up an armament's cost for its next level, with the highest level taken from the defines
 * table.
 */
#include "tables/gear/Weapon_CostTableAccessor.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"

int ArmamentCosts::getCost(int rarity, int level) const {
    int maxLevel = Singleton<DefinesTableAccessor>::Instance()->charaArmaMaxLevel;
    if (!cost_.check(rarity, level, maxLevel)) return 1;
    // Level 1 reads index 0; the highest level has no next one.
    return level == maxLevel ? 0 : cost_[rarity][level - 1];
}
