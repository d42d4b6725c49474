/*
 * Lays out the frontier_map table and adds indexed access to its key items. Most columns are read
 * directly through their members. For key items the derived class builds the column name from a
 * prefix and an index, so callers can loop over them instead of naming each column.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Maps of a frontier.
class Frontier_MapTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getSortPriority{this, "sortPriority"};
    Byte getTitleIndex{this, "titleIndex"};
    // FroMessageTableAccessor opens the table named here to find a map's texts, and an empty name
    // means that no table is opened.
    Text getMsgTableName{this, "msgTableName"};
    Text getName{this, "name"};
    Text getBgm{this, "bgm", Names::Music};
    Bool getIsFinalMap{this, "isFinalMap"};
    Bool getShowTotalHexNum{this, "showTotalHexNum"};
    Bool getCanGiveUp{this, "canGiveUp"};
    // The give-up costs of a map are Floats, while those of hexes and hex types are Ints, so
    // mixing them converts between the two.
    Float getGiveUpGemCost{this, "giveUpGemCost"};
    Float getGiveUpCost{this, "giveUpCost"};
    Float getSubcontractRatio{this, "subcontractRatio"};
    Text getBgPrefab{this, "bgPrefab", Names::Bundle};
    Id getFrontierId{this, "frontierId", Names::Frontier};
    // Clear and complete rewards are separate pairs of lists, and the ids of one pair must not be
    // matched with the counts of the other.
    Ids getClearRewardCatalogIds{this, "clearRewardCatalogIds", Names::Good};
    Ints getClearRewardCounts{this, "clearRewardCounts"};
    Ids getCompleteRewardCatalogIds{this, "completeRewardCatalogIds", Names::Good};
    Ints getCompleteRewardCounts{this, "completeRewardCounts"};
    Id getTutoTipsId{this, "tutoTipsId", Names::TutorialTips};
    Id getHitokoeId{this, "hitokoeId", Names::Hitokoe};
    Text getHintMesIdFirst{this, "hintMesIdFirst"};
    Text getHintMesIdClear{this, "hintMesIdClear"};
    Text getHintMesIdComplete{this, "hintMesIdComplete"};
    // getItem also reaches the columns from here to itemImg5 by their text names, so renaming one
    // or adding a sixth index means changing the lookup as well.
    Text getItemName0{this, "itemName0"};
    Text getItemImg0{this, "itemImg0", Names::Bundle};
    Text getItemName1{this, "itemName1"};
    Text getItemImg1{this, "itemImg1", Names::Bundle};
    Text getItemName2{this, "itemName2"};
    Text getItemImg2{this, "itemImg2", Names::Bundle};
    Text getItemName3{this, "itemName3"};
    Text getItemImg3{this, "itemImg3", Names::Bundle};
    Text getItemName4{this, "itemName4"};
    Text getItemImg4{this, "itemImg4", Names::Bundle};
    Text getItemName5{this, "itemName5"};
    Text getItemImg5{this, "itemImg5", Names::Bundle};
};

}

class Frontier_MapTableAccessor : public TableFile<MsgPackTable::Frontier_MapTableAccessorBase, "frontier_map"> {
public:
    // Message key and picture of a map's key items, 0 to 5.
    std::string getKeyName(base::Hash hashId, int keyIndex) const { return getItem(hashId, "itemName", keyIndex); }
    // Asking for index 2 reads the column itemImg2.
    std::string getKeyIcon(base::Hash hashId, int keyIndex) const { return getItem(hashId, "itemImg", keyIndex); }

private:
    // The column argument is the name without its digit, not a complete column name.
    std::string getItem(base::Hash hashId, const char* column, int keyIndex) const;
};
