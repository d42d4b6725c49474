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

// The levels of a player in multiplayer, read at once.
class User_Multi_LevelTableAccessor {
public:
    struct Line {
        base::Hash id;
        int lv;
        int64_t nextExp;
    };

    User_Multi_LevelTableAccessor();
    const Line* get(int lv) const; // null, and reported, beyond the levels
    int getMaxMultiLevel() const { return static_cast<int>(datas_.size()); }

private:
    std::vector<Line> datas_; // from level 1 on
};
