/*
 * Lays out the actress_point_reward table, where a row ties an actress and a target value to
 * goods.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Rewards for the points of an actress.
class Actress_Point_RewardTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getActressId{this, "actressId", Names::Actress};
    Byte getPointType{this, "pointType"};
    Float getTargetValue{this, "targetValue"};
    // Goods and amounts are two separate lists, so an entry's position is what links them.
    Ids getCatalogIds{this, "catalogIds", Names::Good};
    UInts getAmounts{this, "amounts"};
};

}

using Actress_Point_RewardTableAccessor =
    TableFile<MsgPackTable::Actress_Point_RewardTableAccessorBase, "actress_point_reward">;
