/*
 * Numbers outgoing buffers and tells which incoming ones are newer than the last from the same
 * sender. `emit` raises the own count and writes the header; on the other side `checkUpdate`
 * compares that count with the one kept for the member. Members must be added before their buffers
 * count.
 */
#pragma once
#include "net/realtime/relay/Packer.h"
#include <unordered_map>

namespace Common::Network {

// Counts what is sent, from 65535 on to 0.
class SendCounter {
public:
    enum class Recv { Newer, Older, None };

    constexpr SendCounter() = default;
    constexpr explicit SendCounter(uint16_t counter) : counter_(counter) {}
    constexpr void update() { ++counter_; }
    constexpr void clear() { counter_ = 0; }
    constexpr uint16_t Counter() const { return counter_; }

    constexpr bool operator==(const SendCounter&) const = default;
    // A greater number is newer, and so is one below 0x8000 against one from 0x8000 on: 2 beats
    // 65534, which carries the count over its wrap.
    constexpr bool operator>(SendCounter other) const {
        return counter_ > other.counter_ || (other.counter_ >= HALF && counter_ < HALF);
    }
    // By bare value 2 is less than 65534; the second half takes that back, in line with the
    // operator above.
    constexpr bool operator<(SendCounter other) const {
        return counter_ < other.counter_ && !(counter_ < HALF && other.counter_ >= HALF);
    }
    constexpr Recv checkRecved(SendCounter previous) const {
        return *this == previous ? Recv::None : *this > previous ? Recv::Newer : Recv::Older;
    }

    void pack(RTC::Protocol::Packer& packer) const { packer.write(counter_); }
    void unpack(RTC::Protocol::Packer& packer) { packer.read(counter_); }
    static constexpr int Size() { return 2; }

private:
    static constexpr uint16_t HALF = 0x8000;
    uint16_t counter_ = 0;
};

// What every buffer begins with.
struct HeaderPacket {
    // Four bytes of version, one of flag, two of count; `pack` and `unpack` must keep the same
    // order.
    static constexpr int Size = 7;
    int version = 0;
    bool isTCP = false;
    SendCounter sendCount;

    bool isUpdate(SendCounter previous) const { return sendCount > previous; }
    void pack(RTC::Protocol::Packer& packer) const {
        packer.write(version);
        packer.write(isTCP);
        sendCount.pack(packer);
    }
    void unpack(RTC::Protocol::Packer& packer) {
        packer.read(version);
        packer.read(isTCP);
        sendCount.unpack(packer);
    }
};

// One channel's numbers: the player's own, and the last of each member. What was overtaken on its way is too late.
class HeaderContainer {
public:
    explicit HeaderContainer(bool isTCP) { myHeader.isTCP = isTCP; }

    void emit(RTC::Protocol::Packer& packer) {
        // Raised before writing: the first buffer carries 1, which is newer than the 0 a member
        // starts with.
        myHeader.sendCount.update();
        myHeader.pack(packer);
    }
    bool checkUpdate(const std::string& sender, const HeaderPacket& header) { // true: it is a newer one
        const auto last = counterList_.find(sender);
        // Unknown senders and repeated numbers are refused too, and the stored count stays as it
        // was.
        if (last == counterList_.end() || !header.isUpdate(last->second)) return false;
        last->second = header.sendCount;
        return true;
    }
    // An id already known keeps its count.
    void addMember(const std::string& id) { counterList_.try_emplace(id); }
    void removeMember(const std::string& id) { counterList_.erase(id); }
    void clear() {
        myHeader.sendCount.clear();
        counterList_.clear();
    }

    HeaderPacket myHeader;

private:
    std::unordered_map<std::string, SendCounter> counterList_;
};

}
