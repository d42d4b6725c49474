/*
 * Typed columns of the `battle_lockon_interest` table, where each row has a type, a parameter and
 * a weight.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What makes a target interesting to the lock-on.
class Battle_Lockon_InterestTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getInterest_id{this, "interest_id"};
    Text getType{this, "type"};
    // Text whatever the type is, so a numeric parameter would need converting by the caller.
    Text getPrm1{this, "prm1"};
    Int getWeight{this, "weight"};
};

}

using Battle_Lockon_InterestTableAccessor =
    TableFile<MsgPackTable::Battle_Lockon_InterestTableAccessorBase, "battle_lockon_interest">;
