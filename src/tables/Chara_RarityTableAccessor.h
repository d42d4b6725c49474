#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Grade-up items that a character of each rarity takes.
class Chara_RarityTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Text getExp{this, "exp"};
    Short getRarity1Amount{this, "rarity1Amount"};
    Short getRarity2Amount{this, "rarity2Amount"};
    Short getRarity3Amount{this, "rarity3Amount"};
    Short getRarity4Amount{this, "rarity4Amount"};
};

}
