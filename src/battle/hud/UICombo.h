#pragma once
#include "battle/BattleScoreReason.h"

namespace BattleUI {

// The factor of the score, and why it has changed.
class UICombo {
public:
    void show(float, BattleScoreReason, float) {}
    void stop() {}
};

}
