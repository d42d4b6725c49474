/*
 * Ties the getters to item_ticket; the catalog reads name, desc and shortDesc from it for the
 * Ticket category, but not for ExpTicket or PromoTicket.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Tickets.
class Item_TicketTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
};

}

using Item_TicketTableAccessor = TableFile<MsgPackTable::Item_TicketTableAccessorBase, "item_ticket">;
