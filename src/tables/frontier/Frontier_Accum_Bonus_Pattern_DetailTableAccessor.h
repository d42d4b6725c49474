/*
 * Lays out the frontier_accum_bonus_pattern_detail table, where a row leads to a list of goods.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Bonuses that add up on a frontier map.
class Frontier_Accum_Bonus_Pattern_DetailTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    // Read as texts and not as Ids, so the entries are strings even though their kind is
    // Names::Good.
    Texts getCatalogIds{this, "catalogIds", Names::Good};
};

}

using Frontier_Accum_Bonus_Pattern_DetailTableAccessor =
    TableFile<MsgPackTable::Frontier_Accum_Bonus_Pattern_DetailTableAccessorBase,
              "frontier_accum_bonus_pattern_detail">;
