#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Armaments that are sold or used up only after one more question.
class Auto_Lock_ArmamentsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
};

}

using Auto_Lock_ArmamentsTableAccessor =
    TableFile<MsgPackTable::Auto_Lock_ArmamentsTableAccessorBase, "auto_lock_armaments">;
