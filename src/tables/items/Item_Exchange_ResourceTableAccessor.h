/*
 * Gives typed access to item_exchange_resource. The catalog's read template calls getName, getDesc
 * and getShortDesc for the ExResource category, so those three must keep their names.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Resources that are exchanged for items.
class Item_Exchange_ResourceTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
};

}

using Item_Exchange_ResourceTableAccessor =
    TableFile<MsgPackTable::Item_Exchange_ResourceTableAccessorBase, "item_exchange_resource">;
