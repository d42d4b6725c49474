/*
 * Ties the getters to item_consume. Types and values of effects are two separate lists, so a row
 * can hold several of each; the catalog reads the name and both descriptions for its Consume
 * category.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Items that act for a while.
class Item_ConsumeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Float getDurationMinute{this, "durationMinute"};
    UShorts getEffectType{this, "effectType"};
    Floats getEffectValue{this, "effectValue"};
};

}

using Item_ConsumeTableAccessor = TableFile<MsgPackTable::Item_ConsumeTableAccessorBase, "item_consume">;
