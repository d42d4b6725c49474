/*
 * Ties the getters to item_promo_ticket. With no description columns, it cannot serve the
 * catalog's read template, and find handles its name separately.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Tickets that certain gachas take.
class Item_Promo_TicketTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Text getName{this, "name"};
    Int getPossessionLimit{this, "possessionLimit"};
};

}

using Item_Promo_TicketTableAccessor = TableFile<MsgPackTable::Item_Promo_TicketTableAccessorBase, "item_promo_ticket">;
