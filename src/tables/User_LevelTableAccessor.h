#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What the levels of a player need and allow.
class User_LevelTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Long getExp{this, "exp"};
    Short getFollow{this, "follow"};
    Short getFollower{this, "follower"};
};

}
