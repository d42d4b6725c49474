#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Growth by quality. Every growth type has its own file.
class Quality_GrowthTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Short getHp{this, "hp"};
    Short getSpd{this, "spd"};
    Short getDef{this, "def"};
    Short getLongAtk{this, "longAtk"};
    Shorts getLongAttr{this, "longAttr"};
    Short getShortAtk{this, "shortAtk"};
    Shorts getShortAttr{this, "shortAttr"};
};

}
