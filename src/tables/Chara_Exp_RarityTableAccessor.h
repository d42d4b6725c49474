#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Experience that a character needs for each level, one file for each rarity.
class Chara_Exp_RarityTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Int getExp{this, "exp"};
};

}
