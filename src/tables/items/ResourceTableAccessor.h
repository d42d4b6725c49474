/*
 * Gives typed access to resource; the catalog's Resource category takes its texts from here, while
 * ExResource has a table of its own.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What a player's wallet holds.
class ResourceTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
};

}

using ResourceTableAccessor = TableFile<MsgPackTable::ResourceTableAccessorBase, "resource">;
