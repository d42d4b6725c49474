/*
 * Lays out one gacha's prizes; the alias adds no table name, because the file differs from gacha
 * to gacha.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Prizes of a gacha with a price, which names the file.
class Gacha2_PrizeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    // An id of kind Names::Good, separate from the numeric id of the row itself.
    Id getCatalogId{this, "catalogId", Names::Good};
    Int getLevel{this, "level"};
    Bool getPickup{this, "pickup"};
    Text getFlavorText{this, "flavorText"};
    Text getMovieAssetName{this, "movieAssetName"};
    // The Dup columns are alternatives to the movie and voice columns, and nothing here falls back
    // from one to the other.
    Text getDupMovieAssetName{this, "dupMovieAssetName"};
    Text getBgImgName{this, "bgImgName"};
    Text getVoiceId{this, "voiceId"};
    Text getVoiceText{this, "voiceText"};
    Text getDupVoiceId{this, "dupVoiceId"};
    Text getDupVoiceText{this, "dupVoiceText"};
    Id getMovieCharaId{this, "movieCharaId"};
};

}

using Gacha2_PrizeTableAccessor = MsgPackTable::Gacha2_PrizeTableAccessorBase;
