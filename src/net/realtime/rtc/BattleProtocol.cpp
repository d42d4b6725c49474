/*
 * Sends a player's commands to the room and hands those of others to the game's callbacks. An
 * order becomes a packet in `fill`, and `emit` sends and counts it. `cycle` then sends that count
 * with a frame and a hash, and counting starts again. `setup` has to run while the player is in
 * the room, because it decides the side written into later packets.
 */
#include "net/realtime/rtc/BattleProtocol.h"
#include "base/Hash.h"

namespace Common::Network {

// The ids are computed from the type names, so a renamed packet stops the build here instead of
// quietly getting another id.
static_assert(RTC::typeIdOf(BattleProtocol::CardPacket::TypeName) == -1754987560 &&
              RTC::typeIdOf(BattleProtocol::CyclePacket::TypeName) == 82162926 &&
              RTC::typeIdOf(BattleProtocol::SkillPacket::TypeName) == -485299687 &&
              RTC::typeIdOf(BattleProtocol::StatePacket::TypeName) == -1539165095);

// A bare cast would wrap: 300 would become 44 instead of 255.
static uint8_t byteOf(uint32_t value) { return uint8_t(std::min(value, 255u)); }

void BattleMainProtocol::setup(Receivers receivers) {
    const RTC::Member* self = room().SelfMember();
    if (!self) return;
    clientId_ = self->IsHost() ? 0 : 1;
    receivers_ = std::move(receivers);
    isSetup_ = true;
    // The lambda keeps a pointer to the member, not the function itself, so it looks up the
    // receiver when a packet arrives. An empty one is skipped, and so is a packet that comes after
    // the player has left the room.
    const auto hear = [this]<class T>(std::function<void(const T&)> Receivers::* receiver) {
        Socket.receive<T>([this, receiver](RTC::Member*, const T& packet) {
            if (const auto& to = receivers_.*receiver; to && room().SelfMember()) to(packet);
        });
    };
    hear(&Receivers::card);
    hear(&Receivers::skill);
    hear(&Receivers::state);
    Socket.receive<CyclePacket>([this](RTC::Member* sender, CyclePacket packet) {
        if (!sender || !receivers_.cycle || !room().SelfMember()) return;
        // This field doesn't travel with the packet, so it is filled in from the sender; that is
        // why the packet is taken by value and a missing sender ends the handling.
        packet.userIdHash = base::hashName(sender->UserId).value;
        receivers_.cycle(packet);
    });
}

void BattleMainProtocol::clear() {
    receivers_ = {};
    clientId_ = 0;
    // `Dispose` and the destructor both come here, so the receivers are removed only if `setup`
    // added them, and only once.
    if (!std::exchange(isSetup_, false)) return;
    Socket.removeReceiver<CardPacket>();
    Socket.removeReceiver<SkillPacket>();
    Socket.removeReceiver<StatePacket>();
    Socket.removeReceiver<CyclePacket>();
}

template <class T>
bool BattleMainProtocol::emit(const T& packet) {
    if (!room().SelfMember()) return false;
    Socket.send(packet);
    ++cycleEmitCount_;
    return true;
}

template <class T>
T BattleMainProtocol::fill(const Order& order) const {
    T packet;
    packet.frame = order.frameCount;
    packet.userIdHash = order.userIdHash;
    packet.priority = byteOf(order.priority);
    packet.belongType = clientId_;
    // Cards and skills both have this member, since a skill inherits it; a state takes the other
    // branch.
    if constexpr (requires { packet.cardIdHash; }) {
        packet.cardIdHash = order.idHash;
        packet.x = byteOf(order.x);
        packet.z = byteOf(order.z);
    } else {
        packet.state = byteOf(order.state);
        packet.parameter = byteOf(order.param);
    }
    return packet;
}

bool BattleMainProtocol::emitCard(const Order& order) { return emit(fill<CardPacket>(order)); }
bool BattleMainProtocol::emitSkill(const Order& order) { return emit(fill<SkillPacket>(order)); }
bool BattleMainProtocol::emitState(const Order& order) { return emit(fill<StatePacket>(order)); }

bool BattleMainProtocol::cycle(uint32_t frameCount, uint32_t hash) {
    if (!room().SelfMember()) return false;
    // After three sent commands the packet carries 3 and the next cycle counts from 0.
    Socket.send(CyclePacket{frameCount, hash, uint8_t(std::exchange(cycleEmitCount_, 0))});
    return true;
}

}
