#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Growth by quality. Every growth type has its own file.
class Quality_GrowthTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Short getHp{this, "hp"};
    Short getSpd{this, "spd"};
    Short getDef{this, "def"};
    Short getLongAtk{this, "longAtk"};
    Shorts getLongAttr{this, "longAttr"};
    Short getShortAtk{this, "shortAtk"};
    Shorts getShortAttr{this, "shortAttr"};
};

}

// What each quality from 0 to 99 adds. A file is opened when its type is first asked for.
class Quality_GrowthTableAccessor {
public:
    static constexpr int QUALITY_MAX = 100;
    struct Data {
        int16_t Hp = 0, Spd = 0, Def = 0, LongAtk = 0;
        std::vector<int16_t> LongAttr = std::vector<int16_t>(8);
        int16_t ShortAtk = 0;
        std::vector<int16_t> ShortAttr = std::vector<int16_t>(8);
    };

    // The same call gives the same object. Without a type, a quality or its row it is zero growth, with a warning.
    const Data& getRow(const std::string& typeName, int quality);

private:
    std::unordered_map<std::string, std::vector<std::unique_ptr<const Data>>> cache_; // read at once
};
