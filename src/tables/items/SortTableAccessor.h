/*
 * Exposes the sort table, of which the id is the one column declared here.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Sort keys.
class SortTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
};

}

using SortTableAccessor = TableFile<MsgPackTable::SortTableAccessorBase, "sort">;
