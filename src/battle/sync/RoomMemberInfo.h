#pragma once
#include "engine/Ref.h"
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class WebSocketServer;

namespace Common::Network {

// Who plays. From a battle's beginning on the four slots are fixed, whoever leaves the room.
class RoomMemberInfo {
public:
    using Ids = std::array<int64_t, 4>; // by slot; 0: nobody

    void clear();
    void setup(WebSocketServer* server, bool isOnlineMode, std::string userName);
    void clear4Game() { userIds_.reset(); }
    void removeMember(const std::string& memberId);
    void clearMemberList() { disconnectMemberList_.clear(); }
    void fixedMemberList(WebSocketServer* server, const std::string& gameId, const std::vector<int64_t>& playUserList);
    Ids sortPlayerList(const std::vector<int64_t>& entryUsers);

    bool IsOnlineMode() const { return isOnlineMode_; }
    const std::string& UserName() const { return userName_; } // the player's own id
    bool IsHost() const { return isHost_; }                   // while the members are fixed
    const std::optional<Ids>& UserIds() const { return userIds_; }
    bool IsFixedMember() const { return bool(userIds_); }
    bool isHost(const std::string& memberId) const;
    int id2Slot(const std::string& memberId) const; // -1: nobody's
    std::string slot2Id(int slot) const;            // "": nobody
    bool isExistRoomMember(int slotId) const;
    bool isExistRoomMember(const std::string& memberId) const;
    bool IsEnablePlayer(const std::string& memberId) const;
    bool IsEnablePlayerSlot(int slot) const;
    bool IsEnableHost() const { return IsEnablePlayerSlot(1); }

private:
    bool hasLeft(const std::string& memberId) const;
    bool isInRoom() const;

    bool isOnlineMode_ = false, isHost_ = true;
    std::string userName_;
    std::optional<Ids> userIds_;
    engine::Ref<WebSocketServer> server_;
    std::vector<std::string> userList_;             // who entered for the battle
    std::vector<std::string> disconnectMemberList_; // who has left since
};

}
