/*
 * Ties the getters to item_exchange_group. A row can name several resources and several filters,
 * since both columns are lists of ids, and it has separate pictures for the list and the top
 * banner.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Groups of the exchange shop.
class Item_Exchange_GroupTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Float getSortPriority{this, "sortPriority"};
    Text getExchangeName{this, "exchangeName"};
    Ids getResource{this, "resource"};
    Text getListBanner{this, "listBanner", Names::Bundle};
    Text getTopBanner{this, "topBanner", Names::Bundle};
    Bool getEnable{this, "enable"};
    Ids getFilterId{this, "filterId"};
};

}

using Item_Exchange_GroupTableAccessor =
    TableFile<MsgPackTable::Item_Exchange_GroupTableAccessorBase, "item_exchange_group">;
