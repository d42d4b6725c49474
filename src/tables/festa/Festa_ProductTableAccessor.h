/*
 * Lays out the festa_product table, tying a product to its festa, level and needed points.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Products of a festa street.
class Festa_ProductTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Id getFestaId{this, "festaId", Names::Festa};
    UShort getLevel{this, "level"};
    Long getNeedPoint{this, "needPoint"};
    // An entry here finds its number in counts by position, so the order within both lists matters
    // to a caller that pairs them.
    Ids getCatalogIds{this, "catalogIds", Names::Good};
    Longs getCounts{this, "counts"};
    Ids getScenarioIds{this, "scenarioIds"};
    Text getBgName{this, "bgName"};
    UShort getMobCount{this, "mobCount"};
};

}

using Festa_ProductTableAccessor = TableFile<MsgPackTable::Festa_ProductTableAccessorBase, "festa_product">;
