/*
 * Joins two channels to a relay, requests by `RpcManager` and datagrams by `UdpManager`, into one
 * client that raises its own events for what either of them tells. `Connect` makes and wires both,
 * then registers the datagram address, repeating that on timeouts; `Update` has to be called
 * regularly to drive the channels and those retries. `isUdpAvailable_` is the shared switch: ping
 * results and a forced fallback set it, and `UdpSend` and `Broadcast` choose their channel by it.
 * Stopping runs in a chain, from `Disconnect` to the request channel, from there to the datagram
 * channel, and from that to `OnDisconnect`.
 */
#include "net/realtime/relay/Client.h"
#include "base/Text.h"
#include "net/realtime/relay/Status.h"
#include <utility>

namespace Vell {

using namespace Library;
using Clock = std::chrono::steady_clock;

static std::string toText(base::ByteView bytes) { return base::toUtf8(base::toUtf16(base::textOf(bytes))); }

// --- the connection

void Client::UseEncryption(std::string sid, std::string cipherKey, std::string cipherNonce, std::string macKey,
                           bool rpc, bool udp) {
    // Only kept here. `Connect` hands it to the channels it makes, so a call during a connection
    // has no effect before the next one.
    cipher_ = {std::move(sid), std::move(cipherKey), std::move(cipherNonce), std::move(macKey), rpc, udp};
}

void Client::Connect(const std::string& addr, int rpcPort, const std::string& udpAddr, int udpPort,
                     uint32_t udpSendCountLimit, int heartbeatInterval) {
    // On a live connection this also clears the listeners, so those for the new connection must be
    // added after it has ended. On a client that isn't connected it returns at once and they stay.
    Disconnect();
    isConnected_ = isUdpAvailable_ = true;
    // The local copies keep both channels alive through this method, even if a handler calls
    // `Disconnect` during `Start` and empties the fields.
    const auto rpc = rpc_ = std::make_shared<RpcManager>(uid_);
    const auto udp = udp_ = std::make_shared<UdpManager>(uid_);
    const auto useCipher = [this](auto& channel) {
        channel->UseEncryption(cipher_.sid, cipher_.cipherKey, cipher_.cipherNonce, cipher_.macKey);
    };
    if (cipher_.rpc) useCipher(rpc);
    if (cipher_.udp) useCipher(udp);
    wireRpc();
    wireUdp();
    if (udpSendCountLimit != 0) udp->SetPacketSendRatioByFrame(udpSendCountLimit);

    rpc->Start(addr, rpcPort, udpAddr, udpPort, heartbeatInterval, 0);
    // Compared with the channel itself and not with null, because a handler may also have
    // connected anew, and `rpc_` is then a different one.
    if (rpc_ != rpc) return; // it has failed, and somebody has disconnected for that
    udp->Start(udpAddr, udpPort, addr, rpcPort);
    tries_ = 0;
    // Set before `register_`, since `finishRegistration` clears it: an answer that came during the
    // call would otherwise leave a retry armed.
    nextTry_ = Clock::now() + std::chrono::milliseconds(REG_TIMEOUT);
    register_();
}

void Client::Disconnect() {
    // The exchange lets one caller through, so a nested or repeated call does nothing.
    // `OnDisconnect` is not among the events cleared below, as the stop that follows still has to
    // raise it.
    if (!isConnected_.exchange(false)) return;
    OnConnect.clear();
    OnArea.clear();
    for (auto* event : {&OnCreateRoom, &OnInRoom, &OnLeaveRoom}) event->clear();
    OnJoinRoom.clear();
    for (auto* event : {&OnJoinedRoom, &OnLeftRoom}) event->clear();
    for (auto* event : {&OnMessage, &OnBroadcast}) event->clear();
    OnResponse.clear();
    OnGenericResponseError.clear();
    for (auto* event : {&OnSync, &OnPush}) event->clear();
    OnMassMessage.clear();
    for (auto* event : {&OnForcedFallback, &OnOffline, &OnFallback}) event->clear();
    OnException.clear();
    OnUdpPing.clear();
    nextTry_.reset();
    // `udp_` must still be set during `Stop`: the `OnStop` handler from `wireRpc` takes it from
    // there to stop it. Emptied earlier, the datagram channel would not be stopped and
    // `OnDisconnect` not raised.
    if (const auto rpc = std::exchange(rpc_, nullptr)) rpc->Stop(); // and that stops the other one
    udp_ = nullptr;
}

void Client::Update() {
    const auto self = weak_from_this().lock(); // a handler may let go of it
    if (const auto rpc = rpc_) rpc->Update();
    // Read only after the first channel's update, which may have disconnected and emptied `udp_`.
    if (const auto udp = udp_) udp->Update();
    repeatRegistration();
}

// Drives `Update` from a thread of its own, so handlers called by it run there. Call it after
// `Connect`, on a client owned by a `shared_ptr`; otherwise the loop ends on its first pass. The
// weak pointer is locked anew for each pass, so the thread doesn't keep the client alive for good.
void Client::NoEngine() {
    std::thread([weak = weak_from_this()] {
        for (;;) {
            const auto self = weak.lock();
            if (!self || !self->isConnected_) return;
            self->Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
    }).detach();
}

// --- the way of datagrams: the agent tells where it sees them come from, and the relay hears that from the player

void Client::register_() {
    if (!udp_) return;
    // Retries reuse the handler that is already there; a second one would finish the registration
    // twice for one answer. 0 means that none is added.
    if (!registering_)
        registering_ = udp_->OnRegister.add([this](Text address, int port) { finishRegistration(address, port); });
    udp_->Register();
}

void Client::repeatRegistration() {
    if (!nextTry_ || Clock::now() < *nextTry_) return;
    nextTry_ = Clock::now() + std::chrono::milliseconds(REG_TIMEOUT);
    // Were `MAX_TIMEOUT_RETRY` 3, `Connect` would register once and this three times more, with
    // `tries_` going from 0 to 3; the fourth timeout gives up with an empty address and port 0.
    if (tries_ < MAX_TIMEOUT_RETRY) {
        ++tries_;
        register_();
    } else {
        finishRegistration("", 0);
    }
}

void Client::finishRegistration(Text address, int port) {
    nextTry_.reset();
    if (!rpc_ || !udp_) return;
    rpc_->Register(address, port);
    // The handler removes itself after one result, but its id is known only once `add` has
    // returned, hence the shared cell. It holds the channel weakly, since the channel holds the
    // handler.
    const auto firstPing = std::make_shared<uint64_t>(0);
    *firstPing = udp_->OnPing.add([this, firstPing, weak = std::weak_ptr(udp_)](bool isAvailable) {
        if (const auto udp = weak.lock()) udp->OnPing.remove(*firstPing);
        isUdpAvailable_ = isAvailable;
    });
    udp_->Ping();
    // An answer that comes after the last timeout finds no handler any more. The 0 lets the next
    // `register_`, such as that of `swapAgent`, add a new one.
    udp_->OnRegister.remove(std::exchange(registering_, 0));
}

void Client::swapAgent(Text address, int port) {
    // Nothing more happens if the channel doesn't take the new agent. If it does, the registration
    // is done again, because the address seen by the old agent needn't hold for the new one.
    if (!udp_ || !udp_->SwapAgent(address, port)) return;
    if (rpc_) rpc_->SwapUdpAgent(address, port);
    register_();
}

// --- what the channels tell

void Client::wireRpc() {
    rpc_->OnStop.add([this] {
        // The id belonged to the channel that goes now. Left in place, it would keep `register_`
        // from adding a handler to the next one.
        registering_ = 0;
        if (const auto udp = std::exchange(udp_, nullptr)) udp->Stop();
    });
    // The raw pointer keeps the channel from owning itself through its own handler. `Disconnect`
    // changes `rpc_`, `udp_` and the listeners without a lock, so it is left to `Schedule` and not
    // called on this thread; listeners of `OnDisconnectedFromServer` are called on it.
    rpc_->OnDisconnectedFromServer.add([this, rpc = rpc_.get()] { // on its thread
        OnDisconnectedFromServer();
        rpc->Schedule([this] { Disconnect(); });
    });
    rpc_->OnResponse.add([this](uint32_t status, const ParsedPush& parsed) { hearResponse(status, parsed); });
    rpc_->OnSync.add([this](const ParsedPush& parsed) { hearSync(parsed); });
    rpc_->OnUdpSwap.add([this](Text address, int port) { swapAgent(address, port); });
    rpc_->OnMassMessage.add([this](int type, Text message) { OnMassMessage(type, message); });
    rpc_->OnForcedFallback.add([this] {
        // Switched before the event is told, so that what a listener sends in answer already takes
        // the request channel.
        isUdpAvailable_ = false;
        DisableUdpPing();
        OnForcedFallback();
    });
    rpc_->OnOffline.add([this] { OnOffline(); });
    rpc_->OnError.add([this](Text message, int code) {
        OnException("RPC", message, code);
        // Code 0 is only reported; any other counts as a lost connection. Nothing is torn down
        // here: that is up to a listener, which may do it while `Connect` is still in `Start`.
        if (code != 0) OnDisconnectedFromServer();
    });
}

void Client::wireUdp() {
    udp_->OnStop.add([this] {
        // The last step of the stop. The listeners are cleared only after they have heard it.
        OnDisconnect();
        OnDisconnect.clear();
    });
    udp_->OnPing.add([this](bool isAvailable) {
        // Works both ways: a later good ping brings datagrams back into use. `OnFallback` is
        // raised for each failed ping, not just for the first.
        isUdpAvailable_ = isAvailable;
        OnUdpPing(isAvailable);
        if (!isAvailable) OnFallback();
    });
    udp_->OnSync.add([this](uint32_t command, Text roomId, const ParsedPush& parsed) {
        if (command == uint32_t(UdpManager::BROADCAST_CMD))
            OnBroadcast(roomId, parsed.Message);
        else if (command == uint32_t(UdpManager::AREA_CMD))
            OnAreaPush(parsed.Message);
        else
            OnPush(command, roomId, parsed.Message);
    });
    udp_->OnError.add([this](Text message, int code) { OnException("UDP", message, code); });
}

void Client::hearResponse(uint32_t status, const ParsedPush& parsed) {
    // The commands with an event of their own raise it for failures too, and its listeners must
    // look at the status. `Error` is considered only for the remaining commands.
    switch (parsed.Command) {
    case RpcManager::REG_CMD: return OnConnect(status, parsed.Success);
    case RpcManager::CREATE_ROOM_CMD: return OnCreateRoom(status, parsed.Success, toText(parsed.Message));
    case RpcManager::JOIN_ROOM_CMD: return hearJoin(status, parsed);
    case RpcManager::IN_ROOM_CMD: return OnInRoom(status, parsed.Success, toText(parsed.Message));
    case RpcManager::LEAVE_ROOM_CMD: return OnLeaveRoom(status, parsed.Success, toText(parsed.Message));
    case RpcManager::AREA_CMD: return OnArea();
    default: break;
    }
    if (parsed.Error)
        OnGenericResponseError(status, toText(parsed.Message));
    else
        OnResponse(status, parsed.Command, parsed.Success, parsed.Message);
}

void Client::hearJoin(uint32_t status, const ParsedPush& parsed) {
    std::optional<std::string> roomId;
    std::vector<std::string> members;
    if (status == uint32_t(Status::OK)) {
        for (const base::Bytes& id : Proto::ParseArray(parsed.Message)) members.push_back(toText(id));
        // The array ends with the room's id, after the members. For the player "me", the answer a,
        // me, b, r7 gives the room r7 and the members a and b. With another status than OK, or an
        // empty array, there is no room id and the list is empty.
        if (!members.empty()) {
            roomId = std::move(members.back());
            members.pop_back();
        }
        std::erase(members, uid_);
    }
    OnJoinRoom(status, parsed.Success, roomId, members);
}

void Client::hearSync(const ParsedPush& parsed) {
    switch (parsed.Command) {
    case RpcManager::JOIN_ROOM_CMD:
        if (const auto ids = Proto::ParseArray(parsed.Message); !ids.empty())
            OnJoinedRoom(parsed.RoomId, toText(ids[0]));
        return;
    case RpcManager::LEAVE_ROOM_CMD: return OnLeftRoom(parsed.RoomId, toText(parsed.Message));
    case RpcManager::AREA_CMD: return OnAreaSync(parsed.Message);
    // A broadcast that comes by this channel is raised as `OnMessage`, one that comes as a
    // datagram as `OnBroadcast`. As senders may change channels, a listener who wants both must
    // hear both.
    case RpcManager::BROADCAST_CMD: return OnMessage(parsed.RoomId, parsed.Message);
    default: return OnSync(parsed.Command, parsed.RoomId, parsed.Message);
    }
}

// --- requests

void Client::RpcSend(int16_t command, base::Bytes payload) {
    // Without a connection the request is dropped silently, here and in the methods below; no
    // event tells the caller.
    if (rpc_) rpc_->Send(command, std::move(payload));
}
void Client::UdpSend(int16_t command, base::Bytes payload) {
    // The flag is true from `Connect` on, so datagrams are tried until a ping fails or a fallback
    // is forced.
    if (!isUdpAvailable_)
        RpcSend(command, std::move(payload));
    else if (udp_)
        udp_->Send(command, payload);
}
void Client::Broadcast(const std::string& roomId, base::ByteView data) {
    if (!isUdpAvailable_)
        Message(roomId, data);
    else if (udp_)
        udp_->Broadcast(roomId, data);
}
void Client::Message(const std::string& roomId, base::ByteView message) {
    if (rpc_) rpc_->Broadcast(roomId, message);
}
void Client::RpcArea(const std::string& uid, float x, float y, float z, base::ByteView metadata) {
    if (rpc_) rpc_->Area(uid, x, y, z, metadata);
}
void Client::UdpArea(const std::string& uid, float x, float y, float z, base::ByteView metadata) {
    // Stays with datagrams whatever `isUdpAvailable_` says; the caller chooses between this and
    // `RpcArea`.
    if (udp_) udp_->Area(uid, x, y, z, metadata);
}
void Client::CreateRoom(bool exclusive, int maxMembers) {
    if (rpc_) rpc_->CreateRoom(exclusive, maxMembers);
}
void Client::InRoom(const std::string& roomId) {
    if (rpc_) rpc_->InRoom(roomId);
}
void Client::JoinRoom(const std::string& roomId) {
    if (rpc_) rpc_->JoinRoom(roomId);
}
void Client::LeaveRoom(const std::string& roomId) {
    if (rpc_) rpc_->LeaveRoom(roomId);
}
void Client::FallbackRoomMembers(const std::string& roomId) {
    if (rpc_) rpc_->FallbackRoomMembers(roomId);
}
void Client::SetUdpSendRatioByFrame(uint32_t frame) {
    if (udp_) udp_->SetPacketSendRatioByFrame(frame);
}
void Client::Schedule(std::function<void()> action) {
    // Without a connection the action is discarded and doesn't run later, so nothing that must
    // happen may depend on it.
    if (rpc_) rpc_->Schedule(std::move(action));
}
void Client::PauseHeartbeat() {
    if (rpc_) rpc_->PauseHeartbeat();
}
void Client::ResumeHeartbeat() {
    if (rpc_) rpc_->ResumeHeartbeat();
}
void Client::UdpPing() {
    if (udp_) udp_->Ping();
}
void Client::DisableUdpPing() {
    if (udp_) udp_->DisablePing();
}
void Client::ForceFallback() {
    if (udp_) udp_->ForceFallback();
}

}
