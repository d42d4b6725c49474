#pragma once
#include "engine/Subscription.h"
#include "net/realtime/relay/Fields.h"
#include "net/realtime/rtc/Room.h"
#include <functional>
#include <map>

namespace RTC {

// The type of a packet is its name: all members must compute the same number.
constexpr int32_t typeIdOf(std::string_view name) {
    uint32_t hash = 0;
    for (const char c : name) hash = hash * 31 + uint8_t(c);
    return int32_t(hash);
}

// Sends small packets to the members of a room, and hands each that comes to who has asked for its type. A packet is a
// record with `fields`, whose name stands in `TypeName`.
class Socket {
public:
    using ByteArray = Protocol::ByteArray;
    using Receiver = std::function<void(Member* sender, const ByteArray&)>; // null: nobody of the room

    static std::unique_ptr<Socket> create(std::shared_ptr<ClientContext> context);
    void setup(std::shared_ptr<ClientContext> context) { context_ = std::move(context); }
    const std::shared_ptr<ClientContext>& Context() const { return context_; }
    void open(int port); // once. Any port from 1 to 65535 does
    void close() {}
    void destroy() {}

    // To all without a target.
    void send(const Member* target, int32_t type, base::ByteView bytes);
    void sendReliable(int32_t type, base::Bytes bytes); // to all
    template <class T>
    void send(const T& packet) {
        send(nullptr, packet);
    }
    template <class T>
    void send(const Member* target, const T& packet) {
        send(target, typeIdOf(T::TypeName), *Protocol::packed(packet));
    }
    template <class T>
    void sendReliable(const T& packet) {
        sendReliable(typeIdOf(T::TypeName), std::move(*Protocol::packed(packet)));
    }

    // One receiver for each type.
    void receive(int32_t type, Receiver receiver) { receivers_[type] = std::move(receiver); }
    template <class T>
    void receive(std::function<void(Member*, const T&)> receiver) {
        receive(typeIdOf(T::TypeName), [receiver = std::move(receiver)](Member* sender, const ByteArray& bytes) {
            T packet;
            Protocol::Packer packer(bytes);
            Protocol::read(packer, packet); // throws where it is cut off
            receiver(sender, packet);
        });
    }
    void removeReceiver(int32_t type) { receivers_.erase(type); }
    template <class T>
    void removeReceiver() {
        removeReceiver(typeIdOf(T::TypeName));
    }
    void r(int32_t type, const base::Bytes& bytes, const std::string& sender); // what has come

private:
    std::map<int32_t, Receiver> receivers_;
    std::shared_ptr<ClientContext> context_;
    engine::Composite received_;
};

}
