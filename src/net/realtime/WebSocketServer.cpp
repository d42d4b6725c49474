/*
 * Keeps the list of room members in step with the relay facade and passes what happens there to
 * the battle and the UI. setup subscribes to the facade's streams; membership events change
 * memberList_ before the Synchronizer2 is told. connect logs in and opens the socket, then
 * createRoom or joinRoom enter a room and adopt its members. Leaving, disconnecting and losing the
 * host lead to release, which disconnects and then resets. isSetup_, isRelease_ and isDisconnect_
 * keep these steps from running twice when they call each other.
 */
#include "net/realtime/WebSocketServer.h"
#include "app/Configs.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Singleton.h"
#include "net/realtime/ObjId.h"
#include "net/realtime/ZrqWebSocket3.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/records/Matching.h"

COMPONENT(WebSocketServer)

using engine::Stream;
using engine::Unit;
using FacadeHolder = Singleton<WebSocketServer::Facade>;

static void ignoreError(std::exception_ptr) {}
static Stream<Unit> atOnce() { return Stream<Unit>::value({}); }

// What the battle has to know.
static void tell(auto&& what) {
    // Room events can arrive while no battle exists, and are then not passed on.
    if (auto* synchronizer = Synchronizer2::Instance()) what(*synchronizer);
}

void WebSocketServer::created() {
    if (!instance_g) instance_g = this;
}

WebSocketServer::Facade* WebSocketServer::Socket() const { return FacadeHolder::InstanceOrNull(); }
bool WebSocketServer::IsConnected() const { return Socket() && Socket()->IsConnected(); }
bool WebSocketServer::IsInRoom() const { return Socket() && Socket()->IsInRoom(); }

// The throw comes from the call itself, not through the returned stream, when connect, createRoom
// or joinRoom run before setup or after disconnect has cleared the holder.
WebSocketServer::Facade& WebSocketServer::facade() const {
    if (!Socket()) throw std::logic_error("Socket is null");
    return *Socket();
}

// --- beginning and end

void WebSocketServer::setup() {
    // A second round of subscriptions would deliver each event twice.
    if (isSetup_) return;
    Facade& socket = *FacadeHolder::Instance();
    // Adapts a stream to a callback without arguments by dropping the event's value. The
    // subscriptions capture a bare this and are kept in disposable_, which reset clears.
    const auto hear = [this]<class T>(Stream<T> events, void (WebSocketServer::*callback)()) {
        disposable_.add(events.subscribe([this, callback](const T&) { (this->*callback)(); }, ignoreError));
    };
    const auto hearMember = [this](Stream<Member> events, void (WebSocketServer::*callback)(const Member&)) {
        disposable_.add(
            events.subscribe([this, callback](const Member& member) { (this->*callback)(member); }, ignoreError));
    };
    hearMember(socket.OnJoinMemberAsObservable(), &WebSocketServer::callbackAddMember);
    hearMember(socket.OnRemoveMemberAsObservable(), &WebSocketServer::callbackRemoveMember);
    hear(socket.OnLeaveRoomAsObservable(), &WebSocketServer::callbackLeaveRoom);
    disposable_.add(socket.OnReceiveAsObservable().subscribe([](const Facade::ReceiveData& received) {
        tell([&](Synchronizer2& battle) { battle.onReceive(received.sender, received.data); });
    }));
    hear(socket.OnSocketCloseAsObservable(), &WebSocketServer::callbackSocketClose);
    hear(socket.OnDisconnectAsObservable(), &WebSocketServer::callbackDisconnect);
    hear(socket.OnBrokenRoomAsObservable(), &WebSocketServer::callbackRoomBroken);
    disposable_.add(socket.OnErrorAsObservable().subscribe([](const std::exception_ptr&) {}, ignoreError));
    // Stays false until reset, which sets it for the next connection.
    disposable_.add(socket.OnFallbackAsObservable().subscribe([this](Unit) { isEnableUdp_ = false; }));
    disposable_.add(socket.OnOfflineAsObservable().subscribe([this](Unit) { isRequestRoomMaintaince_ = true; }));
    isSetup_ = true;
    // Clearing isDisconnect_ also tells a disconnect still under way that the facade is in use
    // again; its isOver then gives false and it leaves the facade alone.
    isRelease_ = isDisconnect_ = isRequestRoomMaintaince_ = false;
}

