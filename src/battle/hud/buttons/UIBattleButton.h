#pragma once
#include "ui/controls/UIFlipButton.h"

namespace BattleUI {

// Does nothing while the game stands.
class UIBattleButton : public UI::UIFlipButton {
public:
    bool checkPointerClickIsEnable(const engine::PointerEvent& event) const override;
};

}
