#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The cells of a bingo card. Every card names its own file.
class Bingo_Card_MissionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Texts getValues{this, "values"};
    Ids getCatalogIds{this, "catalogIds", Names::Good};
    UInts getCounts{this, "counts"};
    Id getCategoryId{this, "categoryId"};
    SByte getSpriteId{this, "spriteId"};
};

}

using Bingo_Card_MissionTableAccessor = MsgPackTable::Bingo_Card_MissionTableAccessorBase;
