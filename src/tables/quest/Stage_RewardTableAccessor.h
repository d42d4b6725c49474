/*
 * Exposes the stage_reward table, which describes drops through parallel lists.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What a stage can drop.
class Stage_RewardTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getCatalogIds{this, "catalogIds", Names::Good};
    // One numbered set of four lists; the story drops use the same layout with ten sets.
    Floats getIndexes1{this, "indexes1"};
    Floats getCounts1{this, "counts1"};
    Floats getRatios1{this, "ratios1"};
    Texts getGroups1{this, "groups1"};
};

}

using Stage_RewardTableAccessor = TableFile<MsgPackTable::Stage_RewardTableAccessorBase, "stage_reward">;
