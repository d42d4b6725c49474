#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Bundles that effects, enemies and special-attack parts need beside their own.
class Premise_AssetTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Texts getEffect{this, "effect"};
    Texts getEnemy{this, "enemy"};
    Texts getSpParts{this, "spParts"};
};

}