void WebSocketServer::release() {
    // disconnect ends in callbackDisconnect, which calls release again; isRelease_ stops that
    // second round.
    if (!isSetup_ || isRelease_) return;
    isRelease_ = true;
    // Either outcome leads to reset, or isSetup_ would stay true and the next setup would do
    // nothing. The Ref is checked because destroyed() also calls release, and the answer may come
    // after the component has gone.
    disconnect().subscribe(
        [self = engine::Ref<WebSocketServer>(this)](Unit) { self ? self->reset() : void(); },
        [self = engine::Ref<WebSocketServer>(this)](std::exception_ptr) { self ? self->reset() : void(); });
    callbackUpdateMemberUI_ = nullptr;
}

void WebSocketServer::reset() {
    disposable_.clear();
    isEnableUdp_ = true;
    lobbyId_ = 0;
    roomId_.clear();
    isSetup_ = isRelease_ = false;
}

// --- the connection

int WebSocketServer::chooseAgent(const std::vector<int64_t>& users) {
    // With an empty list min_element gives the end, and its index would lie outside the agents.
    // Otherwise the first of equals wins: {5, 2, 2} gives 1.
    if (users.empty()) throw std::runtime_error("There is no agent of the relay.");
    return int(std::ranges::min_element(users) - users.begin());
}

static auto agentOf(const auto& agents) {
    std::vector<int64_t> users;
    // Filled in the order of the agents, so the chosen index fits both lists. The agent is
    // returned as a copy.
    for (const auto& agent : agents) users.push_back(agent.Users());
    return agents[WebSocketServer::chooseAgent(users)];
}

Stream<Unit> WebSocketServer::connect() {
    if (facade().IsConnected()) return atOnce();
    return WebApi::Caller::api_relay_login({})
        .flatMap([self = engine::Ref<WebSocketServer>(this)](const WebApi::Decoder::Api::Relay::Login& answer) {
            if (answer.ResultCode() != 0) throw std::runtime_error(std::to_string(answer.ResultCode()));
            // The RPC and UDP agents are chosen separately and may be different hosts.
            const auto rpc = agentOf(answer.Result().Agents().Rpc());
            const auto udp = agentOf(answer.Result().Agents().Udp());
            const auto cipher = answer.Result().Cipher();
            // Checked again because the facade can have been cleared while the login was under
            // way.
            if (!self->Socket()) throw std::runtime_error("Socket is null");
            // Missing fields become empty texts; the facade's connect refuses an empty user or
            // host and fails the opening stream.
            return self->Socket()->connectAsObservable({std::to_string(Configs::UserId()), rpc.Host().value_or(""),
                                                        int(rpc.Port()), udp.Host().value_or(""), int(udp.Port()),
                                                        cipher.SessionId().value_or(""), cipher.Key().value_or(""),
                                                        cipher.Nonce().value_or(""), cipher.MacKey().value_or("")});
        })
        .doOnValue([](Unit) { ObjId::userName_g = std::to_string(Configs::UserId()); })
        // Not before the facade goes: clearing calls back whoever waits for the others, and a battle would begin.
        .doOnEnd([] { tell([](Synchronizer2& battle) { battle.clear(); }); });
}

Stream<Unit> WebSocketServer::disconnect() {
    // Also answers at once while an earlier disconnect is running, so release can be called from
    // within it.
    if (isDisconnect_ || !IsConnected()) return atOnce();
    isDisconnect_ = true;
    // It takes some frames. Who has set this up anew meanwhile uses the facade again.
    const auto isOver = [self = engine::Ref<WebSocketServer>(this)] { return !self || self->isDisconnect_; };
    return Socket()
        ->disconnect()
        .doOnError(engine::whileAlive(*this, [this](std::exception_ptr) { isDisconnect_ = false; }))
        .map([self = engine::Ref<WebSocketServer>(this), isOver](Unit unit) {
            // If setup has run again by now, this end belongs to the earlier connection and the
            // battle must not be cleared for it.
            if (!isOver()) return unit;
            if (self) self->callbackDisconnect();
            tell([](Synchronizer2& battle) { battle.clear(); });
            return unit;
        })
        .doOnEnd([self = engine::Ref<WebSocketServer>(this), isOver] {
            if (!isOver()) return;
            // Disposing completes the facade's streams, and clearing the holder makes Socket()
            // null until the next setup. isDisconnect_ falls last, since isOver reads it.
            if (auto* socket = FacadeHolder::InstanceOrNull()) socket->Dispose();
            FacadeHolder::clear();
            if (self) self->isDisconnect_ = false;
        });
}

