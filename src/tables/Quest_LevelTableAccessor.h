/*
 * Declares the typed columns of a level table; each member is called with a row's key or its hash.
 * The members link themselves into the table's column list as they are constructed, so their order
 * here is the order in which the packer is told of them.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Levels of a section: the stage or the script that each plays.
class Quest_LevelTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getClearCount{this, "clearCount"};
    Text getQuestId{this, "questId"};
    Id getStageMission1{this, "stageMission1"};
    Id getStageMission2{this, "stageMission2"};
    Id getStageMission3{this, "stageMission3"};
    Ids getFirstRewardCatalogIds{this, "firstRewardCatalogIds"};
    UInts getFirstRewardCounts{this, "firstRewardCounts"};
    Short getSupportType{this, "supportType"};
    UShort getRecomLv{this, "recomLv"};
    // Names as text, whereas the first and complete rewards give their catalog ids as hashes.
    Texts getCommonDropCatalogIds{this, "commonDropCatalogIds"};
    Floats getCommonDropCounts{this, "commonDropCounts"};
    Floats getCommonDropRatios{this, "commonDropRatios"};
    Texts getCommonDropGroups{this, "commonDropGroups"};
    Text getDropReward{this, "dropReward"};
    Text getStageReward{this, "stageReward"};
    Ids getCompleteRewardCatalogIds{this, "completeRewardCatalogIds"};
    UInts getCompleteRewardCounts{this, "completeRewardCounts"};
};

}
