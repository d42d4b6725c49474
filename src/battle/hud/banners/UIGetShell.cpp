/*
 * Queues and shows the cube banner, which ends with its animation or in a pause.
 */
#include "battle/hud/banners/UIGetShell.h"
#include "core/time/AppTime.h"

COMPONENT(BattleUI::CutIn::UIGetShell)

namespace BattleUI::CutIn {

void UIGetShell::play() {
    if (auto* queue = UICutInCtrl::Instance()) queue->insert(std::make_shared<Info>());
}

bool UIGetShell::play(const InfoBase& info) {
    if (!dynamic_cast<const Info*>(&info)) return false;
    object()->setActive(true);
    prePause_ = false;
    return true;
}

void UIGetShell::eachUpdate() { // a pause ends it
    const bool isPause = Common::AppTime::Instance()->IsPause();
    // exchange stores the present state and returns the previous one, so it takes two paused
    // updates in a row to end the banner.
    if (std::exchange(prePause_, isPause) && isPause) return end();
    UICutInBase::eachUpdate();
}

}