// --- the room

Stream<Unit> WebSocketServer::createRoom(int64_t lobby, const std::string& room) {
    // Being in a room counts as success, whichever room it is; the arguments are not compared.
    if (facade().IsInRoom()) return atOnce();
    // Deferred, so the facade is looked up and asked only when somebody subscribes.
    return enter(Stream<Unit>::defer([this, room] { return facade().createRoom(room, ROOM_MEMBER_CAPACITY); }), lobby,
                 room);
}

Stream<Unit> WebSocketServer::joinRoom(int64_t lobby, const std::string& room, int slot) {
    if (facade().IsInRoom()) return atOnce();
    return enter(Stream<Unit>::defer([this, room, slot] { return facade().joinRoom(room, slot); }), lobby, room);
}

Stream<Unit> WebSocketServer::enter(Stream<Unit> entering, int64_t lobby, const std::string& room) {
    return entering
        .map([this, lobby, room](Unit unit) {
            // Set only after the relay has let the player in, so a failed entry leaves the former
            // ids as they were.
            lobbyId_ = lobby;
            roomId_ = room;
            // The facade answers from its own list, so the members are adopted before the UI is
            // told to read them.
            facade().getRoomMembers().subscribe([this](const std::vector<Member>& members) { adopt(members); });
            updateMemberUI();
            return unit;
        })
        .bindTo(*this);
}

Stream<Unit> WebSocketServer::leaveRoom() {
    if (!IsConnected()) return atOnce();
    // Connected but in no room: only the connection is left to end.
    if (!IsInRoom()) return disconnect();
    return Stream<Unit>::defer([this] { return facade().leaveRoom(); })
        .map([this](Unit unit) {
            lobbyId_ = 0;
            roomId_.clear();
            // Clears the members, tells the battle and releases, so leaving a room ends the
            // connection too.
            callbackDisconnect();
            return unit;
        })
        .bindTo(*this);
}

Stream<std::vector<WebSocketServer::Member>> WebSocketServer::getRoomMembers(const std::string&) {
    // Outside of a room the answer is an empty list instead of an error, and memberList_ stays as
    // it is.
    if (!facade().IsInRoom()) return Stream<std::vector<Member>>::value({});
    return Stream<std::vector<Member>>::defer([this] { return facade().getRoomMembers(); })
        .doOnValue([this](const std::vector<Member>& members) {
            adopt(members);
            updateMemberUI();
        })
        .bindTo(*this);
}

void WebSocketServer::adopt(std::vector<Member> members) { memberList_ = std::move(members); }

void WebSocketServer::updateMemberUI() const {
    // Called through a copy, so the callback may replace or clear callbackUpdateMemberUI_ while it
    // runs.
    if (const auto update = callbackUpdateMemberUI_) update();
}

void WebSocketServer::send(const std::string& target, int type, base::ByteView raw) {
    // Dropped quietly, whereas the facade's own send would report an error outside of a room.
    if (IsInRoom() && IsConnected()) Socket()->send(target, type, raw);
}

void WebSocketServer::sendReliable(const std::string& target, int type, base::ByteView raw) {
    if (IsInRoom() && IsConnected())
        Socket()->sendReliable(target, type, {raw.begin(), raw.end()}).subscribe({}, ignoreError);
}

// --- what happens in it

