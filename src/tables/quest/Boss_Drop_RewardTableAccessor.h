/*
 * Exposes the boss_drop_reward table, whose rows hold an enemy id, a level and lists that describe
 * the drops.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What bosses can drop.
class Boss_Drop_RewardTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Text getEnemyId{this, "enemyId"};
    Float getLevel{this, "level"};
    // Element i of the four lists describes one drop, so a change to one list has to be made in
    // all.
    Texts getCatalogIds{this, "catalogIds", Names::Good};
    Floats getCounts{this, "counts"};
    Floats getRatios{this, "ratios"};
    Texts getGroups{this, "groups"};
};

}

using Boss_Drop_RewardTableAccessor = TableFile<MsgPackTable::Boss_Drop_RewardTableAccessorBase, "boss_drop_reward">;
