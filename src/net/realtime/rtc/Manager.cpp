/*
 * Lines up requests to the room layer and hands them to the automaton one at a time. Each public
 * call packs its arguments into a function and queues it, and `update` starts the oldest once the
 * automaton is idle. Answers therefore come through the callbacks, not through the returned bool.
 */
#include "net/realtime/rtc/Manager.h"
#include "core/Singleton.h"
#include "net/realtime/ZrqWebSocket3.h"

namespace RTC {

Manager::~Manager() {
    if (state_) state_->clear();
}

void Manager::setup(std::shared_ptr<StateAutomaton> automaton) {
    state_ = std::move(automaton);
    requests_.clear();
}

void Manager::Dispose() {
    // Taken away before it is cleared: a request made by a callback meanwhile finds no automaton
    // and is dropped.
    if (const auto state = std::exchange(state_, nullptr)) state->clear();
    requests_.clear();
    using Facade = Singleton<Trevok::ZrqWebSocket::ZrqWebSocket3>;
    if (!Facade::Valid()) return;
    Facade::Instance()->Dispose();
    Facade::clear();
}

bool Manager::queue(std::function<void(StateAutomaton&)> request) {
    // The callback of such a request is not called, despite the true.
    if (!state_) return true; // nobody is left who could do it
    if (requests_.size() >= MAX_REQUEST_COUNT) return false;
    requests_.push_back(std::move(request));
    return true;
}

bool Manager::create(const std::string& roomName, Answer callback) {
    // The arguments are copied, as the function runs in a later call of `update`.
    return queue([roomName, callback](StateAutomaton& state) { state.create(roomName, callback); });
}
bool Manager::close(Answer callback) {
    return queue([callback](StateAutomaton& state) { state.close(callback); });
}
bool Manager::search(const std::string& groupName, Found callback) {
    return queue([groupName, callback](StateAutomaton& state) { state.search(groupName, callback); });
}
bool Manager::join(const SearchRoomList::Parameter& room, Answer callback) {
    return queue([room, callback](StateAutomaton& state) { state.join(room, callback); });
}
bool Manager::leave(std::function<void()> callback) {
    // Empties the queue first, so this request is next in line and can't be refused for lack of
    // room.
    clearAllRequest();
    return queue([callback](StateAutomaton& state) { state.leave(callback); });
}

void Manager::cancel() {
    if (state_) state_->cancel();
}

void Manager::clearAllRequest() {
    cancel();
    requests_.clear();
}

void Manager::update() {
    // Holds the automaton for the length of the call, even if the request disposes of this
    // manager.
    const auto state = state_;
    if (!state || state->IsRunning || requests_.empty()) return;
    // After an error the waiting requests are dropped without their callbacks being called.
    if (state->IsError) return clearAllRequest();
    const auto request = std::move(requests_.front());
    // Removed before it runs, since the request may itself queue others or clear the queue.
    requests_.pop_front();
    request(*state);
}

}
