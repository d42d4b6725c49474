#include "screens/minigames/MiniGame.h"
#include "scenario/ScenarioPlayer.h"
#include "script/FunctionBinder.h"

namespace Scenario::MiniGame {

void Base::setup(ScenarioPlayer* player) {
    player_ = player;
    FunctionUtil::FunctionBinder functions;
    bind(functions);
    player->addBindFunction(BindName(), functions);
}

void Base::delete_() {
    if (player_) player_->removeBindFunction(BindName());
    player_ = nullptr;
}

std::string Base::setupMsg(const std::string& text) const {
    return player_->shownText(text, player_->MessageSetting());
}

}
