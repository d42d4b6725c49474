#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Grade-up items that an armament of each rarity takes.
class Armament_RarityTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Short getRarity1Amount{this, "rarity1Amount"};
    Short getRarity2Amount{this, "rarity2Amount"};
    Short getRarity3Amount{this, "rarity3Amount"};
    Short getRarity4Amount{this, "rarity4Amount"};
};

}
