#pragma once
#include "core/containers/ObjectPool.h"
#include "net/realtime/rtc/EventNotifier.h"

namespace RTC {

// A place in a room, and who has it.
struct Member {
    explicit Member(int slotId) : SlotId(slotId) {}

    const int SlotId; // from 0
    std::string UserId;
    int GlobalId = 0;
    bool IsOnline = false, IsSelf = false;
    uint32_t SendCount = 0, RecvCount = 0;
    float LastSendTime = 0, LastRecvTime = 0;

    bool IsHost() const { return GlobalId == 1; }
    void clear();
    void connect(const std::string& uid);
    void disconnect(const std::string& uid);
    void send();
    void receive();
};

// The room as the member protocols see it. Who leaves keeps her place in the list, until somebody needs it.
class Room {
public:
    Room(int maxMember, EventNotifier& notifier);
    ~Room() { Dispose(); }
    Room(const Room&) = delete;
    void Dispose();

    void setup(int maxMember);
    void clear();
    Member* add(const std::string& userId); // null: the room isn't open, or it is full
    bool remove(const std::string& userId);

    bool IsValid() const { return isValid_; }
    const std::string& RoomName() const { return roomName_; }
    Member* SelfMember() const { return selfMember_; }
    const std::vector<Member*>& Members() const { return members_; }
    int MemberCount() const { return int(members_.size()); }
    int MaxMemberCount() const { return pool_.Capacity; }
    int OnlineCount() const;
    Member* Item(int i) const { return i >= 0 && i < MemberCount() ? members_[size_t(i)] : nullptr; }
    Member* findFromActorId(int globalId) const;
    Member* findFromUserId(const std::string& userId) const;
    Member* findHost() const { return findFromActorId(1); }
    int findEmptySlot() const; // -1: none

private:
    void onAddMember(const std::string& userId);

    Container::ObjectPool<Member> pool_;
    std::vector<Member*> members_;
    EventNotifier* eventNotifier_; // null once disposed
    EventNotifier::Event<const std::string&>::Id joinRoom_ = 0, joinMember_ = 0, removeMember_ = 0;
    EventNotifier::Event<>::Id disconnect_ = 0;
    std::string roomName_;
    Member* selfMember_ = nullptr;
    bool isValid_ = false;
};

// One connection and its room.
class ClientContext {
public:
    ClientContext(int maxMember, EventNotifier& notifier) : room_(maxMember, notifier) {}
    Room& RoomData() { return room_; }
    void Dispose() { room_.Dispose(); }

private:
    Room room_;
};

}
