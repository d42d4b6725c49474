#pragma once

namespace BattleUI {

class UIHPBar {
public:
    static inline bool isPerfect_g = true; // the character hasn't been hit
    void reset(float, float) {}
    void set(float, float) {}
};

}
