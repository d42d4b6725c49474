#pragma once
#include "base/Value.h"
#include "net/realtime/rtc/Room.h"
#include <functional>
#include <memory>

namespace RTC {

// Rooms that a search has found.
class SearchRoomList {
public:
    struct Parameter {
        std::string Host, Name;
        int Id = 0; // the slot to join with
        base::Value Param;
    };
    void add(Parameter room) { rooms_.push_back(std::move(room)); }
    void clear() { rooms_.clear(); }
    int Count() const { return int(rooms_.size()); }
    const Parameter* Item(int i) const { return i >= 0 && i < Count() ? &rooms_[size_t(i)] : nullptr; }

private:
    std::vector<Parameter> rooms_;
};

// What can be done with rooms. The answer tells whether it is taken on; then it calls back once, however it ends.
class OpeartironInterface {
public:
    using Answer = std::function<void(bool)>;
    using Found = std::function<void(const SearchRoomList*)>; // null: another search is under way
    virtual ~OpeartironInterface() = default;
    virtual bool create(const std::string& roomName, Answer callback) = 0;
    virtual bool close(Answer callback) = 0;
    virtual bool search(const std::string& groupName, Found callback) = 0;
    virtual bool join(const SearchRoomList::Parameter& room, Answer callback) = 0;
    virtual bool leave(std::function<void()> callback) = 0;
    virtual void cancel() = 0;
};

class RoomConnector;
class WebMatchingProcessor;

// Does one of these at a time, and has the room that comes of it. Only Manager uses it, and so none of the game's
// rooms.
class StateAutomaton : public OpeartironInterface {
public:
    StateAutomaton();
    ~StateAutomaton() override;
    void setup(int maxMember);
    void setup(int maxMember, std::unique_ptr<WebMatchingProcessor> processor); // null: the usual one
    void clear();

    bool create(const std::string&, Answer) override { return false; } // rooms are made elsewhere
    bool close(Answer callback) override;
    bool search(const std::string& groupName, Found callback) override;
    bool join(const SearchRoomList::Parameter& room, Answer callback) override;
    bool leave(std::function<void()> callback) override;
    void cancel() override;

    bool IsRunning = false, IsError = false;
    std::shared_ptr<ClientContext> Context;
    std::unique_ptr<EventNotifier> Notifier;

private:
    std::unique_ptr<RoomConnector> roomConnector_;
    std::unique_ptr<WebMatchingProcessor> webMatchingProcessor_;
};

}
