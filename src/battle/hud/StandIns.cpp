// Bodies for what is still to come in this room. A battle runs on them.
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/UIAttention.h"
#include "battle/hud/UITutorialCtrl.h"

COMPONENT(BattleUI::Tutorial::UITutorialCtrl)
COMPONENT(BattleUI::UIAttention)

namespace BattleUI {

void UIAttention::create(std::function<void(UIAttention*)> callback, engine::RectTransform*) {
    callback(BattleUICtrl::Instance()->object()->getOrAdd<UIAttention>());
}
void Tutorial::UITutorialCtrl::create(std::function<void(UITutorialCtrl*)> callback) {
    callback(BattleUICtrl::Instance()->object()->getOrAdd<UITutorialCtrl>());
}

}
