/*
 * Lays out the gacha_pt_factor table, which maps a numeric id, read as a Float, to a name.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Names of the factors of gacha points.
class Gacha_Pt_FactorTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Text getName{this, "name"};
};

}

using Gacha_Pt_FactorTableAccessor = TableFile<MsgPackTable::Gacha_Pt_FactorTableAccessorBase, "gacha_pt_factor">;
