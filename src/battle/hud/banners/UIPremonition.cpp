/*
 * Queues the warning of a boss and keeps isPlaying_g raised from the request until the banner
 * ends.
 */
#include "battle/hud/banners/UIPremonition.h"

COMPONENT(BattleUI::CutIn::UIPremonition)

namespace BattleUI::CutIn {

void UIPremonition::playPremonition() {
    auto* queue = UICutInCtrl::Instance();
    if (!queue) return;
    // Raised only if there is a queue, and before insert, which may start the banner at once.
    isPlaying_g = true;
    queue->insert(std::make_shared<Info>());
}

bool UIPremonition::play(const InfoBase& info) {
    if (!dynamic_cast<const Info*>(&info)) return false;
    object()->setActive(true);
    return true;
}

void UIPremonition::end() {
    UICutInBase::end();
    isPlaying_g = false;
}

}
