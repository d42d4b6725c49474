#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Which attributes of its own an enemy keeps under an attribute set.
class EnemyoverridemaskTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getMaskValue{this, "maskValue"};
};

}

using EnemyoverridemaskTableAccessor = TableFile<MsgPackTable::EnemyoverridemaskTableAccessorBase, "enemyOverrideMask">;
