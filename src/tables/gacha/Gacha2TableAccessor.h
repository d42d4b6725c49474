/*
 * Lays out the gacha2 table, keeping the amounts for a single draw and for a bulk draw in separate
 * columns.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Gachas with a price.
class Gacha2TableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getWarnGem{this, "warnGem"};
    Text getWarnItem{this, "warnItem"};
    Float getIndex{this, "index"};
    Byte getType{this, "type"};
    Byte getBulkBehavior{this, "bulkBehavior"};
    // Comes back as a plain Byte, while Gacha_GroupTableAccessor turns its column of the same name
    // into an enum.
    Byte getAttachmentBehavior{this, "attachmentBehavior"};
    Text getPrize{this, "prize"};
    // Read as text while promoTicketId is read as an id, so the two need different handling before
    // they serve as keys.
    Text getTicketId{this, "ticketId"};
    Id getPromoTicketId{this, "promoTicketId"};
    // The counts and amounts from here on are Floats, so a caller needing whole numbers has to
    // convert them.
    Float getSingleLotCount{this, "singleLotCount"};
    Float getBulkLotCount{this, "bulkLotCount"};
    Float getSingleTicketAmount{this, "singleTicketAmount"};
    Float getBulkTicketAmount{this, "bulkTicketAmount"};
    Float getSingleGemAmount{this, "singleGemAmount"};
    Float getBulkGemAmount{this, "bulkGemAmount"};
    Float getDiscountGemAmount{this, "discountGemAmount"};
    Float getBulkGuaranteeRarity{this, "bulkGuaranteeRarity"};
    Float getLimitInDay{this, "limitInDay"};
    Bool getIsInitialDiscount{this, "isInitialDiscount"};
    UInt getConvertReward{this, "convertReward"};
    // Has no name kind here, unlike the stageAsset column of gacha_group.
    Text getStageAsset{this, "stageAsset"};
    Text getBanner{this, "banner"};
    Texts getMovieMotList{this, "movieMotList"};
};

}

using Gacha2TableAccessor = TableFile<MsgPackTable::Gacha2TableAccessorBase, "gacha2">;
