/*
 * Puts together what a match needs, from the automaton and its manager to a socket with four
 * protocols on it, and offers it as one object. `join` searches a group and enters the first room
 * found, which also sets the counter that the later syncs use. `update` has to be called
 * regularly, since it starts the queued requests.
 */
#include "net/realtime/rtc/PvPMatchingUtility.h"
#include "net/realtime/rtc/WebMatchingProcessor.h"

namespace Common::Network {

PvPMatchingUtility::PvPMatchingUtility(std::unique_ptr<RTC::WebMatchingProcessor> processor)
    : stateAutomaton_(std::make_shared<RTC::StateAutomaton>()),
      manger_(std::make_unique<RTC::Manager>(stateAutomaton_)) {
    // The order matters: the socket is made from the automaton's context, and the protocols from
    // the socket.
    stateAutomaton_->setup(MAX_MEMBER_COUNT, std::move(processor));
    socket_ = RTC::Socket::create(stateAutomaton_->Context);
    socket_->open(NETWORK_PORT);
    timeSyncProtocol_ = std::make_unique<TimeSyncProtocol>(*socket_);
    stateSyncProtocol_ = std::make_unique<SyncStateProtocol>(*socket_, 0);
    battleMainProtocol_ = std::make_unique<BattleMainProtocol>(*socket_);
    appErrorProtocol_ = std::make_unique<AppErrorProtocol>(*stateAutomaton_->Notifier, *socket_);
}

void PvPMatchingUtility::Dispose() {
    // A null automaton marks the object as disposed, so a second call does nothing.
    if (!stateAutomaton_) return;
    // The protocols go first, while the room they look into still exists.
    timeSyncProtocol_->Dispose();
    stateSyncProtocol_->Dispose();
    battleMainProtocol_->Dispose();
    appErrorProtocol_->Dispose();
    stateAutomaton_ = nullptr;
    // The member is null before the manager is disposed of, so a callback that asks for a join
    // meanwhile gets false.
    std::exchange(manger_, nullptr)->Dispose();
}

void PvPMatchingUtility::update() {
    if (manger_) manger_->update();
}

void PvPMatchingUtility::join(const std::string& groupName, std::function<void(bool)> callback) {
    if (!manger_) return callback(false);
    manger_->search(groupName, [this, callback](const RTC::SearchRoomList* rooms) { joinRoom(rooms, callback); });
}

void PvPMatchingUtility::joinRoom(const RTC::SearchRoomList* rooms, std::function<void(bool)> callback) {
    const auto* room = rooms ? rooms->Item(0) : nullptr;
    // Checked again because the answer comes later, when this object may have been disposed of. No
    // list and an empty one both count as a failure.
    if (!manger_ || !room) return callback(false);
    rand_.Seed(base::hashName(room->Name).value); // the same counter for everybody who joins it
    // Each sync then takes the next number. The sides agree on it only if they make the same calls
    // in the same order, as `syncTime` and `sync` share the counter.
    syncCounter_ = rand_.range(1, 65535);
    manger_->join(*room, std::move(callback));
}

void PvPMatchingUtility::cancel() {
    if (manger_) manger_->cancel();
}

void PvPMatchingUtility::leave(std::function<void()> callback) {
    // With no manager there is nothing to leave, and the callback runs at once. The cast gives
    // both branches the type void.
    manger_ ? void(manger_->leave(std::move(callback))) : callback();
}

bool PvPMatchingUtility::syncTime(std::function<void()> callback) {
    return timeSyncProtocol_->sync(syncCounter_++, std::move(callback));
}

bool PvPMatchingUtility::sync(std::function<void()> callback) {
    return stateSyncProtocol_->sync(syncCounter_++, std::move(callback));
}

engine::Stream<bool> PvPMatchingUtility::sync() {
    return engine::Stream<bool>::create([this](engine::Observer<bool> observer) {
        // Yields true once the sync is done, or false at once if it couldn't start.
        if (!sync([observer] { observer.yield(true); })) observer.yield(false);
        return engine::Subscription();
    });
}

}
