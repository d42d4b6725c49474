/*
 * Typed columns of the `battleDefines` table, where a constant can be read as a number or as text.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The constants of the battle.
class BattledefinesTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getValue{this, "value"};
    Text getStr{this, "str"};
};

}

using BattledefinesTableAccessor = TableFile<MsgPackTable::BattledefinesTableAccessorBase, "battleDefines">;
