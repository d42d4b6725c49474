/*
 * Ties the getters to item_expiration, which the catalog uses for its ExpTicket category. The due
 * date has two forms, a whole number in dueDate and a text in dueAbsoluteDate, and nothing here
 * chooses between them.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Items that expire.
class Item_ExpirationTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Int getDueDate{this, "dueDate"};
    Text getDueAbsoluteDate{this, "dueAbsoluteDate"};
    Int getPossessionLimit{this, "possessionLimit"};
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
};

}

using Item_ExpirationTableAccessor = TableFile<MsgPackTable::Item_ExpirationTableAccessorBase, "item_expiration">;
