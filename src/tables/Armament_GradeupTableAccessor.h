/*
 * Sets a target type and rarity beside the gains of a grade-up. The hp, atk, def and spd gains are
 * Byte columns, while long and short attack are Int, each followed by an Ints list for attributes.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What a grade-up of an armament gives.
class Armament_GradeupTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getTargetGradeupType{this, "targetGradeupType"};
    Byte getTargetRarity{this, "targetRarity"};
    Byte getGradeupHp{this, "gradeupHp"};
    Byte getGradeupAtk{this, "gradeupAtk"};
    Byte getGradeupDef{this, "gradeupDef"};
    Byte getGradeupSpd{this, "gradeupSpd"};
    Int getGradeupLongAtk{this, "gradeupLongAtk"};
    Ints getGradeupLongAttr{this, "gradeupLongAttr"};
    Int getGradeupShortAtk{this, "gradeupShortAtk"};
    Ints getGradeupShortAttr{this, "gradeupShortAttr"};
};

}
