/*
 * Lays out one gacha's prizes with rarity, presentation and two groups of attachments; the file is
 * not fixed by the alias.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Prizes of a gacha, which names the file.
class Gacha3_PrizeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Id getCatalogId{this, "catalogId", Names::Good};
    Byte getRarity{this, "rarity"};
    Int getLevel{this, "level"};
    Bool getPickup{this, "pickup"};
    Text getFlavorText{this, "flavorText"};
    // The movie and background names carry Names::Bundle here, which the same columns of
    // Gacha2_PrizeTableAccessor do not.
    Text getMovieAssetName{this, "movieAssetName", Names::Bundle};
    Text getDupMovieAssetName{this, "dupMovieAssetName", Names::Bundle};
    Text getBgImgName{this, "bgImgName", Names::Bundle};
    Text getVoiceId{this, "voiceId"};
    Text getVoiceText{this, "voiceText"};
    Text getDupVoiceId{this, "dupVoiceId"};
    Text getDupVoiceText{this, "dupVoiceText"};
    Id getMovieCharaId{this, "movieCharaId"};
    UInt getConvertReward{this, "convertReward"};
    // Primary and secondary attachments each have their own ids and ratios. Pairing them by index
    // works only within one group and only while its two lists are equally long.
    Ids getPrimaryAttachmentCatalogIds{this, "primaryAttachmentCatalogIds", Names::Good};
    UInts getPrimaryAttachmentRatios{this, "primaryAttachmentRatios"};
    Ids getSecondaryAttachmentCatalogIds{this, "secondaryAttachmentCatalogIds", Names::Good};
    UInts getSecondaryAttachmentRatios{this, "secondaryAttachmentRatios"};
};

}

using Gacha3_PrizeTableAccessor = MsgPackTable::Gacha3_PrizeTableAccessorBase;
