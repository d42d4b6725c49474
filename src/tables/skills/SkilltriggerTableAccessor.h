/*
 * Types the columns of the "skillTrigger" table, to whose rows the trigger lists of "skillPassive"
 * refer.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Conditions that start and end skills.
class SkilltriggerTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Int getType{this, "type"};
    // The number form of the value; valueStr holds text.
    Float getValue{this, "value"};
    Text getValueStr{this, "valueStr"};
};

}

using SkilltriggerTableAccessor = TableFile<MsgPackTable::SkilltriggerTableAccessorBase, "skillTrigger">;
