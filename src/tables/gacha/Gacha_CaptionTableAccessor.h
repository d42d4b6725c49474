/*
 * Lays out the gacha_caption table, whose sortPriority is separate from the id, so headings can be
 * reordered without changing ids.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Headings of the gacha menu.
class Gacha_CaptionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getCaption{this, "caption"};
    Float getSortPriority{this, "sortPriority"};
};

}

using Gacha_CaptionTableAccessor = TableFile<MsgPackTable::Gacha_CaptionTableAccessorBase, "gacha_caption">;
