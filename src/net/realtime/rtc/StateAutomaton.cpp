/*
 * Owns the parts behind searching, joining and leaving, and passes each request to the one that
 * does it. setup builds the notifier, the room's context, the connector and the search processor;
 * before that, and after clear, requests return false without calling back.
 */
#include "net/realtime/rtc/StateAutomaton.h"
#include "net/realtime/rtc/RoomConnector.h"
#include "net/realtime/rtc/WebMatchingProcessor.h"

namespace RTC {

// Defined here because the header only declares RoomConnector and WebMatchingProcessor, and
// destroying their unique_ptr needs the complete types.
StateAutomaton::StateAutomaton() = default;
StateAutomaton::~StateAutomaton() { clear(); }

void StateAutomaton::setup(int maxMember) { setup(maxMember, nullptr); }
void StateAutomaton::setup(int maxMember, std::unique_ptr<WebMatchingProcessor> processor) {
    clear();
    // The notifier comes first, as the room and the connector keep hold of it.
    Notifier = std::make_unique<EventNotifier>();
    Context = std::make_shared<ClientContext>(maxMember, *Notifier);
    roomConnector_ = std::make_unique<CompleteRoomConnector>(maxMember, *Notifier);
    webMatchingProcessor_ = processor ? std::move(processor) : std::make_unique<WebMatchingProcessor>();
}

void StateAutomaton::clear() {
    cancel();
    // The room unhooks itself from the notifier, so this has to happen while the notifier is
    // alive. Others may share the context, so it is disposed and not just released.
    if (const auto context = std::exchange(Context, nullptr)) context->Dispose();
    roomConnector_ = nullptr;
    webMatchingProcessor_ = nullptr;
    if (Notifier) Notifier->clear();
}

bool StateAutomaton::close(Answer callback) {
    if (!roomConnector_) return false;
    if (callback) callback(true);
    return true;
}

bool StateAutomaton::search(const std::string& groupName, Found callback) {
    if (!webMatchingProcessor_) return false;
    IsRunning = true;
    return webMatchingProcessor_->process(groupName, [this, callback](const SearchRoomList* rooms) {
        if (callback) callback(rooms);
        IsRunning = false;
    });
}

bool StateAutomaton::join(const SearchRoomList::Parameter& room, Answer callback) {
    if (!roomConnector_) return false;
    IsRunning = true;
    return roomConnector_->joinOrCreate(room, [this, callback](bool isIn) {
        if (callback) callback(isIn);
        IsRunning = false;
    });
}

bool StateAutomaton::leave(std::function<void()> callback) {
    if (!roomConnector_) return false;
    IsRunning = true;
    return roomConnector_->leave([this, callback] {
        if (callback) callback();
        IsRunning = false;
    });
}

void StateAutomaton::cancel() {
    if (!roomConnector_ || !webMatchingProcessor_) return;
    roomConnector_->cancel();
    webMatchingProcessor_->cancel();
}

}
