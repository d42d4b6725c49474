/*
 * Sends queued messages and stamps through the socket, each kind in its own line. Each emit starts
 * at most one of either, and a flag holds back the next until the request has ended.
 */
#include "battle/sync/RoomChatContainer.h"
#include "net/realtime/ZrqWebSocket3.h"

namespace Common::Network {

// The next one begins when the last one is through, however it ended.
static void sendNext(auto& queue, bool& isUnderWay, engine::Serial& slot, auto send) {
    if (queue.empty() || isUnderWay) return;
    auto next = std::move(queue.front());
    // Taken out before it is sent, so one that fails isn't repeated.
    queue.pop_front();
    isUnderWay = true;
    engine::track<engine::Unit>(
        slot, send(next), {}, [&isUnderWay](std::exception_ptr) { isUnderWay = false; },
        [&isUnderWay] { isUnderWay = false; });
}

void RoomChatContainer::emit(Trevok::ZrqWebSocket::ZrqWebSocket3* facade) {
    if (!facade) return;
    sendNext(sendMsgQueue_, IsUpdateMessage, disposableMsgChat_,
             [&](const std::string& message) { return facade->sendChat(message); });
    sendNext(sendMsgIdQueue_, IsUpdateStamp, disposableMsgIdChat_,
             [&](uint32_t stampId) { return facade->sendSymbolChat(stampId); });
}

void RoomChatContainer::clear() {
    stampLog.clear();
    msgLog.clear();
    sendMsgQueue_.clear();
    sendMsgIdQueue_.clear();
    disposableMsgChat_.dispose();
    disposableMsgIdChat_.dispose();
    // Reset by hand, so the next emit can send even if a disposed request never reports its end.
    IsUpdateMessage = IsUpdateStamp = false;
}

}
