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
    Id getActressId{this, "actressId", Names::Actress};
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

// Every such item with what it is for. The tables are read at once and given back.
class Gradeup_ItemTableAccessor {
public:
    struct Line {
        base::Hash id;
        uint32_t itemType; // what characters, weapons and equipment name in `gradeupItem`
        uint8_t rarity;
        std::string name, desc, shortDesc; // message keys
        base::Hash actressId;              // 0: for everybody
    };

    Gradeup_ItemTableAccessor();
    const Line* get(base::Hash id) const; // null, and reported, where there is none
    // Null where the type has no item of this rarity. Types without items and wrong rarities are reported.
    const Line* getByItemType(uint32_t itemType, int rarity) const;

private:
    std::unordered_map<base::Hash, Line> lines_;
    std::unordered_map<uint32_t, std::vector<const Line*>> itemTypeMap_; // by rarity, from 1 on
};
