/*
 * Describes a bingo card as one wide row: twelve numbered prizes, each spread over a list of
 * catalog ids and a list of counts, followed by the banner and the prefabs. The alias ties the
 * layout to "bingo_card".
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
    // Read as a Float, so code that uses it as a whole number has to convert it.
    Float getCardSize{this, "cardSize"};
    // The prize number is part of the column key, so a thirteenth prize would take two more
    // fields.
    Ids getPrize1CatalogIds{this, "prize1CatalogIds"};
    UInts getPrize1Counts{this, "prize1Counts"};
    Ids getPrize2CatalogIds{this, "prize2CatalogIds"};
    UInts getPrize2Counts{this, "prize2Counts"};
    Ids getPrize3CatalogIds{this, "prize3CatalogIds"};
    UInts getPrize3Counts{this, "prize3Counts"};
    Ids getPrize4CatalogIds{this, "prize4CatalogIds"};
    UInts getPrize4Counts{this, "prize4Counts"};
    Ids getPrize5CatalogIds{this, "prize5CatalogIds"};
    UInts getPrize5Counts{this, "prize5Counts"};
    Ids getPrize6CatalogIds{this, "prize6CatalogIds"};
    UInts getPrize6Counts{this, "prize6Counts"};
    Ids getPrize7CatalogIds{this, "prize7CatalogIds"};
    UInts getPrize7Counts{this, "prize7Counts"};
    Ids getPrize8CatalogIds{this, "prize8CatalogIds"};
    UInts getPrize8Counts{this, "prize8Counts"};
    Ids getPrize9CatalogIds{this, "prize9CatalogIds"};
    UInts getPrize9Counts{this, "prize9Counts"};
    Ids getPrize10CatalogIds{this, "prize10CatalogIds"};
    UInts getPrize10Counts{this, "prize10Counts"};
    Ids getPrize11CatalogIds{this, "prize11CatalogIds"};
    UInts getPrize11Counts{this, "prize11Counts"};
    Ids getPrize12CatalogIds{this, "prize12CatalogIds"};
    UInts getPrize12Counts{this, "prize12Counts"};
    // The one column here that passes Names::Bundle as well; the prefab names below are read
    // without it.
    Text getBanner{this, "banner", Names::Bundle};
    // One list for the whole card, not one for each prize.
    SBytes getLossLeaders{this, "lossLeaders"};
    Text getBodyPrefab{this, "bodyPrefab"};
    Text getElemPrefab{this, "elemPrefab"};
    Text getElemBodyPrefab{this, "elemBodyPrefab"};
    Text getLinePrefab{this, "linePrefab"};
};

}

using Bingo_CardTableAccessor = TableFile<MsgPackTable::Bingo_CardTableAccessorBase, "bingo_card">;
