/*
 * Binds the "actionTriggerSet" table, in which a row gathers several trigger ids under one id.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Conditions of melee actions.
class ActiontriggersetTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Ids getTriggerIds{this, "triggerIds"};
};

}

using ActiontriggersetTableAccessor = TableFile<MsgPackTable::ActiontriggersetTableAccessorBase, "actionTriggerSet">;
