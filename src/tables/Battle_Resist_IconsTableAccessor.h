/*
 * Describes a row of single texts, with attrList alone read as a list. The key strings are passed
 * on as spelled, "lifle" and "bazo" among them, so respelling one here would ask for another
 * column.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Icons of weaknesses and resistances, by attribute.
class Battle_Resist_IconsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getShortAttr{this, "shortAttr"};
    Text getLongAttr{this, "longAttr"};
    Texts getAttrList{this, "attrList"};
    Text getLifle{this, "lifle"};
    Text getBazo{this, "bazo"};
    Text getHandgun{this, "handgun"};
    Text getSniper{this, "sniper"};
    Text getHammer{this, "hammer"};
    Text getSword{this, "sword"};
    Text getLance{this, "lance"};
    Text getSwordShield{this, "swordShield"};
};

}
