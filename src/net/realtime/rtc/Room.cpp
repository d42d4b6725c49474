/*
 * Keeps the list of who is in the current room and fills it from the notifier's events. JoinRoom
 * opens the room, JoinMember gives a user a place, RemoveMember marks her offline, and Disconnect
 * empties the list. Until the room is open, add and remove refuse. The pool owns the Member
 * objects; members_ and selfMember_ point into it.
 */
#include "net/realtime/rtc/Room.h"
#include "app/Configs.h"
#include "engine/Time.h"

namespace RTC {

static float now() { return float(engine::Time::time()); }

// --- a member

void Member::clear() {
    UserId.clear();
    GlobalId = 0;
    IsOnline = IsSelf = false;
    SendCount = RecvCount = 0;
    LastSendTime = LastRecvTime = 0;
}

// GlobalId copies the slot, so IsHost and findHost pick whoever sits in slot 1. The counters
// restart because the place may have been somebody else's.
void Member::connect(const std::string& uid) {
    UserId = uid;
    GlobalId = SlotId;
    IsOnline = true;
    IsSelf = false;
    SendCount = RecvCount = 0;
}

void Member::disconnect(const std::string& uid) {
    if (UserId == uid) IsOnline = false;
}

void Member::send() {
    LastSendTime = now();
    ++SendCount;
}

void Member::receive() {
    if (!IsOnline) return;
    LastRecvTime = now();
    ++RecvCount;
}

// --- the room

Room::Room(int maxMember, EventNotifier& notifier) : eventNotifier_(&notifier) {
    setup(maxMember);
    joinRoom_ = notifier.JoinRoom.add([this](const std::string& roomName) {
        roomName_ = roomName;
        isValid_ = true;
    });
    joinMember_ = notifier.JoinMember.add([this](const std::string& userId) { onAddMember(userId); });
    removeMember_ = notifier.RemoveMember.add([this](const std::string& userId) { remove(userId); });
    disconnect_ = notifier.Disconnect.add([this] { clear(); });
}

// The notifier must still exist here, since its handlers capture this and have to be taken out.
// The null pointer makes a second call, such as the destructor's, do nothing.
void Room::Dispose() {
    if (!eventNotifier_) return;
    clear();
    eventNotifier_->JoinRoom.remove(joinRoom_);
    eventNotifier_->JoinMember.remove(joinMember_);
    eventNotifier_->RemoveMember.remove(removeMember_);
    eventNotifier_->Disconnect.remove(disconnect_);
    eventNotifier_ = nullptr;
}

void Room::setup(int maxMember) {
    clear();
    pool_.setup(maxMember, nullptr, [](int slotId) { return std::make_unique<Member>(slotId); });
}

void Room::clear() {
    roomName_.clear();
    isValid_ = false;
    members_.clear();
    pool_.freeAll();
    selfMember_ = nullptr;
}

Member* Room::add(const std::string& userId) {
    if (!isValid_) return nullptr;
    Member* member = pool_.alloc();
    if (member) {
        members_.push_back(member);
    } else {
        // The pool gets nothing back before clear, so an offline place is taken over. With
        // maxMember 2, when A and B join, A leaves and C joins, C gets A's Member object.
        const int empty = findEmptySlot();
        if (empty < 0) return nullptr;
        member = members_[size_t(empty)];
    }
    member->connect(userId);
    return member;
}

void Room::onAddMember(const std::string& userId) {
    Member* member = add(userId);
    if (!member || userId != std::to_string(Configs::UserId())) return;
    // Set after add, because connect resets IsSelf.
    member->IsSelf = true;
    selfMember_ = member;
}

// True means that a room is open, not that the user was found.
bool Room::remove(const std::string& userId) {
    if (!isValid_) return false;
    for (Member* member : members_) member->disconnect(userId);
    return true;
}

int Room::OnlineCount() const { return int(std::ranges::count_if(members_, &Member::IsOnline)); }

Member* Room::findFromActorId(int globalId) const {
    const auto found = std::ranges::find(members_, globalId, &Member::GlobalId);
    return found == members_.end() ? nullptr : *found;
}

Member* Room::findFromUserId(const std::string& userId) const {
    const auto found = std::ranges::find(members_, userId, &Member::UserId);
    return found == members_.end() ? nullptr : *found;
}

int Room::findEmptySlot() const {
    const auto found = std::ranges::find(members_, false, &Member::IsOnline);
    return found == members_.end() ? -1 : int(found - members_.begin());
}

}
