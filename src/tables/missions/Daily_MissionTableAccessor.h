/*
 * Exposes the daily_mission table: the condition values, rewards and grouping of each mission.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Daily missions.
class Daily_MissionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    // value1 is a list of texts, but value2 is a single signed byte, from -128 to 127.
    Texts getValue1{this, "value1"};
    SByte getValue2{this, "value2"};
    // Text here, where the bingo tables give hashes for their goods; amounts pair with it by
    // position.
    Texts getRewardCatalogIds{this, "rewardCatalogIds", Names::Good};
    UInts getRewardAmounts{this, "rewardAmounts"};
    Int getCategory{this, "category"};
    Int getGroup{this, "group"};
    UShort getSortPriority{this, "sortPriority"};
};

}

using Daily_MissionTableAccessor = TableFile<MsgPackTable::Daily_MissionTableAccessorBase, "daily_mission">;
