#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Rules that choose the motions of a character in the hangar.
class Hanger_MotionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Id getExActressId{this, "exActressId"};
    Byte getMode{this, "mode"};
    Float getPriority{this, "priority"};
    Text getName{this, "name"};
    Text getRuleWepShort{this, "ruleWepShort"};
    Text getRuleWepLong{this, "ruleWepLong"};
    Text getRuleArmEquip{this, "ruleArmEquip"};
    Text getRuleLegEquip{this, "ruleLegEquip"};
};

}
