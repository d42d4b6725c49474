/*
 * Ties the getters to present, with separate columns for the ordinary, the liked and the disliked
 * effect. The catalog takes its texts from here for two categories, Present and ExpPresent, so a
 * change of the text getters touches both.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Presents for characters.
class PresentTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UShort getCategory{this, "category"};
    Int getEffect{this, "effect"};
    Int getLikeEffect{this, "likeEffect"};
    Int getDislikeEffect{this, "dislikeEffect"};
    Float getPrice{this, "price"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
};

}

using PresentTableAccessor = TableFile<MsgPackTable::PresentTableAccessorBase, "present">;
