/*
 * Lays out the gacha_exchange table, covering an exchange's texts, music, ticket and artwork.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Exchanges beside the gachas.
class Gacha_ExchangeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getMusic{this, "music", Names::Music};
    // Carries Names::Template, while stageAsset and banner carry Names::Bundle, so this name
    // belongs to another kind than theirs.
    Text getVcrPrefab{this, "vcrPrefab", Names::Template};
    Text getPrize{this, "prize"};
    Text getTicketId{this, "ticketId"};
    Text getStageAsset{this, "stageAsset", Names::Bundle};
    Text getBanner{this, "banner", Names::Bundle};
};

}

using Gacha_ExchangeTableAccessor = TableFile<MsgPackTable::Gacha_ExchangeTableAccessorBase, "gacha_exchange">;
