/*
 * Keeps two kinds of extra apart, ratios as Ints and counts as Longs, each beside a list of
 * catalog ids of its own.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Characters who earn more in an event.
class Advantage_CharaTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Ids getAddRatioCatalogIds{this, "addRatioCatalogIds"};
    Ints getAddRatios{this, "addRatios"};
    Ids getAddCountCatalogIds{this, "addCountCatalogIds"};
    Longs getAddCounts{this, "addCounts"};
};

}
