/*
 * Gives access to the "equipment_base" table, both through typed column getters and through a list
 * of prepared lines that hold the category as an enumeration. Callers use the hash of an id to get
 * a line, or to go on from a piece of equipment to its series in the armament series table.
 */
#pragma once
#include "tables/Armament_SeriesTableAccessor.h"

namespace MsgPackTable {

// Arm and leg equipment.
class Equipment_BaseTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getReading{this, "reading"};
    Text getShortDesc{this, "shortDesc"};
    Id getArmaSeriesId{this, "armaSeriesId"};
    Byte getCategory{this, "category"};
    Byte getType{this, "type"};
    Text getActiveSkill{this, "activeSkill"};
    Text getExAttackId{this, "exAttackId"};
    Text getExComboId{this, "exComboId"};
    Text getExShotId{this, "exShotId"};
    Byte getAttribute2nd{this, "attribute2nd"};
    Texts getPassiveSkills{this, "passiveSkills"};
    UShorts getPassiveSkillsOpenLevel{this, "passiveSkillsOpenLevel"};
    Int getHpMin{this, "hpMin"};
    Int getHpMax{this, "hpMax"};
    Int getAtkMin{this, "atkMin"};
    Int getAtkMax{this, "atkMax"};
    Int getDefMin{this, "defMin"};
    Int getDefMax{this, "defMax"};
    Int getSpdMin{this, "spdMin"};
    Int getSpdMax{this, "spdMax"};
    Int getLongAtkMin{this, "longAtkMin"};
    Int getLongAtkMax{this, "longAtkMax"};
    Ints getLongAttrMin{this, "longAttrMin"};
    Ints getLongAttrMax{this, "longAttrMax"};
    Int getShortAtkMin{this, "shortAtkMin"};
    Int getShortAtkMax{this, "shortAtkMax"};
    Ints getShortAttrMin{this, "shortAttrMin"};
    Ints getShortAttrMax{this, "shortAttrMax"};
    UInt getGradeupType{this, "gradeupType"};
    UInt getGradeupItem{this, "gradeupItem"};
    Int getCost{this, "cost"};
    Byte getMemocaSlotCount{this, "memocaSlotCount"};
    Bool getIsDefault{this, "isDefault"};
    Id getActressId{this, "actressId"};
    Id getQualityType{this, "qualityType"};
    UShort getMaxLv{this, "maxLv"};
    UShort getMaterialExp{this, "materialExp"};
    Float getEnhanceCostScale{this, "enhanceCostScale"};
    Text getEvoType{this, "evoType"};
    Text getEvoDesc{this, "evoDesc"};
    Byte getUniqueMotionMask{this, "uniqueMotionMask"};
    Id getCompany{this, "company"};
};

}

class Equipment_BaseTableAccessor : public TableFile<MsgPackTable::Equipment_BaseTableAccessorBase, "equipment_base"> {
public:
    // Arm is 0 and Leg is 1, where the column has 1 and 2, so a cast of the raw column value would
    // be off by one.
    enum class Category : int32_t { Arm, Leg };
    struct Line {
        Category category;
    };

    Equipment_BaseTableAccessor();
    // Test the result before using it, since an unknown id gives null.
    const Line* get(base::Hash id) const; // null, and reported, where there is none
    // Takes two steps: the row of this id gives the series id, and that id is then looked up in
    // the other table.
    Armament_SeriesTableAccessor::Series getArmaSeries(base::Hash id) const {
        return Armament_SeriesTableAccessor::getSeries(getArmaSeriesId(id));
    }

    // The column counts from 1, the enumeration from 0: ask the line. These report and give 0.
    uint8_t getCategory(std::string_view key) const;
    // The two overloads hide the column getter of the same name in the base class, so a call on
    // this class reaches them and not the column.
    uint8_t getCategory(base::Hash keyHash) const;

private:
    // Line i belongs to row i. Skipping or sorting entries would pair rows with the wrong
    // category.
    std::vector<Line> datas_; // in the order of the rows
};
