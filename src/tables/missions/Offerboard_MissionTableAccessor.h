/*
 * Exposes the offerboard_mission table, whose layout follows the daily missions but adds three
 * plain number rewards and has no sort priority.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Missions of the offer board.
class Offerboard_MissionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Texts getValue1{this, "value1"};
    SByte getValue2{this, "value2"};
    // Pairs by position with rewardAmounts.
    Texts getRewardCatalogIds{this, "rewardCatalogIds", Names::Good};
    UInts getRewardAmounts{this, "rewardAmounts"};
    // Experience, gold and energy have their own columns, so summing rewardAmounts alone misses
    // them.
    Int getPlayerExp{this, "playerExp"};
    Int getGold{this, "gold"};
    Int getEnergy{this, "energy"};
    Int getCategory{this, "category"};
    Int getGroup{this, "group"};
};

}

using Offerboard_MissionTableAccessor =
    TableFile<MsgPackTable::Offerboard_MissionTableAccessorBase, "offerboard_mission">;
