#pragma once
#include "base/Hash.h"
#include "net/realtime/rtc/Protocol.h"
#include "net/realtime/sync/HeaderContainer.h"

namespace Common::Network {

// Asks all others once a second whether they are still there.
class KeepAliveProtocol : public Protocol {
public:
    static constexpr float TIME_OUT = 5, KEEPALIVE_INTERVAL = 1;

    using Protocol::Protocol;
    ~KeepAliveProtocol() override { clear(); }

    bool start(std::function<void()> onTimeOut); // false: it runs already, or there is no room
    void stop() { clear(); }
    void clear();
    void Dispose() { clear(); }
    bool IsRunnning() const { return isRunning_; }

    struct KeepAlivePacket {
        static constexpr std::string_view TypeName = "KeepAlivePacket";
        base::Hash userId;
        float sendedTime = 0;
        SendCounter sendCounter;
        static auto fields(auto& p) { return std::tie(p.userId, p.sendedTime, p.sendCounter); }
    };

private:
    void update();
    void probe(bool isNew);
    void hear(RTC::Member* sender, const KeepAlivePacket& packet);
    bool isEverybodyThere() const;

    std::function<void()> callback_;
    engine::Serial task_;
    std::vector<KeepAlivePacket> echoes_; // by the member's slot
    KeepAlivePacket sendPacket_;
    double cycleStart_ = 0, nextTest_ = 0;
    bool isRunning_ = false;
};

enum class ErrorType { None, Unknown, InvalidPacket, SinglePlayer, Timeout, OldPacket, CheckSumErrorPacket };

// Tells once when something has gone wrong in the room.
class ErrorProtocol : public Protocol {
public:
    using Protocol::Protocol;
    virtual bool observe(std::function<void(ErrorType)>) { return true; }
    void stop() { notify(ErrorType::None); }
    virtual void notify(ErrorType) {}

    bool IsRunnning = false;
    ErrorType Error = ErrorType::None;
};

// A member who says nothing any more, or a player who is alone.
class AppErrorProtocol : public ErrorProtocol {
public:
    static constexpr int MIN_ROOM_MEMBER = 2;

    AppErrorProtocol(RTC::EventNotifier& notifier, RTC::Socket& socket);
    ~AppErrorProtocol() override { Dispose(); }
    void Dispose();
    bool observe(std::function<void(ErrorType)> callback) override;
    void notify(ErrorType type) override;

private:
    void checkMembers();

    std::function<void(ErrorType)> callback_;
    RTC::EventNotifier* notifier_;
    RTC::EventNotifier::Event<const std::string&>::Id removed_ = 0;
    RTC::EventNotifier::Event<>::Id disconnected_ = 0;
    KeepAliveProtocol keepAliveProtocol_;
};

}
