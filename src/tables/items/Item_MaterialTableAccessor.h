/*
 * Gives typed access to item_material, the source of the catalog's texts for the Material
 * category; type is a number of the row's own, apart from the catalog's category.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Materials.
class Item_MaterialTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    UShort getType{this, "type"};
    Text getReading{this, "reading"};
    Text getPlace{this, "place"};
};

}

using Item_MaterialTableAccessor = TableFile<MsgPackTable::Item_MaterialTableAccessorBase, "item_material">;
