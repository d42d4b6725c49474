/*
 * Describes an enemy's taste in targets as a list of conditions, each with a weight that counts
 * when a target meets it.
 */
#pragma once
#include "base/EnumNames.h"
#include <string>
#include <vector>

enum class BattleLockonInterestType : int {
    DIST_MIN,
    DIST_MAX,
    HPR_MIN,
    HPR_MAX,
    ATTR2ND_ST,
    ACTRESS,
    GEAR_TYPE,
    GEAR
};
// The numbers repeat the order of the enum, so both must change together.
ENUM_NAMES(BattleLockonInterestType, {"DIST_MIN", 0}, {"DIST_MAX", 1}, {"HPR_MIN", 2}, {"HPR_MAX", 3},
           {"ATTR2ND_ST", 4}, {"ACTRESS", 5}, {"GEAR_TYPE", 6}, {"GEAR", 7})

struct BattleLockonInterestItem {
    BattleLockonInterestType type{};
    int prm1i = 0; // of GEAR_TYPE: a Common::GearType
    std::string prm1s{};
    int weight = 0;
};

// What an enemy likes to aim at.
struct BattleLockonInterest {
    std::vector<BattleLockonInterestItem> items;
};
