/*
 * Lays out the festa_point table, giving a point the same descriptive columns that a festa
 * resource has.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Points of a festa, as items.
class Festa_PointTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    // Read as an id, so it can be compared with a base::Hash without hashing a string first.
    Id getFestaId{this, "festaId", Names::Festa};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
};

}

using Festa_PointTableAccessor = TableFile<MsgPackTable::Festa_PointTableAccessorBase, "festa_point">;
