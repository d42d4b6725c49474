#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Under which ids a defeated enemy is reported when its attribute was changed.
class Enemy_Base_ParameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Ids getFrontierChangeEnemyIds{this, "frontierChangeEnemyIds"};
};

}

using Enemy_Base_ParameterTableAccessor =
    TableFile<MsgPackTable::Enemy_Base_ParameterTableAccessorBase, "enemy_base_parameter">;
