/*
 * Collects the columns shared by weapon and equipment tables so that their layouts can derive from
 * one class. It names no table itself, so a derived layout has to supply that along with its own
 * columns.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What tables of weapons and of equipment have in common.
class ArmamentColumns : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getReading{this, "reading"};
    Text getShortDesc{this, "shortDesc"};
    Id getArmaSeriesId{this, "armaSeriesId", Names::ArmamentSeries};
    Byte getCategory{this, "category"};
    Byte getType{this, "type"};
    // The opening levels are in the next column, so the skill at index 1 goes with the level at
    // index 1.
    Texts getPassiveSkills{this, "passiveSkills"};
    UShorts getPassiveSkillsOpenLevel{this, "passiveSkillsOpenLevel"};
    // Stats are stored as a minimum and a maximum, and working out a value between them is left to
    // the caller.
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
    // The Attr columns are lists, while the Atk columns beside them hold single numbers.
    Ints getLongAttrMin{this, "longAttrMin"};
    Ints getLongAttrMax{this, "longAttrMax"};
    Int getShortAtkMin{this, "shortAtkMin"};
    Int getShortAtkMax{this, "shortAtkMax"};
    Ints getShortAttrMin{this, "shortAttrMin"};
    Ints getShortAttrMax{this, "shortAttrMax"};
    // gradeupType and gradeupItem are plain unsigned numbers, not Ids like armaSeriesId.
    UInt getGradeupType{this, "gradeupType"};
    UInt getGradeupItem{this, "gradeupItem"};
    Int getCost{this, "cost"};
    Byte getMemocaSlotCount{this, "memocaSlotCount"};
    Bool getIsDefault{this, "isDefault"};
    Byte getAttribute2nd{this, "attribute2nd"};
    Id getActressId{this, "actressId", Names::Actress};
    Id getQualityType{this, "qualityType", Names::QualityGrowth};
    UShort getMaxLv{this, "maxLv"};
    UShort getMaterialExp{this, "materialExp"};
    // A Float, so costs can be scaled by fractions such as 1.5.
    Float getEnhanceCostScale{this, "enhanceCostScale"};
    Id getCompany{this, "company", Names::Company};
};

}
