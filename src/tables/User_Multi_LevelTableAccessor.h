#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What the multiplayer levels of a player need.
class User_Multi_LevelTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Long getExp{this, "exp"};
};

}
