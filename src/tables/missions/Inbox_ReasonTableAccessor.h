/*
 * Turns a reason id of the inbox_reason table into its message text.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Why something came into the inbox.
class Inbox_ReasonTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getMessage{this, "message"};
};

}

using Inbox_ReasonTableAccessor = TableFile<MsgPackTable::Inbox_ReasonTableAccessorBase, "inbox_reason">;
