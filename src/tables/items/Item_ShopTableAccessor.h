/*
 * Gives typed access to item_shop, which has a price and two descriptions per row but no column
 * for a name.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Items of the shop.
class Item_ShopTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    UShort getPrice{this, "price"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
};

}

using Item_ShopTableAccessor = TableFile<MsgPackTable::Item_ShopTableAccessorBase, "item_shop">;
