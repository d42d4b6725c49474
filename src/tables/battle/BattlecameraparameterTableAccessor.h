/*
 * Typed columns of `battleCameraParameter`. A row offers a flag, a number and a text, and the
 * caller must know which one its parameter uses.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Parameters of the battle camera, one a row.
class BattlecameraparameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Bool getFlag{this, "flag"};
    Float getValue{this, "value"};
    Text getStr{this, "str"};
};

}

using BattlecameraparameterTableAccessor =
    TableFile<MsgPackTable::BattlecameraparameterTableAccessorBase, "battleCameraParameter">;
