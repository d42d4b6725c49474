/*
 * Declares a connector whose join sequence is fixed in the base class, while subclasses replace
 * single steps. The public calls start and stop one task, and conditionCheck decides whether a
 * joined room is kept.
 */
#pragma once
#include "engine/Stream.h"
#include "net/realtime/rtc/StateAutomaton.h"

namespace RTC {

// Joins a relay's room and leaves it again.
class RoomConnector {
public:
    RoomConnector(int maxMember, EventNotifier& notifier) : MaxMembers(maxMember), eventNotifier_(notifier) {}
    virtual ~RoomConnector() { cancel(); }

    bool joinOrCreate(const SearchRoomList::Parameter& room, std::function<void(bool)> callback);
    bool leave(std::function<void()> callback);
    void cancel();
    void clear();

    int MaxMembers;
    bool IsConnect = false, IsRunnning = false;

protected:
    virtual engine::Stream<engine::Unit> connectSocket();
    virtual engine::Stream<engine::Unit> joinRoom(const std::string& roomName, int id);
    // The base class turns down each room, so a usable connector has to override this.
    virtual engine::Stream<bool> conditionCheck() { return engine::Stream<bool>::value(false); }

    int memberCount_ = 0; // since the present join began

private:
    engine::Stream<engine::Unit> disconnect();
    engine::Stream<bool> connect(const SearchRoomList::Parameter& room);
    void count(int more);
    void listen();
    void endListening();

    // Held by reference, so the notifier must outlive the connector.
    EventNotifier& eventNotifier_;
    uint64_t joinMember_ = 0, removeMember_ = 0, disconnected_ = 0;
    // Join and leave share this handle, so cancel stops whichever runs.
    engine::Serial taskHandle_;
};

// The room is ready when it is full.
class CompleteRoomConnector : public RoomConnector {
public:
    using RoomConnector::RoomConnector;

protected:
    engine::Stream<bool> conditionCheck() override;
};

}
