#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Armaments of which a player can have only one.
class Armament_Exchange_LimitTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getExchangeGroupId{this, "exchangeGroupId"};
};

}

using Armament_Exchange_LimitTableAccessor =
    TableFile<MsgPackTable::Armament_Exchange_LimitTableAccessorBase, "armament_exchange_limit">;
