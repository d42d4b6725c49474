/*
 * Binds the columns of a map's hexes to typed getters, from position and conditions to quest,
 * scripts and rewards. It names no table, because the file depends on the map.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The hexes of a map. Every map has its own file.
class Frontier_HexTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getX{this, "x"};
    Int getY{this, "y"};
    Int getHexType{this, "hexType"};
    Int getTerminationHex{this, "terminationHex"};
    Ids getPremiseHex{this, "premiseHex"};
    Bytes getRequireMapItems{this, "requireMapItems"};
    // Whether giving up is allowed and what it costs are separate columns, so a cost of 0 doesn't
    // mean that it is barred.
    Bool getCanGiveUp{this, "canGiveUp"};
    Int getGiveUpCost{this, "giveUpCost"};
    Ids getLockBuffs{this, "lockBuffs"};
    Ids getUnlockBuffs{this, "unlockBuffs"};
    Ids getClearBuffs{this, "clearBuffs"};
    Text getQuestId{this, "questId"};
    UShort getRecomLv{this, "recomLv"};
    // The four offsets are signed, unlike the recommended level, so they can lower a value as well
    // as raise it.
    Short getZakoLevelOffset{this, "zakoLevelOffset"};
    Short getBossLevelOffset{this, "bossLevelOffset"};
    Short getZakoRoundOffset{this, "zakoRoundOffset"};
    Short getBossRoundOffset{this, "bossRoundOffset"};
    Id getZakoAttr{this, "zakoAttr"};
    Id getBossAttr{this, "bossAttr"};
    UShort getSupportType{this, "supportType"};
    Text getBeforeScriptId{this, "beforeScriptId"};
    Text getAfterScriptId{this, "afterScriptId"};
    Text getScenario{this, "scenario"};
    Id getHitokoeId{this, "hitokoeId"};
    Bool getShowHitokoeAgain{this, "showHitokoeAgain"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Id getMapId{this, "mapId"};
    Id getTips{this, "tips"};
    Float getSortPriority{this, "sortPriority"};
    Byte getTitleIndex{this, "titleIndex"};
    // Ids and counts are two separate lists, and nothing here ties their lengths together. Code
    // that walks both has to keep its index within each.
    Ids getFirstRewardCatalogIds{this, "firstRewardCatalogIds"};
    UInts getFirstRewardCounts{this, "firstRewardCounts"};
    Bytes getItemHintIndexes{this, "itemHintIndexes"};
    Int getOpenPlayerLv{this, "openPlayerLv"};
    Int getOpenPlayerMultiLv{this, "openPlayerMultiLv"};
    Id getPartId{this, "partId"};
    Id getChapterId{this, "chapterId"};
    Ids getBuff{this, "buff"};
};

}
