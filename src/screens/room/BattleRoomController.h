#pragma once
#include "base/Hash.h"
#include "engine/Stream.h"
#include "screens/room/RoomConfigWin.h"
#include <memory>

class Synchronizer2;
class WebSocketServer;
namespace Pages::Frame::QuestTop {
class QuestType;
}
namespace RTC {
class Manager;
}
namespace WebApi::Decoder {
class CommonLobbyType;
}

namespace Pages::Frame::BattleRoom {

// The room in which the player meets others before a battle: which one it is, what it plays, and what she tells the
// others of what she is doing. It outlives the room's page, so that all come back into the same room after the battle.
class BattleRoomController {
public:
    static constexpr int ROOM_CREATE_CLIENT_ID = 1; // the slot of the host
    enum class SyncStatus {
        NotReady = 0,
        Ready = 3,
        BattlePlaying = 4,
        CharaChange = 10,
        CharaDetail = 11,
        UserDetail = 12,
        QuestSelect = 14,
        RoomSetting = 15,
        UserInvite = 16,
        Analyze = 17,
        Result = 90
    };
    enum class ChatStatus { None, Input };
    using QuestType = QuestTop::QuestType;
    using Setting = RoomConfigWin::Body::Setting;
    using Lobby = WebApi::Decoder::CommonLobbyType;

    BattleRoomController();
    ~BattleRoomController();

    // Without a lobby it is the room from before. `onConnectError` runs once at most.
    void setup(const QuestType* questType, base::Hash sectionId, const Lobby* lobby,
               std::function<void()> onConnectError);
    void joinRoom(std::function<void()> onComplete);
    engine::Stream<engine::Unit> leaveRoom(); // who is ready stays, and it gives at once
    void getRoomMembers();                    // and tells the room who the player is now
    void disconnect();
    void update(); // each frame
    void reset();  // leaves nothing of the connection

    void requestSyncMainStatus(SyncStatus status);
    void requestSyncChatStatus(ChatStatus status);
    void synchronize(); // ready, or not any more
    bool withdraw();    // not ready any more; false: she wasn't, or the battle begins

    bool IsReady() const;                     // as the others have heard
    bool IsEnded() const { return isEnded_; } // all were ready: the battle begins
    bool IsError() const { return isError_; }
    bool IsRoomHost() const { return clientId_ == ROOM_CREATE_CLIENT_ID; }
    int64_t LobbyId() const { return lobby_; }
    const std::string& Room() const { return room_; }
    const std::string& Comment() const { return comment_; }
    std::optional<int64_t> ExpireAt() const { return expireAt_; }
    const QuestType* Quest() const { return questType_; }
    base::Hash SectionId() const { return sectionId_; }
    const Setting& RoomSetting() const { return roomSetting_; }
    void setRoomSetting(const Setting& setting) { roomSetting_ = setting; }
    void changeComment(const std::string& comment) { comment_ = comment; }
    void changeExpireAt(std::optional<int64_t> expireAt) { expireAt_ = expireAt; }
    void changeQuest(const QuestType* questType, base::Hash sectionId);

private:
    void fail();

    int clientId_ = 0;
    int64_t lobby_ = 0;
    std::string room_, comment_;
    std::optional<int64_t> expireAt_;
    std::unique_ptr<RTC::Manager> manager_;
    const QuestType* questType_ = nullptr;
    base::Hash sectionId_;
    Setting roomSetting_;
    bool isEnded_ = false, isError_ = false;
    std::function<void()> onConnectError_;
    engine::Serial joining_;
};

}
