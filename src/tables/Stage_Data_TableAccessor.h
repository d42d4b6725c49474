/*
 * Declares the typed columns of the stage table, each called with a stage's row key or its hash.
 * The type of a member decides both how a cell is read and which values the packer lets through.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Stages, area by area: element 0 of each array is the first area.
class Stage_Data_TableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getClientVersion{this, "clientVersion"};
    Ids getAdditional{this, "additional"};
    // A Byte takes 0 to 255 and an SByte -128 to 127, so a column that needs a negative number
    // can't be a Byte. The packer refuses 300 in either.
    Byte getStageType{this, "stageType"};
    SByte getHighDifficulty{this, "highDifficulty"};
    Bool getIsPractice{this, "isPractice"};
    SByte getStageStartDemoNum{this, "stageStartDemoNum"};
    SByte getStageDemoType{this, "stageDemoType"};
    SByte getAreaResultDemoNum{this, "areaResultDemoNum"};
    Text getCtalk_condition{this, "ctalk_condition"};
    Int getStageTimeScore{this, "stageTimeScore"};
    Byte getAreaNum{this, "areaNum"};
    Bytes getMode{this, "mode"};
    Texts getScriptFiles{this, "scriptFiles"};
    Floats getConditionArgNum1{this, "conditionArgNum1"};
    Floats getConditionArgNum2{this, "conditionArgNum2"};
    Texts getConditionArgStr1{this, "conditionArgStr1"};
    Bytes getZakoLevel{this, "zakoLevel"};
    Bytes getBossLevel{this, "bossLevel"};
    Bytes getZakoRound{this, "zakoRound"};
    Bytes getBossRound{this, "bossRound"};
    Ids getMap{this, "map"};
    Texts getWave{this, "wave"};
    Bytes getWeakAttr{this, "weakAttr"};
    Texts getBgm{this, "bgm"};
    Text getResultBgm{this, "resultBgm"};
};

}
