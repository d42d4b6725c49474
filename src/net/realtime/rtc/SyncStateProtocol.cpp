/*
 * Lets the online members wait for each other at a common value, in two phases. First each repeats
 * its value until those of the others match; then it sends value and acknowledgement reliably and
 * waits for the others' acknowledgements. The receivers installed by sync fill slots_, and update
 * tests them each frame. Only one instance may run on a socket at a time, since a type has one
 * receiver.
 */
#include "net/realtime/rtc/SyncStateProtocol.h"
#include "engine/Stream.h"
#include "engine/Time.h"

namespace Common::Network {

constexpr double SecondsBetweenStates = 1.5;
// The type id is hashed from the packet's name, so the other side would no longer know a renamed
// packet. This stops the build instead.
static_assert(RTC::typeIdOf(SyncStateProtocol::StatePacket::TypeName) == -1668903446 &&
              RTC::typeIdOf(SyncStateProtocol::AckPacket::TypeName) == 2075690577);

static SyncStateProtocol::StatePacket packetOf(int32_t status) {
    SyncStateProtocol::StatePacket packet;
    // The value 258 becomes 2, 1, 0, 0; the receiver in sync puts it together from the last byte
    // down.
    for (size_t i = 0; i < 4; ++i) packet.value[i] = uint8_t(uint32_t(status) >> 8 * i);
    return packet;
}

SyncStateProtocol::SyncStateProtocol(RTC::Socket& socket, int32_t defaultValue)
    : Protocol(socket), slots_(size_t(room().MaxMemberCount()), {defaultValue, false}) {}

bool SyncStateProtocol::sync(int32_t newState, std::function<void()> callback) {
    const RTC::Member* self = room().SelfMember();
    if (callback_ || !self) return false;
    for (Slot& slot : slots_) slot.isSynced = false;
    slots_[size_t(self->SlotId)].status = newState;
    callback_ = std::move(callback);
    Socket.receive<StatePacket>([this](RTC::Member* sender, const StatePacket& packet) {
        uint32_t status = 0;
        for (size_t i = 4; i-- > 0;) status = status << 8 | packet.value[i];
        if (sender) slots_[size_t(sender->SlotId)].status = int32_t(status);
    });
    Socket.receive<AckPacket>([this](RTC::Member* sender, const AckPacket& packet) {
        if (sender) slots_[size_t(sender->SlotId)].isSynced = packet.value;
    });
    mode_ = Mode::StateSend;
    nextSend_ = 0;
    taskHandle_ = engine::everyUpdate().subscribe([this](engine::Unit) { update(); });
    return true;
}

// Who has left said something, too, but nobody waits for her.
bool SyncStateProtocol::isEverybody(const std::function<bool(const Slot&)>& test) const {
    return std::ranges::all_of(room().Members(), [&](const RTC::Member* member) {
        return member->IsSelf || !member->IsOnline || test(slots_[size_t(member->SlotId)]);
    });
}

void SyncStateProtocol::update() {
    const RTC::Member* self = room().SelfMember();
    // When the room is gone, the wait ends without the callback.
    if (!room().IsValid() || !self) return clear();
    Slot& own = slots_[size_t(self->SlotId)];
    if (mode_ == Mode::StateSend) {
        if (engine::Time::time() >= nextSend_) {
            nextSend_ = engine::Time::time() + SecondsBetweenStates;
            Socket.send(packetOf(own.status));
        }
        if (!isEverybody([&](const Slot& slot) { return slot.status == own.status; })) return;
        // Whoever misses one of these two would wait for ever.
        Socket.sendReliable(packetOf(own.status));
        Socket.sendReliable(AckPacket{true});
        mode_ = Mode::AckSend;
    }
    if (!isEverybody(&Slot::isSynced)) return;
    // Taken out first because clear drops it, and called last so that it can start the next sync.
    const auto callback = std::exchange(callback_, nullptr);
    clear();
    if (callback) callback();
}

void SyncStateProtocol::clear() {
    callback_ = nullptr;
    taskHandle_.dispose();
    // An idle instance must leave the receivers alone, since they may belong to another one
    // running on the same socket.
    if (mode_ != Mode::None) {
        Socket.removeReceiver<StatePacket>();
        Socket.removeReceiver<AckPacket>();
    }
    mode_ = Mode::None;
}

}
