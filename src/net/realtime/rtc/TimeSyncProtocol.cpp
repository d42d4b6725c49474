/*
 * Runs a countdown meant to end at the same moment for the host and the others. sync first has
 * syncStateProtocol_ agree on the id; then update sends at intervals, waits until the other side
 * is heard, and counts waitTime_ down to the callback. Clients send the host their time, and the
 * host sends back its table with its own remaining wait, from which hearHost corrects the
 * client's.
 */
#include "net/realtime/rtc/TimeSyncProtocol.h"
#include "engine/Stream.h"
#include "engine/Time.h"

namespace Common::Network {

constexpr double SecondsBetweenTimes = 0.25;
static_assert(RTC::typeIdOf(TimeSyncProtocol::ClientPacket::TypeName) == -1372177325 &&
              RTC::typeIdOf(TimeSyncProtocol::HostPacket::TypeName) == 785853552);

void TimeSyncProtocol::HostPacket::pack(RTC::Protocol::Packer& packer) const {
    // unpack must read in this same order: count, entries, counter.
    packer.write(int32_t(clients.size()));
    for (const ClientPacket& client : clients) RTC::Protocol::write(packer, client);
    sendCounter.pack(packer);
}

void TimeSyncProtocol::HostPacket::unpack(RTC::Protocol::Packer& packer) {
    clients.clear();
    for (int count = packer.read_int(); count > 0; --count) RTC::Protocol::read(packer, clients.emplace_back());
    sendCounter.unpack(packer);
}

static float now() { return float(engine::Time::time()); }

TimeSyncProtocol::TimeSyncProtocol(RTC::Socket& socket) : Protocol(socket), syncStateProtocol_(socket, 0) { clear(); }

bool TimeSyncProtocol::sync(int syncId, std::function<void()> callback) {
    if (callback_ || !room().SelfMember()) return false;
    clear();
    isRunning_ = true;
    callback_ = std::move(callback);
    clientPacket_.userId = base::hashName(room().SelfMember()->UserId);
    // Installed before the states are agreed, since the other player may finish that step earlier
    // and send at once.
    Socket.receive<HostPacket>([this](RTC::Member*, const HostPacket& packet) { hearHost(packet); });
    Socket.receive<ClientPacket>([this](RTC::Member*, const ClientPacket& packet) { hearClient(packet); });
    return syncStateProtocol_.sync(syncId, [this] {
        lastTime_ = engine::Time::time();
        waitTimeTask_ = engine::everyUpdate().subscribe([this](engine::Unit) { update(); });
    });
}

void TimeSyncProtocol::update() {
    const double time = engine::Time::time(), passed = time - std::exchange(lastTime_, time);
    if (time >= nextSend_ && room().SelfMember()) {
        nextSend_ = time + SecondsBetweenTimes;
        send();
    }
    // The countdown waits for word from the other side, but with fewer than two online it starts
    // at once. A closed room skips this and ends the wait below, callback included.
    if (!isCounting_ && room().IsValid()) {
        isCounting_ = isRecvHostData_ || room().OnlineCount() < 2;
        return;
    }
    waitTime_ -= float(passed);
    if (room().IsValid() && waitTime_ > 0) return;
    const auto done = std::exchange(callback_, nullptr);
    clear();
    if (done) done();
}

void TimeSyncProtocol::clear() {
    callback_ = nullptr;
    waitTime_ = DEFAULT_WAIT_TIME;
    // One blank entry for each place; hearClient takes a default userId as free.
    hostPacket_ = {std::vector<ClientPacket>(size_t(room().MaxMemberCount())), {}};
    clientPacket_ = {};
    waitTimeTask_.dispose();
    syncStateProtocol_.clear();
    if (isRunning_) {
        Socket.removeReceiver<HostPacket>();
        Socket.removeReceiver<ClientPacket>();
    }
    isRecvHostData_ = isRunning_ = isCounting_ = false;
    nextSend_ = 0;
}

void TimeSyncProtocol::send() {
    if (isHost()) {
        hostPacket_.sendCounter.update();
        HostPacket sent = hostPacket_; // the table itself keeps the moments at which its entries came
        for (ClientPacket& client : sent.clients) {
            // Zero means that nothing has come from that client. Otherwise the moment of arrival
            // turns into the time the host held the packet: come at 50.0 and answered at 50.1,
            // about 0.1.
            if (client.hostWorkTime != 0) client.hostWorkTime = std::max(0.f, now() - client.hostWorkTime);
            client.waitTime = waitTime_;
        }
        Socket.send(sent);
    } else if (const RTC::Member* host = room().findHost()) {
        clientPacket_.waitTime = waitTime_;
        clientPacket_.sendedTime = now();
        clientPacket_.sendCounter.update();
        Socket.send(host, clientPacket_);
    }
}

void TimeSyncProtocol::hearClient(ClientPacket packet) {
    if (!isHost()) return;
    packet.hostWorkTime = now();
    auto& clients = hostPacket_.clients;
    auto entry = std::ranges::find(clients, packet.userId, &ClientPacket::userId);
    // A new client takes a blank entry and is dropped if there is none; a known one replaces hers
    // only with a newer packet.
    if (entry == clients.end())
        entry = std::ranges::find(clients, base::Hash(), &ClientPacket::userId);
    else if (!(entry->sendCounter < packet.sendCounter))
        return;
    if (entry == clients.end()) return;
    *entry = packet;
    isRecvHostData_ = true;
}

void TimeSyncProtocol::hearHost(const HostPacket& packet) {
    const RTC::Member* self = room().SelfMember();
    if (!self || self->IsHost() || !(hostPacket_.sendCounter < packet.sendCounter)) return;
    hostPacket_ = packet;
    // Close to the end the wait is no longer corrected.
    if (waitTime_ < MIN_WAIT_TIME) return;
    const auto own = std::ranges::find(packet.clients, clientPacket_.userId, &ClientPacket::userId);
    if (own == packet.clients.end()) return;
    const float received = self->LastRecvTime != 0 ? self->LastRecvTime : now();
    // Half of the round trip, less the host's holding time, counts as the way back. Sent at 10.0,
    // received at 10.3 and held for 0.1 gives 0.1, so a host's wait of 2.0 becomes 1.9. The hold
    // is a difference on the host's clock and the rest is on the client's, so the clocks needn't
    // agree.
    waitTime_ = own->waitTime - std::max(0.f, (received - own->sendedTime - own->hostWorkTime) * 0.5f);
    isRecvHostData_ = true;
}

}
