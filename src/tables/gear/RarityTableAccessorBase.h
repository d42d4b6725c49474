#pragma once
#include "tables/TableColumns.h"
#include <array>

namespace MsgPackTable {

// Grade-up items that a weapon or a piece of equipment takes, one row for each of its rarities.
class RarityColumns : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Short getRarity1Amount{this, "rarity1Amount"};
    Short getRarity2Amount{this, "rarity2Amount"};
    Short getRarity3Amount{this, "rarity3Amount"};
    Short getRarity4Amount{this, "rarity4Amount"};
};

// The same for characters.
class Chara_RarityColumns : public RarityColumns {
public:
    using RarityColumns::RarityColumns;

    Text getExp{this, "exp"};
};

}

// The lines of such a table. They are read once, and the table file is given back.
class RarityTableAccessorBase {
public:
    struct Line {
        uint8_t rarity;
        std::array<int16_t, 4> gradeupItemRarityAmount_;
        int getGradeupItemAmount(int rarity) const; // 0 beyond the four rarities of items
    };

    explicit RarityTableAccessorBase(const std::string& tableName);
    const Line* get(int rarity) const; // null, and reported, where there is none

private:
    std::vector<Line> lines_; // from rarity 1 on
};

template <TableName name>
class RarityTable : public RarityTableAccessorBase {
public:
    RarityTable() : RarityTableAccessorBase(name.text) {}
};
