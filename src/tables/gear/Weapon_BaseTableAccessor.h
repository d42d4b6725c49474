#pragma once
#include "core/Attribute.h"
#include "tables/gear/ArmamentColumns.h"
#include "tables/gear/Armament_SeriesTableAccessor.h"

namespace MsgPackTable {

// Weapons.
class Weapon_BaseTableAccessorBase : public ArmamentColumns {
public:
    using ArmamentColumns::ArmamentColumns;

    Text getAttachmentId{this, "attachmentId"};
    Text getShotId{this, "shotId", Names::Shot};
    Text getAttackId{this, "attackId", Names::Blow};
    Text getComboId{this, "comboId", Names::Combo};
    Float getSpPoint{this, "spPoint"};
    Byte getAttribute1st{this, "attribute1st"};
};

}

class Weapon_BaseTableAccessor : public TableFile<MsgPackTable::Weapon_BaseTableAccessorBase, "weapon_base"> {
public:
    enum class Category : int32_t { Short, Long };
    struct Attribute { // as stored, also where the enumerations have no such member
        Common::Attribute::First fst;
        Common::Attribute::Second snd;
    };
    struct Line {
        Attribute attribute;
        Category category;
    };

    Weapon_BaseTableAccessor();
    const Line* get(base::Hash id) const; // null, and reported, where there is none
    Armament_SeriesTableAccessor::Series getArmaSeries(base::Hash id) const {
        return Armament_SeriesTableAccessor::getSeries(getArmaSeriesId(id));
    }

    // The column counts from 1, the enumeration from 0: ask the line. These report and give 0.
    uint8_t getCategory(std::string_view key) const;
    uint8_t getCategory(base::Hash keyHash) const;

private:
    std::vector<Line> datas_; // in the order of the rows
};
