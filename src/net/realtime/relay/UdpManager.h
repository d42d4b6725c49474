#pragma once
#include "net/realtime/relay/Event.h"
#include "net/realtime/relay/EventManager.h"
#include "net/realtime/relay/Packet.h"
#include "net/realtime/relay/Proto.h"
#include <atomic>
#include <chrono>
#include <optional>
#include <thread>

namespace Vell {

namespace Library {
class Socket;
struct Endpoint;
}

// The quick channel: datagrams to and from the relay's agent, any of which may be lost. It gathers what is to be sent
// for some frames, and asks the agent now and then whether they still get through.
class UdpManager : public std::enable_shared_from_this<UdpManager> {
public:
    static constexpr int16_t PING_ID = 1024, REG_CMD = 10, AREA_CMD = 40, BROADCAST_CMD = 100;
    static constexpr int THREAD_SLEEP_TIME = 10, PING_TIMEOUT = 1000, PING_INTERVAL = 3000; // ms
    static constexpr int PING_FAILED_LIMIT = 4;
    static constexpr size_t MostInDatagram = 1200; // what every network lets through; a longer record goes alone

    explicit UdpManager(std::string uid);
    ~UdpManager();

    void UseEncryption(const std::string& sid, const std::string& cipherKey, const std::string& cipherNonce,
                       const std::string& macKey);
    void SetPacketSendRatioByFrame(uint32_t sendCountLimit); // of 16 ms
    void Start(const std::string& address, int port, const std::string& rpcAddress, int rpcPort);
    bool Stop();
    void Update();

    void Send(int16_t command, base::ByteView payload); // with the next datagram
    void Register();
    void Area(const std::string& uid, float x, float y, float z, base::ByteView metadata);
    void Broadcast(const std::string& roomId, base::ByteView data);
    void Ping();
    void DisablePing() { isPingEnabled_ = false; }
    bool SwapAgent(const std::string& address, int port); // false: it is the same
    void ForceFallback() { OnPing(false); }

    int64_t PingTime() const { return pingTime_; } // ms

    template <class... A>
    using Event = Library::Event<A...>;
    Event<const std::string&, int> OnRegister; // the player's address as the agent sees it
    Event<bool> OnPing;                        // whether datagrams get through. On any thread
    Event<const std::string&, int> OnError;    // on any thread
    Event<const Library::ParsedPush&, uint32_t, bool, uint32_t> OnResponse; // command, success, status
    Event<uint32_t, const std::string&, const Library::ParsedPush&> OnSync; // command, room
    Event<> OnStop;

private:
    using Clock = std::chrono::steady_clock;

    void run(std::shared_ptr<Library::Socket> socket);
    void receive(Library::Socket& socket);
    void handle(base::ByteView datagram);
    void sendGathered(Library::Socket& socket);
    void checkPing();
    Library::Endpoint remote() const;

    const std::string uid_;
    std::string address_, rpcAddress_;
    int port_ = 0, rpcPort_ = 0;
    std::unique_ptr<Library::Crypto> crypto_;
    Library::EventManager events_{"UDP"};
    std::shared_ptr<Library::Socket> socket_;
    std::thread thread_;
    std::atomic<bool> isStarted_ = false, isDisconnectRequested_ = false, isPingEnabled_ = true;
    std::atomic<int64_t> pingTime_ = 0;
    std::atomic<int> sendPeriod_ = 12 * 16; // ms

    mutable std::mutex mutex_; // of the three below
    std::vector<Library::BatchCommand> pending_;
    std::shared_ptr<const Library::Endpoint> remote_;
    std::optional<Clock::time_point> pingSent_; // none is on its way

    // The thread's own.
    Clock::time_point lastSend_ = Clock::now();
    int64_t pingCounter_ = 0;
    int lostPings_ = 0;
};

}
