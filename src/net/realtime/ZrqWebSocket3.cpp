/*
 * Drives one relay client from connecting through a room to its end, and turns its callbacks into
 * streams. connect creates a client, wires its events and steps it with each update; createRoom
 * and joinRoom share enter, which announces the members and starts the room ping. isConnected_ and
 * isInRoom_ decide which calls are refused, and isFallbacked_ whether packets go by UDP or RPC.
 * members_ is indexed by slot, with empty places kept in it. The endings meet in _disconnect,
 * which can run repeatedly and leaves the object ready for another connect, while Dispose also
 * completes the streams.
 */
#include "net/realtime/ZrqWebSocket3.h"
#include "base/Convert.h"
#include "base/DateTime.h"
#include "base/Log.h"
#include "engine/machine/Device.h"
#include "net/realtime/Command.h"
#include "net/realtime/relay/Client.h"
#include "net/realtime/relay/Logger.h"

namespace Trevok::ZrqWebSocket {

using namespace Vell::Protocol;
using engine::Observer;
using Unit = engine::Unit;

// send marks its packets with this number and hearResponse ignores all others, so both have to use
// the same one.
constexpr int16_t RelayCommand = 200;

static std::exception_ptr errorOf(const std::string& text) { return std::make_exception_ptr(std::runtime_error(text)); }

// --- its log

static void log(const std::string& text) {
    if (ZrqWebSocket3::IsLogging()) base::log(text);
}

void ZrqWebSocket3::IsLogging(bool value) {
    // The library's logger is switched along with the flag, so the two do not drift apart.
    value ? Vell::Library::Logger::Enable() : Vell::Library::Logger::Disable();
    isLogging_g = value;
}

// --- refusals

void ZrqWebSocket3::refuseOn(const std::string& text) { error_.next(errorOf(text)); }

template <class T>
engine::Stream<T> ZrqWebSocket3::refuse(const std::string& text, auto&... alsoFailed) {
    // The error goes to error_ and to each stream passed along. The returned stream is empty: its
    // subscriber gets neither a value nor this error.
    const std::exception_ptr error = errorOf(text);
    error_.next(error);
    (alsoFailed.fail(error), ...);
    return Stream<T>::empty();
}

// --- the connection

ZrqWebSocket3::~ZrqWebSocket3() { _disconnect(); }

void ZrqWebSocket3::Dispose() {
    if (isConnected_ && isLogging_g) base::logWarning("websocket強制切断");
    // Disconnecting comes before the streams are completed, so that listeners still hear of the
    // end which the client reports from inside Disconnect.
    _disconnect();
    open_.complete();
    close_.complete();
    error_.complete();
    offline_.complete();
    receive_.complete();
    chat_.complete();
    symbolChat_.complete();
    joinRoom_.complete();
    leaveRoom_.complete();
    joinMember_.complete();
    addMember_.complete();
    removeMember_.complete();
    brokenRoom_.complete();
    disconnect_.complete();
    fallback_.complete();
}

void ZrqWebSocket3::setup(Address address) {
    address_ = std::move(address);
    // Applies the present setting to the library's logger again.
    IsLogging(isLogging_g);
}

void ZrqWebSocket3::connect(Address address) {
    if (isConnected_) return refuseOn("vell already connected.");
    setup(std::move(address));
    // Missing login data is reported twice on purpose: open_ for whoever waits for the connection,
    // error_ for general listeners.
    if (address_.userId.empty() || address_.rpcHost.empty() || address_.udpHost.empty()) {
        failToOpen("vell dont connected.");
        return refuseOn("vell dont connected.");
    }
    _connect();
}

engine::Stream<Unit> ZrqWebSocket3::connectAsObservable(Address address) {
    Stream<Unit> open = open_; // before it can fail
    connect(std::move(address));
    return open;
}

void ZrqWebSocket3::_connect() {
    // Drops what an earlier attempt has left: its subscriptions, client, members and flags.
    _disconnect();
    // The local pointer keeps the client alive to the end of this function, even if an event
    // during Connect makes _disconnect clear client_.
    const auto client = client_ = std::make_shared<Vell::Client>(address_.userId);
    // Held as long as the connection; _disconnect lets it go.
    pace_ = engine::Pace::keepRealTime();
    // Must come before wire, which uses CommandManager::Sync.
    CommandManager::Setup(client);
    wire(client);
    connection_.add(engine::everyUpdate().subscribe([this](Unit) { step(); }));
    connection_.add(engine::onAppQuit().subscribe([this](Unit) { _disconnect(); }));
    // The handler holds the client weakly, so it neither keeps it alive nor touches it after its
    // end.
    connection_.add(engine::onAppPause().subscribe([weak = std::weak_ptr(client)](bool isPaused) {
        if (const auto paused = weak.lock()) isPaused ? paused->PauseHeartbeat() : paused->ResumeHeartbeat();
    }));
    // Set before Connect, so that a failure inside the call already reaches those who wait on
    // open_.
    isOpening_ = true;
    try {
        client->UseEncryption(address_.sid, address_.cipherKey, address_.cipherNonce, address_.macKey, true, false);
        client->Connect(address_.rpcHost, address_.rpcPort, address_.udpHost, address_.udpPort, 0, 0);
    } catch (const std::exception& error) { // keys that are none
        hearException(error.what());
    }
}

void ZrqWebSocket3::_disconnect() {
    members_.clear();
    // All state is cleared before the client is told to disconnect. Its callback comes back
    // through disconnected into this function, finds client_ null and has nothing left to end.
    isInRoom_ = isConnected_ = isFallbacked_ = isHostUser_ = isOpening_ = false;
    connection_.clear();
    pace_ = nullptr;
    if (const auto client = std::exchange(client_, nullptr)) {
        client->Disconnect(); // it tells of its end in here
        if (!client_) {       // else somebody has connected anew for that
            // These are global, so they may only be cleared while no newer client is using them.
            CommandManager::Sync = nullptr;
            Command::SetClient(nullptr);
            FastCommand::SetClient(nullptr);
        }
    }
    // 0 means that nothing was saved. hearConnect saves the device's setting, say 60; the exchange
    // restores it once, and a second _disconnect finds 0. It is posted to the main thread, as not
    // all client callbacks are moved there first.
    if (const int setting = std::exchange(lastSleepSetting_, 0))
        engine::Dispatcher::postToMain([setting] { engine::device().sleepTimeout = setting; });
}

// What the client tells while it updates is delivered here; an error ends that event only.
void ZrqWebSocket3::step() {
    // An event during Update can run _disconnect and clear client_; the local copy keeps the
    // client alive until Update returns.
    const auto client = client_;
    try {
        if (client) client->Update();
    } catch (...) {
        error_.next(std::current_exception());
    }
}

void ZrqWebSocket3::disconnected() {
    // The flags fall before the listeners are told, so they already see the connection as ended.
    isConnected_ = isInRoom_ = false;
    // Has to be asked before _disconnect, which resets isOpening_.
    if (isOpening_) failToOpen("websocket dont connected.");
    close_.next({});
    disconnect_.next({});
    _disconnect();
}

// Nobody would hear of it otherwise: those who wait for the connection listen to this stream alone.
void ZrqWebSocket3::failToOpen(const std::string& text) {
    // Lowered first, so that whatever listeners do in answer cannot report the same attempt as
    // failed again.
    isOpening_ = false;
    open_.fail(errorOf(text));
}

int64_t ZrqWebSocket3::PingTime() const {
    if (!client_ || !isConnected_) return 0;
    // Measures the path in use: UDP while it is available, otherwise RPC.
    const int64_t time = client_->IsUdpAvailable() ? client_->UdpPingTime() : client_->RpcPingTime();
    // Values from 1'000'000 up count as no measurement: 999'999 is returned as it is, 1'000'000 as
    // 0.
    return time >= 1'000'000 ? 0 : time;
}

engine::Stream<Unit> ZrqWebSocket3::disconnect() {
    if (!isConnected_) return Stream<Unit>::empty();
    return Stream<Unit>::defer([self = shared_from_this()] {
        // On a later turn: whoever leaves a room at this moment still waits for the relay's answer to arrive at him.
        return engine::oneFrame()
            .map([self, client = std::weak_ptr(self->client_)](Unit unit) {
                // If somebody has connected anew during that frame, client_ is another one and
                // must not be cut off. The value still goes on, three frames later.
                if (const auto same = client.lock(); same && same == self->client_) self->_disconnect();
                return unit;
            })
            .delayFrames(3);
    });
}

// --- what the client tells

std::function<void()> ZrqWebSocket3::onMain(const std::shared_ptr<Vell::Client>& client, std::function<void()> hear) {
    // Wraps a handler so that it runs on the main thread. From another thread it is posted, and
    // runs only if this object and the same client are still there.
    return [this, weak = weak_from_this(), from = std::weak_ptr(client), hear = std::move(hear)] {
        if (!engine::Dispatcher::isMainThread()) {
            engine::Dispatcher::postToMain([weak, from, hear] {
                const auto self = weak.lock();
                const auto client = from.lock();
                if (self && client && self->client_ == client) hear(); // else it belongs to an earlier one
            });
        } else if (!client_ || client_ == from.lock()) {
            hear();
        }
    };
}

void ZrqWebSocket3::wire(const std::shared_ptr<Vell::Client>& client) {
    client->OnConnect.add([this](uint32_t status, bool success) { hearConnect(status, success); });
    client->OnResponse.add([this](uint32_t, uint32_t command, bool success, const base::Bytes& payload) {
        hearResponse(command, success, payload);
    });
    Sync& sync = *CommandManager::Sync;
    sync.OnPacketData.add(
        [this](const PacketData& packet, int) { hearData(packet.Uid, packet.TargetUid, packet.Type, packet.Data); });
    sync.OnJoinRoomSync.add([this](const JoinRoomSync& sync, int) { hearJoin(sync); });
    sync.OnLeaveRoomSync.add([this](const LeaveRoomSync& sync, int) { hearLeave(sync); });
    sync.OnLeaveRoom.add([this](const PushData& push) {
        log("OnLeaveRoom:" + push.Uid);
        // A leave can be told both here and through OnLeaveRoomSync. The first one empties the
        // place, so the second finds nobody and announces nothing.
        if (const Member gone = removeMember(push.Uid); gone.Slot >= 1) removeMember_.next(gone);
    });
    sync.OnChatSync.add([this](const ChatSync& sync, int) {
        log("OnChatSync:" + sync.Uid);
        // slotOf gives 0 for strangers and outside of a room, and such messages are dropped.
        if (const int slot = slotOf(sync.Uid)) chat_.next({slot, sync.Uid, engine::device().now().clock, sync.Message});
    });
    sync.OnSymbolchatSync.add([this](const SymbolchatSync& sync, int) {
        log("OnSymbolChatSync:" + sync.Uid);
        if (const int slot = slotOf(sync.Uid))
            symbolChat_.next({slot, sync.Uid, engine::device().now().clock, sync.MessageHash});
    });

    client->OnDisconnectedFromServer.add(onMain(client, [this] {
        log("OnDisconnectedFromServer");
        disconnected();
    }));
    client->OnDisconnect.add(onMain(client, [this] {
        log("OnDisconnect");
        disconnected();
    }));
    client->OnOffline.add(onMain(client, [this] {
        log("OnOffline");
        offline_.next({});
    }));
    client->OnException.add(
        [this, from = std::weak_ptr(client)](const std::string& protocol, const std::string& what, int code) {
            const std::string text = "OnException:" + protocol + ":" + what + " code:" + std::to_string(code);
            // The wrapper is made per event, because the text differs each time. Once the client
            // is gone its exceptions are ignored.
            if (const auto client = from.lock()) onMain(client, [this, text] { hearException(text); })();
        });
    client->OnGenericResponseError.add([this](uint32_t status, const std::string& what) {
        log("OnGenericResponseError:" + what + " status:" + std::to_string(status));
        error_.fail(errorOf(what));
        // Must precede _disconnect, which lowers isOpening_; the waiting caller would otherwise
        // hear nothing.
        if (isOpening_) failToOpen(what);
        _disconnect();
    });
    client->OnFallback.add(onMain(client, [this] {
        log("OnFallback");
        // Here the client fell back by itself, so the room's other members have to be asked to
        // follow; a forced fallback skips that request.
        hearFallback(false);
    }));
    client->OnForcedFallback.add([this] {
        log("OnForcedFallback");
        hearFallback(true);
    });
}

void ZrqWebSocket3::hearConnect(uint32_t status, bool success) {
    log("OnConnect:" + std::to_string(status));
    // Both must hold: a status of 2 is a failure even when success is set.
    if (status <= 1 && success) {
        // The former setting is kept for _disconnect to put back.
        lastSleepSetting_ = std::exchange(engine::device().sleepTimeout, -1);
        // Set before open_ tells its listeners, so that one who creates a room right away is not
        // refused.
        isConnected_ = true;
        isOpening_ = false;
        open_.next({});
        return;
    }
    // Cleaned up before the failure is told, so a listener may connect again at once without this
    // call ending the new attempt.
    _disconnect();
    const std::exception_ptr error = errorOf("websocket dont connected.: " + std::to_string(status));
    open_.fail(error);
    error_.next(error);
}

void ZrqWebSocket3::hearException(const std::string& text) {
    log(text);
    error_.fail(errorOf(text));
    // As with a response error, the waiting caller is told before _disconnect forgets that the
    // connection was opening.
    if (isOpening_) failToOpen(text);
    _disconnect();
}

void ZrqWebSocket3::hearResponse(uint32_t command, bool success, const base::Bytes& payload) {
    if (command != uint32_t(RelayCommand)) return;
    if (success) {
        // A successful response with this command carries a player's packet, and takes the same
        // way as one from OnPacketData.
        const RelayPacket packet = RelayPacket::unpack(payload);
        return hearData(packet.Uid, packet.TargetUid, packet.Type, packet.Data);
    }
    const std::string text = "command faild:" + std::to_string(command);
    if (isLogging_g) base::logWarning(text);
    open_.fail(errorOf(text));
    refuseOn(text);
}

void ZrqWebSocket3::hearData(const std::string& uid, const std::string& target, uint32_t type,
                             const base::Bytes& data) {
    // Drops the player's own packets and those meant for somebody else. For user "8", target "7"
    // is ignored, while "8" or an empty target is delivered.
    if (uid != address_.userId && (target.empty() || target == address_.userId)) receive_.next({uid, int(type), data});
}

void ZrqWebSocket3::hearJoin(const JoinRoomSync& sync) {
    log("OnJoinRoomSync:" + sync.Uid + ":" + std::to_string(sync.SlotNumber));
    // A newcomer is never marked as owner here; createRoom and addMembers do that for the host.
    // With a slot below 1 the member comes back empty and is still announced, so listeners check
    // IsValid().
    const Member member = addMember(false, sync.Uid, sync.SlotNumber);
    addMember_.next(member);
    joinMember_.next(member);
    // The newcomer was not there when the room fell back, so the host asks for the members again.
    if (isFallbacked_ && isHostUser_ && client_) client_->FallbackRoomMembers(roomKey_);
}

void ZrqWebSocket3::hearLeave(const LeaveRoomSync& sync) {
    log("OnLeaveRoomSync:" + sync.Uid);
    const Member gone = removeMember(sync.Uid);
    if (gone.Slot < 1) return;
    // Worked out before the listeners run: one of them may disconnect, which resets isHostUser_
    // and would change the answer.
    const bool isBroken = gone.IsOwner && !isHostUser_;
    removeMember_.next(gone);
    if (isBroken) brokenRoom_.next({});
}

void ZrqWebSocket3::hearFallback(bool isForced) {
    // Only the first fallback of a connection counts. Outside of a room the flag is still set, so
    // later packets go by RPC, but nobody is told.
    const bool isFirst = !std::exchange(isFallbacked_, true);
    if (!isFirst || roomId_.empty()) return;
    if (!isForced && client_) {
        log("call FallbackRoomMembers");
        client_->FallbackRoomMembers(roomKey_);
    }
    fallback_.next({});
}

int ZrqWebSocket3::slotOf(const std::string& uid) const {
    // 0 stands for no slot. The max below turns the -1 of an empty place into 0 as well.
    if (!isConnected_ || !isInRoom_) return 0;
    for (const Member& member : members_)
        if (member.Id == uid) return std::max(0, member.Slot);
    return 0;
}

// --- the members

RoomMember ZrqWebSocket3::addMember(bool isOwner, const std::string& uid, int slot) {
    if (slot <= 0) {
        if (isLogging_g) base::logError("invalid member slot:" + std::to_string(slot));
        return {};
    }
    // The index is slot - 1, and gaps are filled with empty places. Slot 3 in an empty list makes
    // three entries, the first two with slot -1. An entry already in the slot is overwritten.
    if (size_t(slot) > members_.size()) members_.resize(size_t(slot), {false, "", -1});
    return members_[size_t(slot) - 1] = {isOwner, uid, slot};
}

void ZrqWebSocket3::addMembers(const std::vector<std::string>& uids, base::ByteView slots) {
    // Ids and slots belong together by position; if the lengths differ no pairing can be relied
    // on, and none is added.
    if (uids.size() != slots.size()) {
        if (isLogging_g)
            base::logError("different array size:" + std::to_string(uids.size()) + " : " +
                           std::to_string(slots.size()));
        return;
    }
    std::vector<std::pair<int, std::string>> sorted;
    // Ids {b, a} with slots {2, 1} become (1, a), (2, b), and a is marked as owner. The sort is
    // stable, so of two ids for one slot the later one stays.
    for (size_t i = 0; i < uids.size(); ++i) sorted.emplace_back(slots[i], uids[i]);
    std::ranges::stable_sort(sorted, {}, &std::pair<int, std::string>::first);
    for (const auto& [slot, uid] : sorted) addMember(slot == Member::HOST_SLOT_ID, uid, slot);
}

RoomMember ZrqWebSocket3::removeMember(const std::string& uid) {
    const auto found = std::ranges::find(members_, uid, &Member::Id);
    // An unknown id becomes slot 0, which the overload below answers with an empty member; index 2
    // becomes slot 3.
    return removeMember(found == members_.end() ? 0 : int(found - members_.begin()) + 1);
}

RoomMember ZrqWebSocket3::removeMember(int slot) {
    if (slot < 1) {
        if (isLogging_g) base::logError("invalid member slot:" + std::to_string(slot));
        return {};
    }
    Member gone;
    // An empty place is left behind instead of erasing, so the others keep their index. A vacant
    // slot returns -1 and one past the end returns 0; callers take anything below 1 as nobody.
    if (size_t(slot) <= members_.size()) gone = std::exchange(members_[size_t(slot) - 1], {false, "", -1});
    if (gone.Slot != slot) base::logError("invalid member remove:" + std::to_string(slot));
    return gone;
}

engine::Stream<Unit> ZrqWebSocket3::notifyRoomJoindMembers() {
    if (!isConnected_ || !isInRoom_) return refuse<Unit>("websocket dont connected.");
    return Stream<Unit>::create([self = shared_from_this()](Observer<Unit> observer) {
        // Works on a copy, because listeners may change members_ while they are told.
        for (const Member& member : std::vector(self->members_)) {
            if (member.Slot < 1) continue;
            self->joinMember_.next(member);
            // joinMember_ hears of everybody including the player, addMember_ only of the others.
            if (member.Id != self->address_.userId) self->addMember_.next(member);
        }
        observer.yield({});
        return engine::Subscription();
    });
}

engine::Stream<std::vector<RoomMember>> ZrqWebSocket3::getRoomMembers() {
    if (!isConnected_ || !isInRoom_) return refuse<std::vector<Member>>("websocket dont connected.");
    std::vector<Member> list;
    for (const Member& member : members_) {
        log("mem:ow:" + base::toText(member.IsOwner) + " id:" + member.Id + " sl:" + std::to_string(member.Slot));
        // Empty places are left out, so positions in the returned list no longer match slots.
        if (member.IsValid()) list.push_back(member);
    }
    return Stream<std::vector<Member>>::value(std::move(list));
}

// --- the room

engine::Stream<Unit> ZrqWebSocket3::createRoom(const std::string& roomId, int maxMember) {
    if (!isConnected_) return refuse<Unit>("websocket dont connected.", joinRoom_);
    if (isInRoom_) return refuse<Unit>("Users already in the room.", joinRoom_);
    // The cast turns negative numbers into very large ones, so one test refuses both. 254 is the
    // largest that passes, which fits the uint8_t below.
    if (unsigned(maxMember) >= 255)
        return refuse<Unit>("capacity over room members:" + std::to_string(maxMember), joinRoom_);
    // Cleared before the request, so nothing of a former room is left; enter announces roomId_
    // once the relay has answered.
    members_.clear();
    roomId_ = roomId;
    roomKey_.clear();
    return enter(createRoomAsObservable(address_.userId, roomId, uint8_t(maxMember))
                     .map([self = shared_from_this()](const CreateRoomRes& answer) {
                         self->isHostUser_ = true;
                         // The creator enters himself, before enter announces the members.
                         self->addMember(true, self->address_.userId, Member::HOST_SLOT_ID);
                         return answer.RoomKey;
                     }));
}

engine::Stream<Unit> ZrqWebSocket3::joinRoom(const std::string& roomId, int slotId) {
    if (!isConnected_) return refuse<Unit>("websocket dont connected.", joinRoom_);
    if (isInRoom_) return refuse<Unit>("Users already in the room.", joinRoom_);
    members_.clear();
    roomId_ = roomId;
    roomKey_.clear();
    slotId_ = slotId;
    return enter(joinRoomAsObservable(address_.userId, uint8_t(slotId), roomId)
                     .map([self = shared_from_this()](const JoinRoomRes& answer) {
                         // The list has to be filled before enter goes on, as the announcement
                         // reads members_.
                         self->addMembers(answer.Members, answer.Slots);
                         return answer.RoomKey;
                     }));
}

engine::Stream<Unit> ZrqWebSocket3::enter(Stream<std::string> answer) {
    return answer
        .flatMap([self = shared_from_this()](const std::string& key) {
            // Must be set first: notifyRoomJoindMembers refuses outside of a room. Listeners hear
            // of the room before they hear of its members.
            self->isInRoom_ = true;
            self->roomKey_ = key;
            self->joinRoom_.next(self->roomId_);
            return self->notifyRoomJoindMembers();
        })
        .map([self = shared_from_this()](Unit unit) {
            // Starts after the announcements, when roomKey_ is known.
            self->pingRoom();
            return unit;
        });
}

engine::Stream<Unit> ZrqWebSocket3::leaveRoom() {
    if (!isConnected_) return refuse<Unit>("websocket dont connected.", removeMember_, leaveRoom_);
    // Without a room only the connection remains to be ended.
    if (!isInRoom_) return disconnect();
    return leaveRoomAsObservable(address_.userId, uint8_t(slotId_), roomId_)
        .flatMap([self = shared_from_this()](const LeaveRoomRes&) {
            // The room state is cleared before the listeners are told, so they see the room as
            // left. The player's own place is emptied next, and the connection ends after that.
            self->isInRoom_ = false;
            self->roomId_.clear();
            self->roomKey_.clear();
            if (self->removeMember_.exists()) self->removeMember_.next(self->removeMember(self->address_.userId));
            self->leaveRoom_.next({});
            return self->disconnect();
        });
}

engine::Stream<Unit> ZrqWebSocket3::kickUser(const std::string& target) {
    if (!isConnected_ || !isInRoom_ || roomId_.empty()) return refuse<Unit>("websocket dont connected.");
    return kickUserAsObservable(address_.userId, target, roomId_).asUnit();
}

// The relay forgets a room without a word when it has been started anew.
void ZrqWebSocket3::pingRoom() {
    // Holds the object weakly, since a strong pointer in its own subscription would keep it alive.
    const auto ping = [self = weak_from_this()](int64_t) {
        const auto it = self.lock();
        return it ? it->pingAvailableRoomAsObservable(it->address_.userId, it->roomKey_) : Stream<bool>::empty();
    };
    // Kept in connection_, so _disconnect also stops the ping.
    connection_.add(engine::interval(ROOM_PING_INTERVAL, ROOM_PING_INTERVAL, engine::Clock::Unscaled)
                        .flatMap(ping)
                        .subscribe(
                            [this](bool isThere) {
                                log(isThere ? "room is available!" : "room is not available...");
                                // A missing room and a failed ping are both treated as the end of
                                // the connection.
                                if (!isThere) disconnected();
                            },
                            [this](std::exception_ptr) { disconnected(); }));
}

// --- sending

void ZrqWebSocket3::send(const std::string& target, int type, base::ByteView raw) {
    if (!isConnected_ || !isInRoom_) return refuseOn("websocket dont connected.");
    RelayPacket packet;
    // Receivers sort packets by these two ids in hearData.
    packet.Uid = address_.userId;
    packet.TargetUid = target;
    packet.RoomKey = roomKey_;
    packet.Type = uint32_t(type);
    packet.Data.assign(raw.begin(), raw.end());
    // After a fallback UDP is no longer used, and the same packet goes by RPC.
    if (isFallbacked_)
        client_->RpcSend(RelayCommand, packet.Pack());
    else
        client_->UdpSend(RelayCommand, packet.Pack());
}

engine::Stream<Unit> ZrqWebSocket3::sendReliable(const std::string& target, int type, base::Bytes raw) {
    if (!isConnected_ || !isInRoom_) return refuse<Unit>("websocket dont connected.");
    // Sent as a request with an answer, so the caller learns of failure; send gives no such sign.
    return relayPacketAsObservable(address_.userId, roomKey_, uint32_t(type), target, std::move(raw)).asUnit();
}

// The player reads her own words at once, and others once the relay has them.
engine::Stream<Unit> ZrqWebSocket3::sendChat(const std::string& msg) {
    if (!isConnected_ || !isInRoom_) return refuse<Unit>("websocket dont connected.");
    // Nothing is shown or sent until somebody subscribes, and each subscription would do both
    // again.
    return Stream<Unit>::defer([self = shared_from_this(), msg] {
        self->chat_.next({self->slotId_, self->address_.userId, engine::device().now().clock, msg});
        return self->sendChatAsObservable(self->address_.userId, self->roomKey_, msg).asUnit();
    });
}

engine::Stream<Unit> ZrqWebSocket3::sendSymbolChat(uint32_t msgId) {
    if (!isConnected_ || !isInRoom_) return refuse<Unit>("websocket dont connected.");
    return Stream<Unit>::defer([self = shared_from_this(), msgId] {
        // Listeners get the symbol before the request is made, just as with text.
        self->symbolChat_.next({self->slotId_, self->address_.userId, engine::device().now().clock, msgId});
        return self->sendSymbolchatAsObservable(self->address_.userId, self->roomKey_, msgId).asUnit();
    });
}

void ZrqWebSocket3::forceFallback() {
    // Needs a room with a key, and does nothing after a fallback. isFallbacked_ is not set here
    // but in hearFallback, when the client reports it.
    if (!isConnected_ || !isInRoom_ || isFallbacked_ || roomKey_.empty()) return;
    client_->ForceFallback();
    log("forceFallback");
}

// --- single requests

// Sent with each subscription, and answered once.
template <class Reply>
static engine::Stream<Reply> ask(const char* name, std::function<ResponsePtr<Reply>()> issue) {
    return engine::Stream<Reply>::create([name, issue = std::move(issue)](Observer<Reply> observer) {
        // A request that cannot be issued reaches the observer as an error instead of being thrown
        // at the subscriber.
        try {
            const ResponsePtr<Reply> response = issue();
            // A bare pointer, because a shared one inside the response's own handler would keep
            // the response alive in a circle.
            response->OnFinished([observer, name, it = response.get()] { // which is alive while it calls
                // Success without data counts as a failure, since there is nothing to yield.
                if (it->Success && it->Data) return observer.yield(*it->Data);
                observer.fail(errorOf(std::string("Command.") + name + " error:status:" + std::to_string(it->Status) +
                                      " timeout:" + base::toText(it->Timeout)));
            });
        } catch (...) {
            observer.fail(std::current_exception());
        }
        // Empty, so unsubscribing does not call back a request already sent.
        return engine::Subscription();
    });
}

engine::Stream<CreateRoomRes> ZrqWebSocket3::createRoomAsObservable(std::string uid, std::string roomId, uint8_t most) {
    // The arguments are captured by value, as the request is issued later and perhaps more than
    // once.
    return ask<CreateRoomRes>("CreateRoom", [=] { return Command::CreateRoom(uid, roomId, most); });
}
engine::Stream<JoinRoomRes> ZrqWebSocket3::joinRoomAsObservable(std::string uid, uint8_t slot, std::string roomId) {
    return ask<JoinRoomRes>("JoinRoom", [=] { return Command::JoinRoom(uid, slot, roomId); });
}
engine::Stream<LeaveRoomRes> ZrqWebSocket3::leaveRoomAsObservable(std::string uid, uint8_t slot, std::string roomId) {
    return ask<LeaveRoomRes>("LeaveRoom", [=] { return Command::LeaveRoom(uid, slot, roomId); });
}
engine::Stream<PacketDataRes> ZrqWebSocket3::relayPacketAsObservable(std::string uid, std::string roomKey,
                                                                     uint32_t type, std::string targetUid,
                                                                     base::Bytes data) {
    return ask<PacketDataRes>("RelayPacket", [=] { return Command::RelayPacket(uid, roomKey, type, targetUid, data); });
}
engine::Stream<SendChatRes> ZrqWebSocket3::sendChatAsObservable(std::string uid, std::string roomKey, std::string msg) {
    return ask<SendChatRes>("SendChat", [=] { return Command::SendChat(uid, roomKey, msg); });
}
engine::Stream<SendSymbolchatRes> ZrqWebSocket3::sendSymbolchatAsObservable(std::string uid, std::string roomKey,
                                                                            uint32_t msgId) {
    return ask<SendSymbolchatRes>("SendSymbolchat", [=] { return Command::SendSymbolchat(uid, roomKey, msgId); });
}
engine::Stream<KickUserRes> ZrqWebSocket3::kickUserAsObservable(std::string uid, std::string targetUid,
                                                                std::string roomId) {
    return ask<KickUserRes>("KickUser", [=] { return Command::KickUser(uid, targetUid, roomId); });
}

engine::Stream<bool> ZrqWebSocket3::pingAvailableRoomAsObservable(std::string uid, std::string roomKey) {
    // Without a key there is no room to ask about. The empty stream neither yields nor fails, so
    // pingRoom does not take it for a lost room.
    if (uid.empty() || roomKey.empty()) return Stream<bool>::empty();
    return Stream<bool>::create([=](Observer<bool> observer) { // the status is the frame's, not the record's
        try {
            const auto response = Command::RoomPing(uid, roomKey);
            response->OnFinished([observer, it = response.get()] {
                // An answer with another status than 1 yields false; only a request that did not
                // succeed is an error.
                if (it->Success) return observer.yield(it->Status == 1);
                observer.fail(errorOf("Command.RoomPing error:status:" + std::to_string(it->Status) +
                                      " timeout:" + base::toText(it->Timeout)));
            });
        } catch (...) {
            observer.fail(std::current_exception());
        }
        return engine::Subscription();
    });
}

}
