#pragma once
#include "engine/Stream.h"
#include "math/Xorshift.h"
#include "net/realtime/rtc/BattleProtocol.h"
#include "net/realtime/rtc/ErrorProtocol.h"
#include "net/realtime/rtc/Manager.h"
#include "net/realtime/rtc/TimeSyncProtocol.h"

namespace RTC {
class WebMatchingProcessor;
}

namespace Common::Network {

// All that two players need to meet and to play against each other.
class PvPMatchingUtility {
public:
    static constexpr int MAX_MEMBER_COUNT = 2, NETWORK_PORT = 10;

    explicit PvPMatchingUtility(std::unique_ptr<RTC::WebMatchingProcessor> processor); // null: the usual one
    ~PvPMatchingUtility() { Dispose(); }
    void Dispose(); // also the connection

    void update(); // each frame
    void join(const std::string& groupName, std::function<void(bool)> callback);
    void joinRoom(const RTC::SearchRoomList* rooms, std::function<void(bool)> callback);
    void cancel();
    void leave(std::function<void()> callback);

    // Who calls these two in the same order as the other player means the same by them.
    bool syncTime(std::function<void()> callback);
    bool sync(std::function<void()> callback);
    engine::Stream<bool> sync(); // true when it is done, false when it is refused
    engine::Stream<bool> setDeck(int) { return engine::Stream<bool>::empty(); }

    ::Common::Network::BattleProtocol& BattleProtocol() { return *battleMainProtocol_; }
    ::Common::Network::ErrorProtocol& ErrorProtocol() { return *appErrorProtocol_; }
    RTC::Manager* Manager() { return manger_.get(); }

private:
    std::shared_ptr<RTC::StateAutomaton> stateAutomaton_;
    std::unique_ptr<RTC::Manager> manger_;
    std::unique_ptr<RTC::Socket> socket_;
    std::unique_ptr<TimeSyncProtocol> timeSyncProtocol_;
    std::unique_ptr<SyncStateProtocol> stateSyncProtocol_;
    std::unique_ptr<BattleMainProtocol> battleMainProtocol_;
    std::unique_ptr<AppErrorProtocol> appErrorProtocol_;
    PMath::Xorshift rand_;
    int syncCounter_ = 0;
};

}
