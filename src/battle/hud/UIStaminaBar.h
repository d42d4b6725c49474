#pragma once

namespace BattleUI {

class UIStaminaBar {
public:
    void setRation(float, bool, bool) {}
};

}
