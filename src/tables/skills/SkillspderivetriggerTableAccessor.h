#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Conditions under which one special attack leads to another.
class SkillspderivetriggerTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Ids getSkillTriggerIds{this, "skillTriggerIds"};
};

}

using SkillspderivetriggerTableAccessor =
    TableFile<MsgPackTable::SkillspderivetriggerTableAccessorBase, "skillSpDeriveTrigger">;
