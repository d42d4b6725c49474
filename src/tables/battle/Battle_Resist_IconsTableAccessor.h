/*
 * Reads the icon names of two rows, `weak` and `resist`, once when the accessor is built and keeps
 * them as ready Lines. Callers then look up icons by attribute or weapon type without touching the
 * table again.
 */
#pragma once
#include "tables/TableColumns.h"
#include <array>

namespace MsgPackTable {

// Icons of weaknesses and resistances, by attribute.
class Battle_Resist_IconsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getShortAttr{this, "shortAttr", Names::StatusIcon};
    Text getLongAttr{this, "longAttr", Names::StatusIcon};
    Texts getAttrList{this, "attrList", Names::StatusIcon};
    // One column for each weapon type. The order here is not that of the type numbers; create puts
    // them in that order.
    Text getLifle{this, "lifle", Names::StatusIcon};
    Text getBazo{this, "bazo", Names::StatusIcon};
    Text getHandgun{this, "handgun", Names::StatusIcon};
    Text getSniper{this, "sniper", Names::StatusIcon};
    Text getHammer{this, "hammer", Names::StatusIcon};
    Text getSword{this, "sword", Names::StatusIcon};
    Text getLance{this, "lance", Names::StatusIcon};
    Text getSwordShield{this, "swordShield", Names::StatusIcon};
};

}

class Battle_Resist_IconsTableAccessor
    : public TableFile<MsgPackTable::Battle_Resist_IconsTableAccessorBase, "battle_resist_icons"> {
public:
    struct Line {
        std::string shortAttr, longAttr; // for both attributes of a kind of attack
        std::vector<std::string> attrList;
        std::array<std::string, 4> wepSList, wepLList; // by type, from 1 on

        // "" where there is none.
        std::string getAttr(uint8_t attr) const { return attr < attrList.size() ? attrList[attr] : ""; }
        // Types count from 1 while the array counts from 0: type 1 gives element 0, type 4 gives
        // element 3, and 0 or 5 gives "". Attributes above index their list directly.
        std::string getWepS(uint8_t type) const { return type >= 1 && type <= 4 ? wepSList[type - 1] : ""; }
        std::string getWepL(uint8_t type) const { return type >= 1 && type <= 4 ? wepLList[type - 1] : ""; }
    };

    const Line& Weak() const { return weak_; }
    const Line& Resist() const { return resist_; }

private:
    Line create(std::string_view key) const;

    // Default initializers run after the base class is constructed, so the columns that create
    // reads already exist.
    const Line weak_ = create("weak"), resist_ = create("resist");
};
