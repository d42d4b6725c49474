// A lost room, and a quest that is over by now: both end a battle with a message.
#include "app/Configs.h"
#include "app/Game.h"
#include "battle/Battle.h"
#include "battle/BattleResult.h"
#include "battle/EndMessage.h"
#include "battle/ProgressManager.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Singleton.h"
#include "engine/machine/Device.h"
#include "net/realtime/ZrqWebSocket3.h"
#include "screens/room/BattleRoomController.h"
#include "ui/covers/Fader.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"

bool Battle::checkOnline() {
    if (!isOnlineMode_) return false;
    const auto* room = WebSocketServer::Instance();
    const auto* socket = room ? room->Socket() : nullptr;
    if (!socket || !socket->IsConnected() || !socket->IsInRoom()) isDisconnected_ = true;
    if (!synchronizer_->IsEnableHost()) isHostLosted_ = true;
    return isDisconnected_ || isHostLosted_;
}

bool Battle::checkQuit() {
    if (!checkOnline()) return false;
    state_.transition(StateMachineBase::FSMBase::state<&Battle::phaseQuitBattle>(this));
    return true;
}

bool Battle::checkOnlineDisp() { return !*isDisp_ && CutMan()->IsRunning() && checkQuit(); }

const char* Battle::getMultiDisconnectMessageId() {
    constexpr const char* disconnect = "SYSTEM_MSG_COMM_DISCONNECT";
    const auto* room = Synchronizer2::Instance();
    if (!room || engine::device().reachability() == engine::Device::Reachability::None) return disconnect;
    if (room->IsAppTimeoutError()) return room->IsGameHost() ? disconnect : "P_QUESTTOP_MSG_MULTI_APP_TIMEOUT";
    if (room->IsRoomBroken()) return "P_QUESTTOP_MSG_MULTI_ROOM_BROKEN";
    return room->IsDisconnectError() ? disconnect : "P_QUESTTOP_MSG_MULTI_ROOM_DISCONNECT";
}

void Battle::uncover() {
    if (auto* foreground = Foreground::Instance()) foreground->UniversalFader()->play(0, 0, nullptr, true, true);
    ServiceLocator<Fx::Fader>::Instance()->play(0, 0, false);
}

void Battle::displayDisconnect() {
    if (*isDisp_) return;
    std::string messageId = getMultiDisconnectMessageId(); // before the room forgets why
    if (Configs::getMessageStr(messageId).empty()) messageId = "SYSTEM_MSG_COMM_DISCONNECT";
    synchronizer_->reset();
    progressManager_->closeTips(nullptr, 0, nullptr, true);
    uncover();
    progressManager_->requestDisconnect();
    showMessage(messageId);
}

void Battle::displayOutsidePeriod() {
    if (*isDisp_) return;
    uncover();
    synchronizer_->reset();
    progressManager_->closeTips(nullptr, 0, nullptr, true);
    ForceExitBattle();
    showMessage("SYSTEM_MSG_COMM_OUTSIDE_PERIOD");
}

void Battle::showMessage(const std::string& messageId) {
    *isDisp_ = true;
    EndMessage::show(messageId, [isOpen = isDisp_] { *isOpen = false; });
}

void Battle::ForceExitBattle() {
    result_->questType = setting_->questType;
    result_->questInfo = {};
    if (std::holds_alternative<BattleStartSetting::QuestNmlInfo>(setting_->questInfo))
        result_->questInfo = setting_->questInfo;
    result_->gameId.clear();
    const auto game = Game::Instance();
    if (setting_->IsFrontierMode() || !isOnlineMode_) return game->createForceTopQuestTopPage();
    Singleton<Pages::Frame::BattleRoom::BattleRoomController>::Instance()->reset();
    game->createForceTopMultiTopPage();
}
