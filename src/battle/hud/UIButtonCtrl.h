#pragma once

namespace BattleUI {

class UIButtonCtrl {
public:
    bool isHoldedAnyButton() const { return false; }
};

}
