/*
 * Lays out the festa_resource table with the same column names as festa_point.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Resources of a festa street, as items.
class Festa_ResourceTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    // Read as text, while festa_point reads its festaId as an id, so the two results have
    // different types and cannot be compared directly.
    Text getFestaId{this, "festaId", Names::Festa};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
};

}

using Festa_ResourceTableAccessor = TableFile<MsgPackTable::Festa_ResourceTableAccessorBase, "festa_resource">;
