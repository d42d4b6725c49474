/*
 * Lays out the waves of an area without binding them to a table name. The alias at the end is the
 * bare layout and not a TableFile, so whoever creates the accessor passes the arguments of the
 * inherited constructors.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Groups of enemies of one area, in the order in which they are tried. Every area names its own file.
class Wave_DataTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // A Float, unlike the Text id of the other battle tables.
    Float getId{this, "id"};
    Floats getTriggerGroup{this, "triggerGroup"};
    // Names a function whose arguments stand in the Texts column after it, as with defeatFunc;
    // numbers among them arrive as text.
    Text getDecideFunc{this, "decideFunc"};
    Texts getDecideArg{this, "decideArg"};
    Text getDefeatFunc{this, "defeatFunc"};
    Texts getDefeatArg{this, "defeatArg"};
    Text getCondition{this, "condition"};
    Int getUnderLevel{this, "underLevel"};
    Int getUpperLevel{this, "upperLevel"};
    Float getExclusions{this, "exclusions"};
    Float getExclusionReward{this, "exclusionReward"};
    Float getLegionId{this, "legionId"};
    Float getInterval{this, "interval"};
    Float getAppearDelay{this, "appearDelay"};
    Text getWarning{this, "warning"};
    // Plain text, while defaultBgm of the map table is tied to Names::Music.
    Text getBgmName{this, "bgmName"};
    Text getEnemy{this, "enemy"};
    Text getFormation{this, "formation"};
    Text getSpline{this, "spline"};
    Float getPlacement{this, "placement"};
    Floats getPosition{this, "position"};
    Floats getAngle{this, "angle"};
    Float getType{this, "type"};
    Float getSpeed{this, "speed"};
    Bytes getActions{this, "actions"};
    Byte getLogic{this, "logic"};
    Float getShotApproveCount{this, "shotApproveCount"};
};

}

using Wave_DataTableAccessor = MsgPackTable::Wave_DataTableAccessorBase;
