#pragma once
#include "engine/Subscription.h"
#include "net/realtime/relay/Event.h"
#include "net/realtime/relay/Messages.h"

namespace Vell {
class Client;
}

// What a client asks of the relay about rooms, with the answers that belong to it, and what the relay tells it by
// itself. There is one client at a time, and all of this is the main thread's.
namespace Vell::Protocol {

// A request and what becomes of it. It is sent by `OnFinished`, which calls back once: with the answer, or when none
// came in time.
template <class T>
class Response : public std::enable_shared_from_this<Response<T>> {
public:
    uint16_t CallerId = 0, CommandId = 0;
    uint32_t Status = 0; // what the relay has reported
    bool Success = false, Timeout = false;
    int ResponseTimeout = 10000; // ms
    std::optional<T> Data;

    void SetSend(std::function<void()> send) { send_ = std::move(send); }
    void OnFinished(std::function<void()> callback);
    void Callback(); // ends it

private:
    std::function<void()> callback_, send_;
    engine::Subscription timer_;
};
template <class T>
using ResponsePtr = std::shared_ptr<Response<T>>;

struct Command {
    static void SetClient(std::shared_ptr<Client> client); // null: none

    // Without a client each throws std::logic_error.
    static ResponsePtr<PacketDataRes> RelayPacket(const std::string& uid, const std::string& roomKey, uint32_t type,
                                                  const std::string& targetUid, base::Bytes data);
    static ResponsePtr<CreateRoomRes> CreateRoom(const std::string& uid, const std::string& roomId, uint8_t maxMembers);
    static ResponsePtr<JoinRoomRes> JoinRoom(const std::string& uid, uint8_t slotNumber, const std::string& roomId);
    static ResponsePtr<LeaveRoomRes> LeaveRoom(const std::string& uid, uint8_t slotNumber, const std::string& roomId);
    static ResponsePtr<SendChatRes> SendChat(const std::string& uid, const std::string& roomId,
                                             const std::string& message);
    static ResponsePtr<KickUserRes> KickUser(const std::string& uid, const std::string& targetUid,
                                             const std::string& roomId);
    static ResponsePtr<SendSymbolchatRes> SendSymbolchat(const std::string& uid, const std::string& roomId,
                                                         uint32_t messageHash);
    static ResponsePtr<RoomPingRes> RoomPing(const std::string& uid, const std::string& roomId);
};

// What nobody waits for an answer to goes the quick way.
struct FastCommand {
    static void SetClient(std::shared_ptr<Client> client);
    static void RelayPacket(const std::string& uid, const std::string& roomKey, uint32_t type,
                            const std::string& targetUid, base::Bytes data);
};

struct PushData {
    std::string RoomId, Uid;
    std::string ToString() const { return "RoomId: " + RoomId + "\nUid: " + Uid + "\n"; }
};

class Sync {
public:
    static std::shared_ptr<Sync> of(Client& client);

    Library::Event<const PacketData&, int> OnPacketData;
    Library::Event<const JoinRoomSync&, int> OnJoinRoomSync;
    Library::Event<const LeaveRoomSync&, int> OnLeaveRoomSync;
    Library::Event<const ChatSync&, int> OnChatSync;
    Library::Event<const SymbolchatSync&, int> OnSymbolchatSync;
    Library::Event<const PushData&> OnJoinRoom, OnLeaveRoom;

private:
    void hear(base::ByteView payload);
};

struct CommandManager {
    static void Setup(std::shared_ptr<Client> client);
    static inline std::shared_ptr<Protocol::Sync> Sync; // of the present client
};

}
