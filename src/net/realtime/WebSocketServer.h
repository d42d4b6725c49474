#pragma once
#include "base/Bytes.h"
#include "engine/Component.h"
#include "engine/Subscription.h"
#include "net/realtime/RoomMember.h"
#include <functional>
#include <vector>

namespace engine {
struct Unit;
template <class T>
class Stream;
}
namespace Trevok::ZrqWebSocket {
class ZrqWebSocket3;
}

// The room that the player is in: logs in to the relay, enters and leaves rooms, knows who is there, and carries what
// the players of a battle tell each other. Call `setup` before the first of these, and again after the room was left.
class WebSocketServer : public engine::Component {
public:
    using Facade = Trevok::ZrqWebSocket::ZrqWebSocket3;
    using Member = Trevok::ZrqWebSocket::RoomMember;
    using Unit = engine::Unit;
    template <class T>
    using Stream = engine::Stream<T>;
    using CallbackUpdateMemberUI = std::function<void()>;
    static constexpr int ROOM_MEMBER_CAPACITY = 4;

    static WebSocketServer* Instance() { return instance_g; }

    void setup();
    void release(); // disconnects, and forgets everything
    void setCallbackUpdateMemberUI(CallbackUpdateMemberUI callback) { callbackUpdateMemberUI_ = std::move(callback); }

    // What is done already gives its value at once.
    Stream<Unit> connect();
    Stream<Unit> createRoom(int64_t lobby, const std::string& room);
    Stream<Unit> joinRoom(int64_t lobby, const std::string& room, int slot);
    Stream<Unit> leaveRoom(); // also ends the connection
    Stream<Unit> disconnect();
    Stream<std::vector<Member>> getRoomMembers(const std::string& room);

    // Outside of a room nothing is sent. To all others without a target.
    void send(const std::string& target, int type, base::ByteView raw);
    void sendReliable(const std::string& target, int type, base::ByteView raw);

    Facade* Socket() const; // null while there is none
    bool IsConnected() const;
    bool IsInRoom() const;
    int64_t LobbyId() const { return IsInRoom() ? lobbyId_ : 0; }
    std::string RoomId() const { return IsInRoom() ? roomId_ : ""; }
    const std::vector<Member>& MemberList() const { return memberList_; }
    bool IsEnableUDP() const { return isEnableUdp_; }
    bool IsRequestRoomMaintaince() const { return isRequestRoomMaintaince_; } // the relay is about to close

    // --- who is where. Slots count from 1

    bool isInRoom(const std::string& uid) const { return getMemberIndex(uid) >= 0; }
    bool isInRoomSlot(int slot) const { return IsInRoom() && getMemberIndex(slot) >= 0; }
    int getMemberIndex(const std::string& uid) const; // -1: nobody
    int getMemberIndex(int slot) const;
    bool isGameHost(const std::string& userName) const;
    int Id2Slot(const std::string& userId) const; // -1: nobody's
    std::string Slot2Id(int roomMemberId) const;  // "": nobody sits there
    bool isExistRoomMember(int slot) const;       // without a connection there is the player, in slot 1
    bool isExistRoomMember(const std::string& memberId) const { return Id2Slot(memberId) >= 0; }
    uint32_t calcExistMemberFlag() const; // a bit for each slot
    bool IsExistRoomMemberFlag(uint32_t flag, int slot) const;

    // The one with the fewest users.
    static int chooseAgent(const std::vector<int64_t>& users);

    void created() override;
    void destroyed() override { release(); }

private:
    Facade& facade() const; // throws without one
    Stream<Unit> enter(Stream<Unit> entering, int64_t lobby, const std::string& room);
    void adopt(std::vector<Member> members);
    void updateMemberUI() const;
    void reset();

    void callbackAddMember(const Member& member);
    void callbackRemoveMember(const Member& member);
    void callbackLeaveRoom();
    void callbackSocketClose();
    void callbackDisconnect();
    void callbackRoomBroken();

    static inline engine::Ref<WebSocketServer> instance_g;
    std::vector<Member> memberList_;
    engine::Composite disposable_;
    bool isSetup_ = false, isRelease_ = false, isDisconnect_ = false, isEnableUdp_ = true;
    int64_t lobbyId_ = 0;
    std::string roomId_;
    bool isRequestRoomMaintaince_ = false;
    CallbackUpdateMemberUI callbackUpdateMemberUI_;
};
