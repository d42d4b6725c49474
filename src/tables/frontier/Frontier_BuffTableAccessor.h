/*
 * Lays out the frontier_buff table, joining a buff's category, signed value, target and reach.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What cleared hexes give on the rest of the map.
class Frontier_BuffTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getCategoryId{this, "categoryId"};
    Int getValue{this, "value"};
    Id getTargetId{this, "targetId"};
    // A signed byte, so it ranges from -128 to 127 and can hold values below zero.
    SByte getLength{this, "length"};
    Float getSortPriority{this, "sortPriority"};
    Text getIcon{this, "icon"};
};

}

using Frontier_BuffTableAccessor = TableFile<MsgPackTable::Frontier_BuffTableAccessorBase, "frontier_buff">;
