/*
 * Maps the bingo_card table, where one row carries twelve numbered prizes and the names of the
 * prefabs that draw the card. A prize is split over two list columns, so a reader has to take both
 * and walk them together.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Bingo cards and the prizes of their lines.
class Bingo_CardTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getCardMission{this, "cardMission"};
    // A Float column, so convert it before using it as a loop bound or an index.
    Float getCardSize{this, "cardSize"};
    // Ids and counts of one prize belong together by position: element 0 of prize1Counts goes with
    // element 0 of prize1CatalogIds. Nothing here checks that the two lists are equally long.
    Ids getPrize1CatalogIds{this, "prize1CatalogIds", Names::Good};
    UInts getPrize1Counts{this, "prize1Counts"};
    Ids getPrize2CatalogIds{this, "prize2CatalogIds", Names::Good};
    UInts getPrize2Counts{this, "prize2Counts"};
    Ids getPrize3CatalogIds{this, "prize3CatalogIds", Names::Good};
    UInts getPrize3Counts{this, "prize3Counts"};
    Ids getPrize4CatalogIds{this, "prize4CatalogIds", Names::Good};
    UInts getPrize4Counts{this, "prize4Counts"};
    Ids getPrize5CatalogIds{this, "prize5CatalogIds", Names::Good};
    UInts getPrize5Counts{this, "prize5Counts"};
    Ids getPrize6CatalogIds{this, "prize6CatalogIds", Names::Good};
    UInts getPrize6Counts{this, "prize6Counts"};
    Ids getPrize7CatalogIds{this, "prize7CatalogIds", Names::Good};
    UInts getPrize7Counts{this, "prize7Counts"};
    Ids getPrize8CatalogIds{this, "prize8CatalogIds", Names::Good};
    UInts getPrize8Counts{this, "prize8Counts"};
    Ids getPrize9CatalogIds{this, "prize9CatalogIds", Names::Good};
    UInts getPrize9Counts{this, "prize9Counts"};
    Ids getPrize10CatalogIds{this, "prize10CatalogIds", Names::Good};
    UInts getPrize10Counts{this, "prize10Counts"};
    Ids getPrize11CatalogIds{this, "prize11CatalogIds", Names::Good};
    UInts getPrize11Counts{this, "prize11Counts"};
    // The numbered pairs end at 12; a further prize needs two new members here besides the new
    // columns in the data.
    Ids getPrize12CatalogIds{this, "prize12CatalogIds", Names::Good};
    UInts getPrize12Counts{this, "prize12Counts"};
    Text getBanner{this, "banner", Names::Bundle};
    SBytes getLossLeaders{this, "lossLeaders"};
    Text getBodyPrefab{this, "bodyPrefab", Names::Bundle};
    // Unlike bodyPrefab, these three prefab columns are not marked as bundle names.
    Text getElemPrefab{this, "elemPrefab"};
    Text getElemBodyPrefab{this, "elemBodyPrefab"};
    Text getLinePrefab{this, "linePrefab"};
};

}

using Bingo_CardTableAccessor = TableFile<MsgPackTable::Bingo_CardTableAccessorBase, "bingo_card">;
