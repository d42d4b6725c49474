/*
 * Lays out the hex_type table, where a kind has a code and separate give-up costs.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Kinds of hexes.
class Hex_TypeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Byte getCode{this, "code"};
    Int getGiveUpCost{this, "giveUpCost"};
    // Stands beside giveUpCost as a second amount, so the two must not be added together.
    Int getGiveUpTicketCost{this, "giveUpTicketCost"};
};

}

using Hex_TypeTableAccessor = TableFile<MsgPackTable::Hex_TypeTableAccessorBase, "hex_type">;
