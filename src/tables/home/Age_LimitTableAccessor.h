/*
 * Declares the columns of the age_limit table. A row gives an age range with two switches and a
 * charge limit; finding the row for an age is up to the caller.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What players of an age may spend.
class Age_LimitTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getFromAge{this, "fromAge"};
    Int getToAge{this, "toAge"};
    Bool getCommunity{this, "community"};
    Bool getCharge{this, "charge"};
    Int getChargeLimit{this, "chargeLimit"};
};

}

using Age_LimitTableAccessor = TableFile<MsgPackTable::Age_LimitTableAccessorBase, "age_limit">;
