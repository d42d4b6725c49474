#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What a level of a weapon or of equipment costs, one file for each rarity.
class Armament_Cost_RarityTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Int getCost{this, "cost"};
};

}
