/*
 * Declares the columns of the evo_compare table, which are read by row key. Item patterns, item
 * values and specials are lists; the other columns hold single values, and no lookup is added to
 * them.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What an evolution changes.
class Evo_CompareTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getItemPattern{this, "itemPattern"};
    Floats getItemValue{this, "itemValue"};
    Text getEvoType{this, "evoType"};
    Text getEvoDesc{this, "evoDesc"};
    Texts getSpecial{this, "special"};
};

}

using Evo_CompareTableAccessor = TableFile<MsgPackTable::Evo_CompareTableAccessorBase, "evo_compare">;
