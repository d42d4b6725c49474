/*
 * Binds the columns of a catalog row to typed getters; no table name is given here.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Everything that a player can own.
class CatalogTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UShort getType{this, "type"};
    Byte getRare{this, "rare"};
    Text getIcon{this, "icon"};
    // Being a float, it lets a row go between two others without renumbering: 1.5 sorts between 1
    // and 2.
    Float getSortPriority{this, "sortPriority"};
    Ids getSellPriceIds{this, "sellPriceIds"};
    UShorts getSellPriceAmounts{this, "sellPriceAmounts"};
};

}
