/*
 * Describes the columns of `weapon_base` and adds a compact `Line` per row for attribute and
 * category. The base class binds each column name to a typed member that is called with a row's
 * key. The accessor below it keeps the lines in row order and leads from a weapon to its armament
 * series.
 */
#pragma once
#include "core/Attribute.h"
#include "tables/Armament_SeriesTableAccessor.h"

namespace MsgPackTable {

// Weapons.
class Weapon_BaseTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getReading{this, "reading"};
    Text getShortDesc{this, "shortDesc"};
    // Plain text, whereas `attachmentId` in `accessory_base` is an `Id`. The ending of a column's
    // name doesn't tell its type.
    Text getAttachmentId{this, "attachmentId"};
    Text getShotId{this, "shotId"};
    Text getAttackId{this, "attackId"};
    Text getComboId{this, "comboId"};
    Id getArmaSeriesId{this, "armaSeriesId"};
    Byte getCategory{this, "category"};
    Byte getType{this, "type"};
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
    // A list in one cell, unlike the single numbers of the attack columns above.
    Ints getLongAttrMin{this, "longAttrMin"};
    Ints getLongAttrMax{this, "longAttrMax"};
    Int getShortAtkMin{this, "shortAtkMin"};
    Int getShortAtkMax{this, "shortAtkMax"};
    Ints getShortAttrMin{this, "shortAttrMin"};
    Ints getShortAttrMax{this, "shortAttrMax"};
    Float getSpPoint{this, "spPoint"};
    UInt getGradeupType{this, "gradeupType"};
    UInt getGradeupItem{this, "gradeupItem"};
    Int getCost{this, "cost"};
    Byte getMemocaSlotCount{this, "memocaSlotCount"};
    Bool getIsDefault{this, "isDefault"};
    Byte getAttribute1st{this, "attribute1st"};
    Byte getAttribute2nd{this, "attribute2nd"};
    Id getActressId{this, "actressId"};
    Id getQualityType{this, "qualityType"};
    UShort getMaxLv{this, "maxLv"};
    UShort getMaterialExp{this, "materialExp"};
    Float getEnhanceCostScale{this, "enhanceCostScale"};
    Id getCompany{this, "company"};
};

}

class Weapon_BaseTableAccessor : public TableFile<MsgPackTable::Weapon_BaseTableAccessorBase, "weapon_base"> {
public:
    // One less than the stored number: a cell with 1 is `Short`, one with 2 is `Long`.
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
    // Takes the weapon's hash, not that of the series: the row's `armaSeriesId` is read first and
    // then looked up.
    Armament_SeriesTableAccessor::Series getArmaSeries(base::Hash id) const {
        return Armament_SeriesTableAccessor::getSeries(getArmaSeriesId(id));
    }

    // The column counts from 1, the enumeration from 0: ask the line. These report and give 0.
    uint8_t getCategory(std::string_view key) const;
    // These two hide the column member of the same name in the base class, so calls on the
    // accessor come here and not to the raw column.
    uint8_t getCategory(base::Hash keyHash) const;

private:
    // A row's place among the keys is therefore also its index here; sorting or leaving out lines
    // would give weapons the data of others.
    std::vector<Line> datas_; // in the order of the rows
};