void WebSocketServer::callbackAddMember(const Member& member) {
    if (!member.IsValid()) return; // all would wait for nobody
    const int index = getMemberIndex(member.Id);
    // A known member is replaced in place, so an id does not appear twice after a repeated join.
    if (index >= 0)
        memberList_[size_t(index)] = member;
    else
        memberList_.push_back(member);
    tell([&](Synchronizer2& battle) { battle.callbackAddMember(member.Id); });
    updateMemberUI();
}

void WebSocketServer::callbackRemoveMember(const Member& member) {
    if (const int index = getMemberIndex(member.Id); index >= 0) {
        memberList_.erase(memberList_.begin() + index);
        // The room cannot go on without its host, so the list is emptied, the battle is told and
        // the connection ends.
        if (member.Slot == Member::HOST_SLOT_ID) {
            callbackRoomBroken();
            release();
        }
    }
    // The facade can hand on an empty member when a removal found nobody; there is no one to tell
    // the battle about.
    if (member.Id.empty()) return;
    tell([&](Synchronizer2& battle) { battle.callbackRemoveMember(member.Id); });
    updateMemberUI();
}

void WebSocketServer::callbackLeaveRoom() {
    release();
    memberList_.clear();
    tell([](Synchronizer2& battle) { battle.callbackLeaveRoom(); });
    updateMemberUI();
}

void WebSocketServer::callbackSocketClose() {
    // Does not release: when the connection is lost, the facade follows the close event with a
    // disconnect event, and that one does.
    memberList_.clear();
    tell([](Synchronizer2& battle) { battle.callbackSocketClose(); });
}

void WebSocketServer::callbackDisconnect() {
    memberList_.clear();
    tell([](Synchronizer2& battle) { battle.callbackDisconnect(); });
    // Comes last because it can reset at once and drop the subscriptions.
    release();
}

void WebSocketServer::callbackRoomBroken() {
    // Only clears and tells; when the host is removed, callbackRemoveMember does the release
    // itself.
    memberList_.clear();
    tell([](Synchronizer2& battle) { battle.callbackRoomBroken(); });
}

// --- who is where

int WebSocketServer::getMemberIndex(const std::string& uid) const {
    const auto found = std::ranges::find(memberList_, uid, &Member::Id);
    return found == memberList_.end() ? -1 : int(found - memberList_.begin());
}

int WebSocketServer::getMemberIndex(int slot) const {
    const auto found = std::ranges::find(memberList_, slot, &Member::Slot);
    return found == memberList_.end() ? -1 : int(found - memberList_.begin());
}

bool WebSocketServer::isGameHost(const std::string& userName) const {
    const int index = getMemberIndex(userName);
    return index >= 0 && memberList_[size_t(index)].IsOwner;
}

int WebSocketServer::Id2Slot(const std::string& userId) const {
    const int index = getMemberIndex(userId);
    return index >= 0 ? memberList_[size_t(index)].Slot : -1;
}

std::string WebSocketServer::Slot2Id(int roomMemberId) const {
    const int index = getMemberIndex(roomMemberId);
    return index >= 0 ? memberList_[size_t(index)].Id : "";
}

bool WebSocketServer::isExistRoomMember(int slot) const {
    // Without a facade the player alone counts, in the host's slot. Once there is one the list
    // decides, even before it is connected.
    return Socket() ? getMemberIndex(slot) >= 0 : slot == Member::HOST_SLOT_ID;
}

uint32_t WebSocketServer::calcExistMemberFlag() const {
    uint32_t flag = 0;
    // Slot n sets bit n - 1: members in slots 1 and 3 give 1 + 4 = 5. The bounds keep the shift
    // within 32 bits.
    for (const Member& member : memberList_)
        if (member.Slot > 0 && member.Slot <= 32) flag |= 1u << (member.Slot - 1);
    return flag;
}

bool WebSocketServer::IsExistRoomMemberFlag(uint32_t flag, int slot) const {
    // The flag may be older than the list, so both must agree. With flag 5, slot 3 gives 5 >> 2 &
    // 1 = 1 and slot 2 gives 0. The range is tested first, as the shift needs it.
    return slot >= 1 && slot <= ROOM_MEMBER_CAPACITY && (flag >> (slot - 1) & 1) && isExistRoomMember(slot);
}
