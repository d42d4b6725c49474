/*
 * Answers who is host, who sits in which slot and who is still there. Until the members are fixed,
 * most answers come from the server; afterwards they rest on userIds_ and userList_, less those in
 * disconnectMemberList_. setup has to come before fixedMemberList, which needs the player's name
 * and the mode to find out whether he is host.
 */
#include "battle/sync/RoomMemberInfo.h"
#include "base/Convert.h"
#include "net/realtime/WebSocketServer.h"
#include <algorithm>

namespace Common::Network {

static bool contains(const auto& list, const auto& value) { return std::ranges::find(list, value) != list.end(); }

void RoomMemberInfo::clear() {
    isOnlineMode_ = false;
    // Agrees with isHost: offline, everybody is his own host.
    isHost_ = true;
    userIds_.reset();
    disconnectMemberList_.clear();
}

void RoomMemberInfo::setup(WebSocketServer* server, bool isOnlineMode, std::string userName) {
    server_ = server;
    isOnlineMode_ = isOnlineMode;
    userName_ = std::move(userName);
}

void RoomMemberInfo::removeMember(const std::string& memberId) {
    if (!hasLeft(memberId)) disconnectMemberList_.push_back(memberId);
}

bool RoomMemberInfo::hasLeft(const std::string& memberId) const { return contains(disconnectMemberList_, memberId); }
bool RoomMemberInfo::isInRoom() const { return server_ && server_->IsInRoom(); }

// --- the fixed members

void RoomMemberInfo::fixedMemberList(WebSocketServer* server, const std::string&,
                                     const std::vector<int64_t>& playUserList) {
    // The order matters: sortPlayerList asks this server for slots, and isHost looks into the ids
    // that it returns.
    server_ = server;
    userIds_ = sortPlayerList(playUserList);
    isHost_ = isHost(userName_);
    // Without a server, those who have left stay marked as such.
    if (server) disconnectMemberList_.clear();
}

// Fills userList_ with all who entered, but returns only those with a slot. A player in slot 3
// lands at 2, and places without a player stay 0.
RoomMemberInfo::Ids RoomMemberInfo::sortPlayerList(const std::vector<int64_t>& entryUsers) {
    Ids ids{};
    userList_.clear();
    for (const int64_t id : entryUsers) {
        userList_.push_back(std::to_string(id));
        const int slot = server_ ? server_->Id2Slot(userList_.back()) : -1;
        if (slot >= 1 && slot <= int(ids.size())) ids[size_t(slot) - 1] = id;
    }
    return ids;
}

bool RoomMemberInfo::isHost(const std::string& memberId) const {
    if (!isOnlineMode_) return true;
    // Once the members are fixed, the host is whoever has slot 1, and the server is no longer
    // asked.
    if (IsFixedMember()) return id2Slot(memberId) == 1;
    return !server_ || server_->isGameHost(memberId);
}

int RoomMemberInfo::id2Slot(const std::string& memberId) const {
    const int64_t id = base::tryParse<int64_t>(memberId).value_or(0);
    // 0 also marks an empty place, so an id that can't be parsed would otherwise be found in the
    // first free slot.
    if (!userIds_ || id == 0) return -1;
    const auto found = std::ranges::find(*userIds_, id);
    return found == userIds_->end() ? -1 : int(found - userIds_->begin()) + 1;
}

std::string RoomMemberInfo::slot2Id(int slot) const {
    if (!userIds_ || slot < 1 || slot > int(userIds_->size())) return "";
    const int64_t id = (*userIds_)[size_t(slot) - 1];
    return id ? std::to_string(id) : "";
}

// --- who is there

bool RoomMemberInfo::isExistRoomMember(int slotId) const {
    if (!IsFixedMember()) return isInRoom() && server_->isExistRoomMember(slotId);
    const std::string id = slot2Id(slotId);
    if (id.empty() || hasLeft(id) || !contains(userList_, id)) return false;
    // The server has a say only while it is in the room; without it the fixed list decides alone.
    return !isInRoom() || server_->isExistRoomMember(slotId);
}

bool RoomMemberInfo::isExistRoomMember(const std::string& memberId) const {
    if (!IsFixedMember()) return isInRoom() && server_->isExistRoomMember(memberId);
    if (memberId.empty() || hasLeft(memberId) || !contains(userList_, memberId)) return false;
    return !isInRoom() || server_->isExistRoomMember(memberId);
}

bool RoomMemberInfo::IsEnablePlayer(const std::string& memberId) const {
    // Before the members are fixed anybody passes, even an unknown id. Afterwards it takes a
    // server that has him in the room.
    if (!IsFixedMember()) return true;
    return !hasLeft(memberId) && server_ && server_->isInRoom(memberId);
}

bool RoomMemberInfo::IsEnablePlayerSlot(int slot) const {
    if (!isOnlineMode_) return true;
    // Goes by the server's slots, not by the fixed ids, so without a server nobody is enabled
    // online.
    const std::string id = server_ ? server_->Slot2Id(slot) : "";
    return !id.empty() && !hasLeft(id);
}

}
