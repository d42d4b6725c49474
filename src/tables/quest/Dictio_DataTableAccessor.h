/*
 * Exposes the dictio_data table: an entry's texts and its list of related ids.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What the map of a story part explains.
class Dictio_DataTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    // relIds are hashes; relPows has a list of its own, and nothing here checks that the lengths
    // agree.
    Ids getRelIds{this, "relIds"};
    UShorts getRelPows{this, "relPows"};
};

}

using Dictio_DataTableAccessor = TableFile<MsgPackTable::Dictio_DataTableAccessorBase, "dictio_data">;
