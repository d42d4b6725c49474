/*
 * Declares the columns of the list_capacity table. The initial size is a Short, while the maximum,
 * the extension step and the price are Floats. The class does no arithmetic with them, so limits
 * are for callers to apply.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How far lists can be extended.
class List_CapacityTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Short getInitSize{this, "initSize"};
    Float getMax{this, "max"};
    Text getMaxByDate{this, "maxByDate"};
    Float getExtensionSize{this, "extensionSize"};
    Float getPrice{this, "price"};
};

}

using List_CapacityTableAccessor = TableFile<MsgPackTable::List_CapacityTableAccessorBase, "list_capacity">;
