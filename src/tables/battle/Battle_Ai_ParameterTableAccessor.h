/*
 * Typed columns of the `battle_AI_Parameter` table: three numbers a row. It declares no id column,
 * so a caller must already hold the key.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How the auto-pilot plays an actress.
class Battle_Ai_ParameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getTrendDistance{this, "trendDistance"};
    Float getTrendStyle{this, "trendStyle"};
    Float getTrendAggress{this, "trendAggress"};
};

}

using Battle_Ai_ParameterTableAccessor =
    TableFile<MsgPackTable::Battle_Ai_ParameterTableAccessorBase, "battle_AI_Parameter">;
