#pragma once
#include "engine/Subscription.h"
#include <cstdint>
#include <deque>
#include <list>
#include <string>

namespace Trevok::ZrqWebSocket {
class ZrqWebSocket3;
}

namespace Common::Network {

struct RoomStampChatPacket {
    int64_t date = 0;
    int fromUserId = 0; // the sender's slot
    uint32_t stampId = 0;
};
struct RoomMessageChatPacket {
    int64_t date = 0;
    int fromUserId = 0; // the sender's slot
    std::string message;
};

// What is said in the room. One message and one stamp at a time are on their way; the others wait.
class RoomChatContainer {
public:
    static constexpr size_t MSG_LOG_MAX_CNT = 128;

    bool requestMessageChat(std::string message) { return sendMsgQueue_.push_back(std::move(message)), true; }
    bool requestStampChat(uint32_t stampId) { return sendMsgIdQueue_.push_back(stampId), true; }
    void emit(Trevok::ZrqWebSocket::ZrqWebSocket3* facade); // null: everything waits
    void deserializeMessage(RoomMessageChatPacket packet) { log(msgLog, std::move(packet)); }
    void deserializeStamp(RoomStampChatPacket packet) { log(stampLog, packet); }
    void clear();

    // The newest comes first.
    std::list<RoomStampChatPacket> stampLog;
    std::list<RoomMessageChatPacket> msgLog;
    bool IsUpdateMessage = false, IsUpdateStamp = false; // on its way

private:
    template <class T>
    static void log(std::list<T>& log, T packet) {
        if (log.size() >= MSG_LOG_MAX_CNT) log.pop_back();
        log.push_front(std::move(packet));
    }

    std::deque<std::string> sendMsgQueue_;
    std::deque<uint32_t> sendMsgIdQueue_;
    engine::Serial disposableMsgChat_, disposableMsgIdChat_;
};

}
