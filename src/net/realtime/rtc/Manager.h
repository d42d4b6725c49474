#pragma once
#include "net/realtime/rtc/StateAutomaton.h"
#include <deque>

namespace RTC {

// Takes what is asked of the room layer, one thing after the other. The game's rooms go through WebSocketServer
// instead: BattleRoomController holds a manager and asks it for nothing, so only developers' pages and tests use this.
class Manager : public OpeartironInterface {
public:
    static constexpr int MAX_REQUEST_COUNT = 64;

    explicit Manager(std::shared_ptr<StateAutomaton> automaton) { setup(std::move(automaton)); }
    ~Manager() override;
    void setup(std::shared_ptr<StateAutomaton> automaton);
    void Dispose(); // also the connection

    // False: too much waits already.
    bool create(const std::string& roomName, Answer callback) override;
    bool close(Answer callback) override;
    bool search(const std::string& groupName, Found callback) override;
    bool join(const SearchRoomList::Parameter& room, Answer callback) override;
    bool leave(std::function<void()> callback) override; // drops all that waits
    void cancel() override;

    void clearAllRequest();
    void update(); // each frame
    const std::shared_ptr<StateAutomaton>& State() const { return state_; }

private:
    bool queue(std::function<void(StateAutomaton&)> request);

    std::shared_ptr<StateAutomaton> state_; // null once disposed
    std::deque<std::function<void(StateAutomaton&)>> requests_;
};

}
