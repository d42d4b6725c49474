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

// The levels of a player, read at once.
class User_LevelTableAccessor {
public:
    struct Line {
        base::Hash id;
        int lv;
        int64_t nextExp;
        int followMax, followerMax;
    };

    User_LevelTableAccessor();
    const Line* get(int lv) const; // null, and reported, beyond the levels
    int getMaxLevel() const { return static_cast<int>(datas_.size()); }

private:
    std::vector<Line> datas_; // from level 1 on
};
