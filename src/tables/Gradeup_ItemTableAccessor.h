#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Items that grades are raised with.
class Gradeup_ItemTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Id getActressId{this, "actressId"};
};

// Which grade-up items belong to which kind of weapon.
class Weapon_Gradeup_ItemTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getTargetWeaponId{this, "targetWeaponId"};
    Byte getTargetRarity{this, "targetRarity"};
};

// The same for equipment.
class Equipment_Gradeup_ItemTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getTargetPartsId{this, "targetPartsId"};
    Byte getTargetRarity{this, "targetRarity"};
};

}
