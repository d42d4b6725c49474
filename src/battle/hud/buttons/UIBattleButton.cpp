/*
 * Refuses pointer clicks during a pause and otherwise leaves the decision to UIFlipButton's own
 * check.
 */
#include "battle/hud/buttons/UIBattleButton.h"
#include "core/time/AppTime.h"

COMPONENT(BattleUI::UIBattleButton)

namespace BattleUI {

bool UIBattleButton::checkPointerClickIsEnable(const engine::PointerEvent& event) const {
    return !Common::AppTime::Instance()->IsPause() && UIFlipButton::checkPointerClickIsEnable(event);
}

}
