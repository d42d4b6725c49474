#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Ways in which armaments grow with their quality.
class Quality_Growth_TypesTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getName{this, "name"};
};

}

using Quality_Growth_TypesTableAccessor =
    TableFile<MsgPackTable::Quality_Growth_TypesTableAccessorBase, "quality_growth_types">;
