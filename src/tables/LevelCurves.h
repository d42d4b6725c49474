#pragma once
#include "tables/TableColumns.h"
#include <array>

namespace MsgPackTable {

// Experience that a character needs for its next level. Each rarity has its own file.
class Chara_Exp_RarityColumns : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Int getExp{this, "exp"};
};

// What the next level of a weapon or of equipment costs. Each rarity has its own file.
class Armament_Cost_RarityColumns : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Int getCost{this, "cost"};
};

}

// One number for each rarity from 1 to 4 and each level below the highest, read from PREFIX1 to PREFIX4 at once.
class LevelCurves {
public:
    LevelCurves(const std::string& prefix, std::string_view column);
    // Below 1 or beyond `maxLevel` a level is reported, and then a rarity that doesn't exist. Either reads as 1.
    bool check(int rarity, int level, int maxLevel) const;
    const std::vector<int>& operator[](int rarity) const { return curves_[rarity - 1]; } // from level 1 on

private:
    std::array<std::vector<int>, 4> curves_;
};
