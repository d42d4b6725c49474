/*
 * Exposes the names and descriptions of the event table.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Events.
class EventTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // The id is an unsigned number, unlike the text ids of most neighbouring tables.
    UInt getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
};

}

using EventTableAccessor = TableFile<MsgPackTable::EventTableAccessorBase, "event">;
