#pragma once

namespace BattleUI {

// The buttons of the other characters.
class UIUnitIcons {
public:
    void onPushUnitButton() {}
    void setPushReserveEnable(bool) {}
};

}
