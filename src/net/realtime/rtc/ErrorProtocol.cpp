/*
 * Watches a room and reports once why a match can't go on. The first class sends probes that the
 * other members return unchanged, and compares counters to see who still answers. The second joins
 * that time-out with the notifier's events for a lost member or connection. Whichever reason comes
 * first wins: `notify` takes the callback away and ends all the watching before it calls it.
 */
#include "net/realtime/rtc/ErrorProtocol.h"
#include "engine/Stream.h"
#include "engine/Time.h"

namespace Common::Network {

static_assert(RTC::typeIdOf(KeepAliveProtocol::KeepAlivePacket::TypeName) == -486898992);

// --- signs of life

bool KeepAliveProtocol::start(std::function<void()> onTimeOut) {
    const RTC::Member* self = room().SelfMember();
    if (callback_ || !self) return false;
    clear();
    isRunning_ = true;
    callback_ = std::move(onTimeOut);
    // Slots serve as indices below, so there is a place for each possible member.
    echoes_.resize(size_t(room().MaxMemberCount()));
    sendPacket_.userId = base::hashName(self->UserId);
    Socket.receive<KeepAlivePacket>(
        [this](RTC::Member* sender, const KeepAlivePacket& packet) { hear(sender, packet); });
    probe(true);
    task_ = engine::everyUpdate().subscribe([this](engine::Unit) { update(); });
    return true;
}

// A new probe gets a new counter and starts a new cycle. A repeat sends the same packet again, so
// a late echo of either still counts. `cycleStart_` is the time of the first check, not of the
// sending: a probe sent at second 10 is first checked at 11 and times out after 16.
void KeepAliveProtocol::probe(bool isNew) {
    const double now = engine::Time::time();
    nextTest_ = now + KEEPALIVE_INTERVAL;
    if (isNew) {
        sendPacket_.sendedTime = float(now);
        sendPacket_.sendCounter.update();
        cycleStart_ = nextTest_;
    }
    Socket.send(sendPacket_);
}

void KeepAliveProtocol::update() {
    const double now = engine::Time::time();
    if (!room().SelfMember()) return task_.dispose();
    if (now < nextTest_) return;
    if (isEverybodyThere()) return probe(true);
    if (now - cycleStart_ <= TIME_OUT) return probe(false);
    task_.dispose();
    // Called through a copy, because the callback may call `clear`, which empties `callback_`
    // while it is still running.
    if (const auto callback = callback_) callback();
}

bool KeepAliveProtocol::isEverybodyThere() const {
    return std::ranges::all_of(room().Members(), [this](const RTC::Member* member) {
        // The player herself and members who are offline owe no echo.
        return member->IsSelf || !member->IsOnline ||
               echoes_[size_t(member->SlotId)].sendCounter == sendPacket_.sendCounter;
    });
}

void KeepAliveProtocol::hear(RTC::Member* sender, const KeepAlivePacket& packet) {
    if (!sender || !room().SelfMember()) return;
    // The id tells a probe from an echo: one with the player's own id has come back.
    if (packet.userId != sendPacket_.userId) return Socket.send(sender, packet); // hers: back to her
    KeepAlivePacket& last = echoes_[size_t(sender->SlotId)];
    // A late echo of an earlier probe mustn't replace a newer one.
    if (last.sendCounter < packet.sendCounter) last = packet;
}

void KeepAliveProtocol::clear() {
    echoes_.clear();
    sendPacket_ = {};
    task_.dispose();
    if (std::exchange(isRunning_, false)) Socket.removeReceiver<KeepAlivePacket>();
    callback_ = nullptr;
}

// --- errors

AppErrorProtocol::AppErrorProtocol(RTC::EventNotifier& notifier, RTC::Socket& socket)
    : ErrorProtocol(socket), notifier_(&notifier), keepAliveProtocol_(socket) {}

bool AppErrorProtocol::observe(std::function<void(ErrorType)> callback) {
    if (callback_ || !callback || !notifier_) return false;
    if (!room().SelfMember()) {
        // Outside a room the callback hears of it at once, and nothing is watched.
        callback(ErrorType::Unknown);
        return false;
    }
    Error = ErrorType::None;
    callback_ = std::move(callback);
    removed_ = notifier_->RemoveMember.add([this](const std::string&) { checkMembers(); });
    disconnected_ = notifier_->Disconnect.add([this] { checkMembers(); });
    keepAliveProtocol_.start([this] { notify(ErrorType::Timeout); });
    // Must precede the check, since `notify` ignores everything while this is false. The check
    // finds a room that is short already, so the callback may have run before true is returned.
    IsRunnning = true;
    checkMembers();
    return true;
}

void AppErrorProtocol::checkMembers() {
    if (!room().SelfMember() || room().OnlineCount() < MIN_ROOM_MEMBER) notify(ErrorType::SinglePlayer);
}

void AppErrorProtocol::notify(ErrorType type) {
    // Only the first reason passes. The later steps may cause further calls, which end here.
    if (!std::exchange(IsRunnning, false)) return;
    const auto callback = std::exchange(callback_, nullptr);
    keepAliveProtocol_.clear();
    Error = type;
    notifier_->RemoveMember.remove(removed_);
    notifier_->Disconnect.remove(disconnected_);
    // `stop` comes with `None` and ends the watching without a word.
    if (type != ErrorType::None && callback) callback(type);
}

void AppErrorProtocol::Dispose() {
    // Dropped first so that nobody hears the `Unknown` below. The notifier is let go last, because
    // `notify` still unsubscribes from it.
    callback_ = nullptr;
    notify(ErrorType::Unknown);
    notifier_ = nullptr;
}

}
