/*
 * Binds the columns of the comboPattern table to typed members that are called like functions.
 * Each member is built from the table object and a column name, so the quoted string decides which
 * data is read, and the C++ name is free to differ. The alias at the end joins this layout to its
 * table.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The commands of a melee combo and how they follow each other.
class CombopatternTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // The third argument tells which kind of name the text belongs to; motionId and skillId below
    // carry their own kinds.
    Text getComboId{this, "comboId", Names::Combo};
    // A Float, while extendCommandId is an Int, so comparing the two mixes floating point and
    // integer.
    Float getCommandId{this, "commandId"};
    Int getCommandType{this, "commandType"};
    Float getCommandMax{this, "commandMax"};
    Text getMotionId{this, "motionId", Names::Motion};
    Byte getVarId{this, "varId"};
    Float getStep{this, "step"};
    Float getStamina{this, "stamina"};
    Floats getEnableInput{this, "enableInput"};
    Float getAttackRange{this, "attackRange"};
    Float getNotApproachRange{this, "notApproachRange"};
    Float getStopRange{this, "stopRange"};
    Float getExitTimeRatio{this, "exitTimeRatio"};
    Float getSkipDashState{this, "skipDashState"};
    Float getStartChaseAnimRatio{this, "startChaseAnimRatio"};
    Float getChaseType{this, "chaseType"};
    Float getEaseType{this, "easeType"};
    Float getChaseDist{this, "chaseDist"};
    Float getChaseSpeed{this, "chaseSpeed"};
    Float getChaseRatio{this, "chaseRatio"};
    Float getSkillStart{this, "skillStart"};
    Float getSkillEnd{this, "skillEnd"};
    Text getSkillId{this, "skillId", Names::PassiveSkill};
    Floats getAttackCamera{this, "attackCamera"};
    Floats getJustAttack{this, "justAttack"};
    Floats getJustStep{this, "justStep"};
    Floats getCounterParams{this, "counterParams"};
    Text getTriggerSetId{this, "triggerSetId"};
    Int getExtendCommandId{this, "extendCommandId"};
    Floats getExtra{this, "extra"};
};

}

using CombopatternTableAccessor = TableFile<MsgPackTable::CombopatternTableAccessorBase, "comboPattern">;
