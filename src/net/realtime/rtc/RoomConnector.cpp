/*
 * Runs a join or a leave as one chain of asynchronous steps and reports the outcome through a
 * callback. A join drops the former connection, connects the socket, enters the room and lets
 * conditionCheck decide; if that says no, it disconnects and answers false. Meanwhile listeners on
 * the notifier keep memberCount_ up to date, which CompleteRoomConnector waits on. IsRunnning
 * admits one operation at a time.
 */
#include "net/realtime/rtc/RoomConnector.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "net/realtime/WebSocketServer.h"
#include "net/realtime/ZrqWebSocket3.h"

namespace RTC {

using engine::Stream;
using engine::Unit;
using WebSocket = Singleton<Trevok::ZrqWebSocket::ZrqWebSocket3>;

// --- tasks

// Calls back once: with the stream's value, or at its end with none.
template <class T>
static void finish(engine::Serial& task, const Stream<T>& stream, std::function<void(std::optional<T>)> callback) {
    // Value and end share one callback, which is taken out before it is called. So the end that
    // follows a value finds nothing left to call.
    const auto once = std::make_shared<std::function<void(std::optional<T>)>>(std::move(callback));
    const auto end = [once](std::optional<T> value) {
        if (const auto call = std::exchange(*once, nullptr)) call(std::move(value));
    };
    engine::track<T>(
        task, stream.finally([end] { end({}); }), [end](const T& value) { end(value); }, [](std::exception_ptr) {});
}

bool RoomConnector::joinOrCreate(const SearchRoomList::Parameter& room, std::function<void(bool)> callback) {
    if (IsRunnning) {
        callback(false);
        return false;
    }
    // Comes before the flag is set, since clear resets IsRunnning and cancels what is left of an
    // earlier task.
    clear();
    IsRunnning = true;
    listen();
    finish<bool>(taskHandle_, connect(room).first(), [this, callback = std::move(callback)](std::optional<bool> isIn) {
        endListening();
        // Reset before the callback, so that a join or leave started from there is not refused.
        IsRunnning = false;
        callback(isIn.value_or(false));
    });
    return true;
}

bool RoomConnector::leave(std::function<void()> callback) {
    if (IsRunnning || !IsConnect) {
        callback();
        return !IsRunnning;
    }
    IsRunnning = true;
    finish<Unit>(taskHandle_, disconnect().first(), [this, callback = std::move(callback)](std::optional<Unit>) {
        IsRunnning = IsConnect = false;
        callback();
    });
    return true;
}

void RoomConnector::cancel() { taskHandle_.dispose(); }

void RoomConnector::clear() {
    IsRunnning = IsConnect = false;
    memberCount_ = 0;
    cancel();
}

// --- joining, step by step

Stream<Unit> RoomConnector::disconnect() {
    // Deferred, so that the socket's state is read when this step's turn comes, not when the chain
    // is built. Without a connection it still yields a value, because an empty stream would stop
    // the steps after it.
    return Stream<Unit>::defer([] {
        if (!WebSocket::Valid() || !WebSocket::Instance()->IsConnected()) return Stream<Unit>::value({});
        return WebSocket::Instance()->IsInRoom() ? WebSocket::Instance()->leaveRoom()
                                                 : WebSocket::Instance()->disconnect();
    });
}

Stream<bool> RoomConnector::connect(const SearchRoomList::Parameter& room) {
    return disconnect()
        .flatMap([this](Unit) { return connectSocket(); })
        .flatMap([this, room](Unit) {
            // Must be set before the room is joined: until then count ignores members, and the
            // Disconnect handler doesn't cancel.
            IsConnect = true;
            return joinRoom(room.Name, room.Id);
        })
        .flatMap([this](Unit) { return conditionCheck(); })
        .flatMap([this](bool isReady) {
            if (isReady) return Stream<bool>::value(true);
            return disconnect().map([](Unit) { return false; });
        });
}

Stream<Unit> RoomConnector::connectSocket() {
    auto* room = WebSocketServer::Instance();
    // No value comes from this, so the chain ends and joinOrCreate reports false.
    if (!room) return Stream<Unit>::empty();
    room->setup();
    eventNotifier_.setup(); // the last connection may have taken its facade along
    return room->connect().first();
}

Stream<Unit> RoomConnector::joinRoom(const std::string& roomName, int id) {
    memberCount_ = 0;
    return WebSocket::Instance()->joinRoom(roomName, id).doOnValue([this, roomName](Unit) {
        eventNotifier_.onJoinRoom(EventNotifier::NetCommStatus::Ok, roomName);
    });
}

Stream<bool> CompleteRoomConnector::conditionCheck() {
    // The time limit starts once the room is joined, not with connecting. The count is tested
    // again afterwards because time may have ended the wait: with MaxMembers 2 and a count of 1,
    // the result is false.
    const double end = engine::Time::time() + Configs::RtcConnectTimeOut();
    return engine::untilTrue([this, end] { return memberCount_ >= MaxMembers || engine::Time::time() > end; })
        .map([this](Unit) { return memberCount_ >= MaxMembers; });
}

// --- who is there

void RoomConnector::count(int more) {
    if (IsConnect) memberCount_ = std::clamp(memberCount_ + more, 0, MaxMembers);
}

void RoomConnector::listen() {
    joinMember_ = eventNotifier_.JoinMember.add([this](const std::string&) { count(1); });
    removeMember_ = eventNotifier_.RemoveMember.add([this](const std::string&) { count(-1); });
    disconnected_ = eventNotifier_.Disconnect.add([this] {
        if (std::exchange(IsConnect, false)) cancel(); // else it is the one before, which ends for this
    });
}

void RoomConnector::endListening() {
    eventNotifier_.JoinMember.remove(joinMember_);
    eventNotifier_.RemoveMember.remove(removeMember_);
    eventNotifier_.Disconnect.remove(disconnected_);
}

}
