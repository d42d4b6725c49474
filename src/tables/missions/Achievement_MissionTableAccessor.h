/*
 * Gives typed access to achievement_mission. Rewards come in two ways: catalog goods as a list of
 * ids beside a list of amounts, and gem, playerExp, gold and energy as single numbers in columns
 * of their own.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Achievements.
class Achievement_MissionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getCategory{this, "category"};
    Int getValue1{this, "value1"};
    Texts getRewardCatalogIds{this, "rewardCatalogIds", Names::Good};
    UInts getRewardAmounts{this, "rewardAmounts"};
    Int getGem{this, "gem"};
    Int getPlayerExp{this, "playerExp"};
    Int getGold{this, "gold"};
    Int getEnergy{this, "energy"};
    Text getPlatformId{this, "platformId"};
};

}

using Achievement_MissionTableAccessor =
    TableFile<MsgPackTable::Achievement_MissionTableAccessorBase, "achievement_mission">;
