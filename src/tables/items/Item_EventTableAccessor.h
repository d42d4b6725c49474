/*
 * Gives typed access to item_event, whose rows point to their event through eventId; the catalog
 * takes its texts for the Event category from here.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Items of events.
class Item_EventTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Id getEventId{this, "eventId"};
};

}

using Item_EventTableAccessor = TableFile<MsgPackTable::Item_EventTableAccessorBase, "item_event">;
