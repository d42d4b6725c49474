/*
 * Types the columns of "badStatusResist", two lists beside an id.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How well a unit resists each ailment.
class BadstatusresistTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // The types are read apart from their values, and this layout doesn't compare the two lengths.
    Ints getTargetTypes{this, "targetTypes"};
    Floats getValues{this, "values"};
};

}

using BadstatusresistTableAccessor = TableFile<MsgPackTable::BadstatusresistTableAccessorBase, "badStatusResist">;
