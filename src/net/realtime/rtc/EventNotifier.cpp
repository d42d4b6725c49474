/*
 * Passes the connection's streams on as events and filters out repeats. `setup` subscribes to the
 * connection, each stream leads to one of the handlers, and two lists remember which members were
 * already announced. A newly opened socket empties these lists, while `clear` cuts off both the
 * connection and the listeners.
 */
#include "net/realtime/rtc/EventNotifier.h"
#include "core/Singleton.h"
#include "net/realtime/ZrqWebSocket3.h"

namespace RTC {

using Facade = Trevok::ZrqWebSocket::ZrqWebSocket3;

void EventNotifier::clear() {
    JoinRoom.clear();
    CloseRoom.clear();
    JoinMember.clear();
    AddMember.clear();
    RemoveMember.clear();
    Disconnect.clear();
    registHandle_.clear();
    onOpen();
}

void EventNotifier::setup() {
    // Without this a second `setup` would hear everything twice.
    registHandle_.clear();
    onOpen();
    Facade& facade = *Singleton<Facade>::Instance();
    const auto listen = [this]<class T>(engine::Stream<T> events, std::function<void(const T&)> hear) {
        // The second function is empty: an error in a stream is dropped here and reaches no
        // listener.
        registHandle_.add(events.subscribe(std::move(hear), [](std::exception_ptr) {}));
    };
    using Ok = NetCommStatus;
    // The braces keep the lambda out of template deduction, so `T` comes from the stream alone; a
    // bare lambda wouldn't compile.
    listen(facade.OnSocketOpenAsObservable(), {[this](const engine::Unit&) { onOpen(); }});
    listen(facade.OnJoinRoomAsObservable(), {[this](const std::string& id) { onJoinRoom(Ok::Ok, id); }});
    listen(facade.OnJoinMemberAsObservable(), {[this](const Facade::Member& m) { onJoinMember(Ok::Ok, m.Id); }});
    listen(facade.OnAddMemberAsObservable(), {[this](const Facade::Member& m) { onAddMember(Ok::Ok, m.Id); }});
    listen(facade.OnRemoveMemberAsObservable(), {[this](const Facade::Member& m) { onRemoveMember(m.Id); }});
    listen(facade.OnDisconnectAsObservable(), {[this](const engine::Unit&) { Disconnect(); }});
}

// On a new connection members are announced afresh, even those known from the one before.
void EventNotifier::onOpen() {
    joined_.clear();
    added_.clear();
}

void EventNotifier::onJoinRoom(NetCommStatus status, const std::string& roomName) {
    if (status != NetCommStatus::Ng) JoinRoom(roomName);
}

void EventNotifier::onCloseRoom(NetCommStatus status) {
    if (status != NetCommStatus::Ng) CloseRoom();
}

static void tellOnce(std::vector<std::string>& known, const EventNotifier::Event<const std::string&>& event,
                     EventNotifier::NetCommStatus status, const std::string& userId) {
    // With no listener the id isn't noted either, so a later report of the same member still gets
    // through.
    if (status == EventNotifier::NetCommStatus::Ng || event.empty()) return;
    if (std::ranges::find(known, userId) != known.end()) return;
    // Noted before the call, so that a repeat arriving while the listeners run is dropped.
    known.push_back(userId);
    event(userId);
}

void EventNotifier::onJoinMember(NetCommStatus status, const std::string& userId) {
    tellOnce(joined_, JoinMember, status, userId);
}
void EventNotifier::onAddMember(NetCommStatus status, const std::string& userId) {
    tellOnce(added_, AddMember, status, userId);
}

void EventNotifier::onRemoveMember(const std::string& userId) {
    if (RemoveMember.empty()) return;
    RemoveMember(userId);
    // Forgotten, so that a member who comes back is announced again.
    std::erase(joined_, userId);
    std::erase(added_, userId);
}

}
