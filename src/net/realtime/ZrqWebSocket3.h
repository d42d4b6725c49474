#pragma once
#include "base/Bytes.h"
#include "engine/Pace.h"
#include "engine/Stream.h"
#include "net/realtime/RoomMember.h"

namespace Vell {
class Client;
namespace Protocol {
struct ChatSync;
struct CreateRoomRes;
struct JoinRoomRes;
struct JoinRoomSync;
struct KickUserRes;
struct LeaveRoomRes;
struct LeaveRoomSync;
struct PacketDataRes;
struct SendChatRes;
struct SendSymbolchatRes;
struct SymbolchatSync;
}
}

namespace Trevok::ZrqWebSocket {

// The game's way to the relay of multiplayer rooms: one connection with one room in it. There is one of these in the
// process, `Singleton<ZrqWebSocket3>`, all of it on the main thread.
//
// What is refused is told on the error stream; the operation then gives a stream without a value.
class ZrqWebSocket3 : public std::enable_shared_from_this<ZrqWebSocket3> {
public:
    using Member = RoomMember;
    using Unit = engine::Unit;
    template <class T>
    using Stream = engine::Stream<T>;
    static constexpr double ROOM_PING_INTERVAL = 10;

    struct ReceiveData {
        std::string sender;
        int type = 0;
        base::Bytes data;
    };
    template <class T>
    struct ChatData {
        int slot = 0;
        std::string sender;
        int64_t time = 0; // 100 ns since the year 1, in local time
        T data{};
    };
    using ReceiveChatData = ChatData<std::string>;
    using ReceiveSymbolChatData = ChatData<uint32_t>;

    struct Address {
        std::string userId, rpcHost;
        int rpcPort = 0;
        std::string udpHost;
        int udpPort = 0;
        std::string sid, cipherKey, cipherNonce, macKey;
    };

    ~ZrqWebSocket3();
    void Dispose();

    // --- the connection

    void connect(Address address);
    Stream<Unit> connectAsObservable(Address address); // connects at once
    Stream<Unit> disconnect();
    void setup(Address address);
    bool IsConnected() const { return isConnected_; }
    bool IsInRoom() const { return isInRoom_; }
    bool IsFallbacked_() const { return isFallbacked_; } // datagrams don't get through
    const std::string& RoomId() const { return roomId_; }
    const std::string& RoomKey() const { return roomKey_; }
    int64_t PingTime() const; // ms
    static bool IsLogging() { return isLogging_g; }
    static void IsLogging(bool value);

    // --- the room. It lives in one connection: who leaves it connects anew for the next

    Stream<Unit> createRoom(const std::string& roomId, int maxMember);
    Stream<Unit> joinRoom(const std::string& roomId, int slotId);
    Stream<Unit> leaveRoom();
    Stream<Unit> kickUser(const std::string& target);
    Stream<std::vector<Member>> getRoomMembers();

    void send(const std::string& target, int type, base::ByteView raw); // to all others without a target. May be lost
    Stream<Unit> sendReliable(const std::string& target, int type, base::Bytes raw);
    Stream<Unit> sendChat(const std::string& msg);
    Stream<Unit> sendSymbolChat(uint32_t msgId);
    void forceFallback();

    // --- what happens

    Stream<Unit> OnSocketOpenAsObservable() { return open_; }
    Stream<Unit> OnSocketCloseAsObservable() { return close_; }
    Stream<std::exception_ptr> OnErrorAsObservable() { return error_; }
    Stream<Unit> OnOfflineAsObservable() { return offline_; }
    Stream<ReceiveData> OnReceiveAsObservable() { return receive_; }
    Stream<ReceiveChatData> OnChatReceiveAsObservable() { return chat_; }
    Stream<ReceiveSymbolChatData> OnSymbolChatReceiveAsObservable() { return symbolChat_; }
    Stream<std::string> OnJoinRoomAsObservable() { return joinRoom_; } // the room's id
    Stream<Unit> OnLeaveRoomAsObservable() { return leaveRoom_; }
    Stream<Member> OnJoinMemberAsObservable() { return joinMember_; } // also those who are there, and the player
    Stream<Member> OnAddMemberAsObservable() { return addMember_; }   // all but the player
    Stream<Member> OnRemoveMemberAsObservable() { return removeMember_; }
    Stream<Unit> OnBrokenRoomAsObservable() { return brokenRoom_; } // its owner has left
    Stream<Unit> OnDisconnectAsObservable() { return disconnect_; }
    Stream<Unit> OnFallbackAsObservable() { return fallback_; }

