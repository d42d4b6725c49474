/*
 * Gives typed access to drop_base, which has just an id and the flag isMask per row.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Kinds of drops.
class Drop_BaseTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Bool getIsMask{this, "isMask"};
};

}

using Drop_BaseTableAccessor = TableFile<MsgPackTable::Drop_BaseTableAccessorBase, "drop_base">;
