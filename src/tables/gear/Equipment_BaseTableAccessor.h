#pragma once
#include "tables/gear/ArmamentColumns.h"
#include "tables/gear/Armament_SeriesTableAccessor.h"

namespace MsgPackTable {

// Arm and leg equipment.
class Equipment_BaseTableAccessorBase : public ArmamentColumns {
public:
    using ArmamentColumns::ArmamentColumns;

    Text getActiveSkill{this, "activeSkill", Names::Skill};
    Text getExAttackId{this, "exAttackId", Names::Blow};
    Text getExComboId{this, "exComboId", Names::Combo};
    Text getExShotId{this, "exShotId", Names::Shot};
    Text getEvoType{this, "evoType"};
    Text getEvoDesc{this, "evoDesc"};
    Byte getUniqueMotionMask{this, "uniqueMotionMask"};
};

}

class Equipment_BaseTableAccessor : public TableFile<MsgPackTable::Equipment_BaseTableAccessorBase, "equipment_base"> {
public:
    enum class Category : int32_t { Arm, Leg };
    struct Line {
        Category category;
    };

    Equipment_BaseTableAccessor();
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
