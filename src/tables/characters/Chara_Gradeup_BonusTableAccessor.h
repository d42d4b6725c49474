#pragma once
#include "base/Hash.h"
#include <map>
#include <string>
#include <vector>

// What a character's grade-ups have added up to. Each pattern is a table file of its own, read when it is first asked
// for.
class Chara_Gradeup_BonusTableAccessor {
public:
    struct BonusInfo {
        int cost = 0, spPointMaxPer = 100, spStockPer = 100;
    };

    // The same call gives the same object. Without a grade-up it is the empty bonus; so it is, with a warning, for a
    // number that the pattern doesn't have.
    const BonusInfo& get(const std::string& patternName, int upgCnt);

private:
    std::map<std::string, std::map<int, BonusInfo>> innerTables_; // by the number of grade-ups
    const BonusInfo emptyBonusInfo_;
};
