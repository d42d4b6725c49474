#pragma once
#include "base/Hash.h"
#include "net/realtime/rtc/SyncStateProtocol.h"
#include "net/realtime/sync/HeaderContainer.h"

namespace Common::Network {

// All members go on at the same moment: the host counts down, and the others follow its clock.
class TimeSyncProtocol : public Protocol {
public:
    static constexpr float DEFAULT_WAIT_TIME = 3, MIN_WAIT_TIME = 0.5f; // below that nobody's wait is changed any more

    explicit TimeSyncProtocol(RTC::Socket& socket);
    ~TimeSyncProtocol() override { clear(); }

    bool sync(int syncId, std::function<void()> callback); // false: one runs already, or there is no room
    bool IsRunnning() const { return isRunning_; }
    void clear();
    void Dispose() { clear(); }

    struct ClientPacket {
        static constexpr std::string_view TypeName = "ClientPacket";
        float waitTime = DEFAULT_WAIT_TIME, sendedTime = 0, hostWorkTime = 0;
        base::Hash userId;
        SendCounter sendCounter;
        static auto fields(auto& p) {
            return std::tie(p.waitTime, p.sendedTime, p.hostWorkTime, p.userId, p.sendCounter);
        }
    };
    struct HostPacket {
        static constexpr std::string_view TypeName = "HostPacket";
        std::vector<ClientPacket> clients;
        SendCounter sendCounter;
        int Size() const { return 6 + 18 * int(clients.size()); }
        void pack(RTC::Protocol::Packer& packer) const;
        void unpack(RTC::Protocol::Packer& packer);
    };

private:
    void update();
    void send();
    void hearClient(ClientPacket packet);
    void hearHost(const HostPacket& packet);
    bool isHost() const { return room().SelfMember() && room().SelfMember()->IsHost(); }

    std::function<void()> callback_;
    engine::Serial waitTimeTask_;
    SyncStateProtocol syncStateProtocol_;
    HostPacket hostPacket_; // the host's table, or what came of it last
    ClientPacket clientPacket_;
    float waitTime_ = DEFAULT_WAIT_TIME;
    double lastTime_ = 0, nextSend_ = 0;
    bool isRecvHostData_ = false, isRunning_ = false, isCounting_ = false;
};

}
