/*
 * Lays out the festa_facility table, with the cost of a level and what it gives held as pairs of
 * list columns.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Buildings of a festa street, one row for each level.
class Festa_FacilityTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // Since a building has one row for each level, an id stands for one building at one level.
    Id getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getPrefabName{this, "prefabName"};
    Id getFestaId{this, "festaId", Names::Festa};
    UInt getInvestCondition{this, "investCondition"};
    UInt getFacilityNumber{this, "facilityNumber"};
    UInt getLevel{this, "level"};
    // Ids and amounts are separate columns, so code that walks them together relies on rows giving
    // both lists the same length.
    Ids getNeedResourceIds{this, "needResourceIds", Names::FestaResource};
    Longs getNeedResourceAmounts{this, "needResourceAmounts"};
    Ids getCatalogIds{this, "catalogIds", Names::Good};
    Longs getCounts{this, "counts"};
};

}

using Festa_FacilityTableAccessor = TableFile<MsgPackTable::Festa_FacilityTableAccessorBase, "festa_facility">;
