#pragma once
#include <string>

namespace BattleUI {

// What the battle has brought so far.
class UIDropItems {
public:
    struct DispInfo {
        int category = 0; // of the catalog
    };
    DispInfo addItem(int treasureType, const std::string& catalogId, int amount);
};

}