    // --- the members, by slot

    Member addMember(bool isOwner, const std::string& uid, int slot);
    void addMembers(const std::vector<std::string>& uids, base::ByteView slots);
    Member removeMember(const std::string& uid);
    Member removeMember(int slot);
    const std::vector<Member>& members() const { return members_; } // with empty places
    Stream<Unit> notifyRoomJoindMembers();

    // --- single requests, which change nothing here

    Stream<Vell::Protocol::CreateRoomRes> createRoomAsObservable(std::string uid, std::string roomId, uint8_t most);
    Stream<Vell::Protocol::JoinRoomRes> joinRoomAsObservable(std::string uid, uint8_t slot, std::string roomId);
    Stream<Vell::Protocol::LeaveRoomRes> leaveRoomAsObservable(std::string uid, uint8_t slot, std::string roomId);
    Stream<Vell::Protocol::PacketDataRes> relayPacketAsObservable(std::string uid, std::string roomKey, uint32_t type,
                                                                  std::string targetUid, base::Bytes data);
    Stream<Vell::Protocol::SendChatRes> sendChatAsObservable(std::string uid, std::string roomKey, std::string msg);
    Stream<Vell::Protocol::SendSymbolchatRes> sendSymbolchatAsObservable(std::string uid, std::string roomKey,
                                                                         uint32_t msgId);
    Stream<Vell::Protocol::KickUserRes> kickUserAsObservable(std::string uid, std::string targetUid,
                                                             std::string roomId);
    Stream<bool> pingAvailableRoomAsObservable(std::string uid, std::string roomKey);

private:
    // A stream of events that exists from the day on which somebody asks for it.
    template <class T>
    class Events {
    public:
        operator Stream<T>() {
            if (!subject_) subject_.emplace();
            return subject_->stream();
        }
        bool exists() const { return bool(subject_); }
        void next(const T& value) const {
            if (const auto subject = subject_) subject->next(value); // who hears it may end all of this
        }
        void fail(const std::exception_ptr& error) const {
            if (const auto subject = subject_) subject->fail(error);
        }
        void complete() const {
            if (const auto subject = subject_) subject->complete();
        }

    private:
        std::optional<engine::Subject<T>> subject_;
    };

    void _connect();
    void _disconnect();
    void wire(const std::shared_ptr<Vell::Client>& client);
    void step();
    void disconnected(); // whoever has ended the connection
    void failToOpen(const std::string& text);
    void hearConnect(uint32_t status, bool success);
    void hearResponse(uint32_t command, bool success, const base::Bytes& payload);
    void hearData(const std::string& uid, const std::string& target, uint32_t type, const base::Bytes& data);
    void hearJoin(const Vell::Protocol::JoinRoomSync& sync);
    void hearLeave(const Vell::Protocol::LeaveRoomSync& sync);
    void hearException(const std::string& text);
    void hearFallback(bool isForced);
    int slotOf(const std::string& uid) const; // who may say something; 0: nobody
    // The event belongs to this client, and is told on the main thread.
    std::function<void()> onMain(const std::shared_ptr<Vell::Client>& client, std::function<void()> hear);
    template <class T>
    Stream<T> refuse(const std::string& text, auto&... alsoFailed);
    void refuseOn(const std::string& text);
    Stream<Unit> enter(Stream<std::string> answer); // which gives the room's key
    void pingRoom();

    Address address_;
    int slotId_ = 0; // that was asked for last
    std::shared_ptr<Vell::Client> client_;
    bool isConnected_ = false, isInRoom_ = false, isFallbacked_ = false, isHostUser_ = false;
    bool isOpening_ = false; // until the relay has taken the connection or it has ended
    std::string roomId_, roomKey_;
    int lastSleepSetting_ = 0; // 0: nothing to restore
    std::vector<Member> members_;
    engine::Composite connection_; // what ends with it
    engine::Pace::Work pace_;

    Events<Unit> open_, close_, offline_, leaveRoom_, brokenRoom_, disconnect_, fallback_;
    Events<std::exception_ptr> error_;
    Events<ReceiveData> receive_;
    Events<ReceiveChatData> chat_;
    Events<ReceiveSymbolChatData> symbolChat_;
    Events<std::string> joinRoom_;
    Events<Member> joinMember_, addMember_, removeMember_;

    static inline bool isLogging_g = false;
};

}
