#pragma once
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

struct BattleLockonInterestItem {
    BattleLockonInterestType type{};
    int prm1i = 0; // of GEAR_TYPE: a Common::GearType
    std::string prm1s;
    int weight = 0;
};

// What an enemy likes to aim at.
struct BattleLockonInterest {
    std::vector<BattleLockonInterestItem> items;
};
