#pragma once
#include "net/realtime/rtc/Protocol.h"

namespace Common::Network {

// Ends once all who are online hold the same value, and know it of each other.
class SyncStateProtocol : public Protocol {
public:
    SyncStateProtocol(RTC::Socket& socket, int32_t defaultValue);
    ~SyncStateProtocol() override { clear(); }

    bool sync(int32_t newState, std::function<void()> callback); // false: one runs already, or there is no room
    bool IsRunnning() const { return mode_ != Mode::None; }
    void clear(); // without a word to who waits
    void Dispose() { clear(); }

    // The value's own bytes, lowest first. Names are part of what is sent.
    struct StatePacket {
        static constexpr std::string_view TypeName = "StatePacket`1";
        std::array<uint8_t, 4> value{};
        static auto fields(auto& p) { return std::tie(p.value); }
    };
    struct AckPacket {
        static constexpr std::string_view TypeName = "AckPacket";
        bool value = false;
        static auto fields(auto& p) { return std::tie(p.value); }
    };

private:
    enum class Mode { None, StateSend, AckSend };
    void update();

    struct Slot {
        int32_t status = 0;
        bool isSynced = false;
    };
    bool isEverybody(const std::function<bool(const Slot&)>& test) const;

    std::vector<Slot> slots_; // by the member's
    std::function<void()> callback_;
    engine::Serial taskHandle_;
    Mode mode_ = Mode::None;
    double nextSend_ = 0;
};

}
