/*
 * Ties the getters to title_base. The catalog reads the three texts for its Title category; the
 * picture comes from the image column, and means is a small signed number.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Titles that a player can earn and wear.
class Title_BaseTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getImage{this, "image", Names::Bundle};
    SByte getMeans{this, "means"};
};

}

using Title_BaseTableAccessor = TableFile<MsgPackTable::Title_BaseTableAccessorBase, "title_base">;
