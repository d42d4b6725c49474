/*
 * Lays out the offers of one exchange, with the file left open by the alias.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What an exchange offers. Every exchange names its own file.
class Gacha_Exchange_PrizeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Id getCatalogId{this, "catalogId", Names::Good};
    // The cost is split into what is paid and how much, and both columns are needed to state a
    // price.
    Id getCostId{this, "costId"};
    Long getCostAmount{this, "costAmount"};
    Id getMovieCharaId{this, "movieCharaId"};
    Float getSortPriority{this, "sortPriority"};
    // Amounts for these ids come from attachmentAmounts at the same positions.
    Ids getAttachmentCatalogIds{this, "attachmentCatalogIds", Names::Good};
    Longs getAttachmentAmounts{this, "attachmentAmounts"};
};

}

using Gacha_Exchange_PrizeTableAccessor = MsgPackTable::Gacha_Exchange_PrizeTableAccessorBase;
