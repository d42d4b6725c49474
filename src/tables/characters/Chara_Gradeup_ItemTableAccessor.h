#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Which grade-up items belong to which character.
class Chara_Gradeup_ItemTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getTargetUnitId{this, "targetUnitId"};
    Byte getTargetRarity{this, "targetRarity"};
};

}
