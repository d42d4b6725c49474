#pragma once
#include "net/realtime/relay/Event.h"
#include "net/realtime/relay/EventManager.h"
#include "net/realtime/relay/Packet.h"
#include "net/realtime/relay/Proto.h"
#include <atomic>
#include <chrono>
#include <thread>

namespace Vell {

namespace Library {
class Socket;
}

// The command channel: one TCP connection, open as long as the player is connected. A thread of its own writes, reads
// and keeps it alive. Everything else happens on the thread that calls `Update`.
class RpcManager : public std::enable_shared_from_this<RpcManager> {
public:
    static constexpr int16_t REG_CMD = 10, CREATE_ROOM_CMD = 20, JOIN_ROOM_CMD = 21, IN_ROOM_CMD = 22,
                             LEAVE_ROOM_CMD = 29, AREA_CMD = 40, BROADCAST_CMD = 100, HEARTBEAT_CMD = 911,
                             FALLBACK_ROOM_MEMBERS_CMD = 8010;
    static constexpr int THREAD_SLEEP_TIME = 20, TIMER_INTERVAL = 100; // ms
    static constexpr int BATCH_COUNT_LIMIT = 10;                       // requests that are sent at once

    explicit RpcManager(std::string uid);
    ~RpcManager();

    void UseEncryption(const std::string& sid, const std::string& cipherKey, const std::string& cipherNonce,
                       const std::string& macKey);
    // Waits some seconds for the connection. The interval is in ms, the time-out in seconds; 0 keeps what it is.
    void Start(const std::string& host, int port, const std::string& udpAddr, int udpPort, int hbInterval,
               int hbTimeout);
    void Stop();
    void Update();
    void Schedule(std::function<void()> action) { events_.Schedule(std::move(action)); }

    void PauseHeartbeat() { isPaused_ = true; } // silence ends the connection all the same
    void ResumeHeartbeat() { isPaused_ = false; }
    void SwapUdpAgent(const std::string& udpAddr, int udpPort);
    void Register(const std::string& udpLocalIp, int udpLocalPort);
    void Send(int16_t command, base::Bytes packet);
    void FlushBatch();

    // Only once registered.
    void Area(const std::string& uid, float x, float y, float z, base::ByteView metadata);
    void CreateRoom(bool exclusive, int maxMembers);
    void JoinRoom(const std::string& roomId) { sendOfRoom(JOIN_ROOM_CMD, roomId); }
    void LeaveRoom(const std::string& roomId) { sendOfRoom(LEAVE_ROOM_CMD, roomId); }
    void InRoom(const std::string& roomId) { sendOfRoom(IN_ROOM_CMD, roomId); }
    void Broadcast(const std::string& roomId, base::ByteView message) { sendOfRoom(BROADCAST_CMD, roomId, message); }
    void FallbackRoomMembers(const std::string& roomId) { sendOfRoom(FALLBACK_ROOM_MEMBERS_CMD, roomId); }

    int64_t PingTime() const { return pingTime_; } // ms

    template <class... A>
    using Event = Library::Event<A...>;
    Event<const std::string&, int> OnError; // what, and the socket's code or 0
    Event<uint32_t, const Library::ParsedPush&> OnResponse;
    Event<const Library::ParsedPush&> OnSync;
    Event<const std::string&, int> OnUdpSwap;
    Event<int, const std::string&> OnMassMessage;
    Event<> OnForcedFallback;
    Event<> OnOffline, OnDisconnectedFromServer; // on the channel's own thread
    Event<> OnStop;

private:
    using Clock = std::chrono::steady_clock;

    void run(std::shared_ptr<Library::Socket> socket);
    bool readFrames(Library::Socket& socket); // false: the connection is over
    bool handle(base::ByteView frame);
    void deliver(bool isReply, uint32_t status, const Library::ParsedPush& parsed);
    void tick();
    void runQueue(Library::Socket& socket);
    void sendBatch(Library::Socket& socket);
    void enqueue(std::function<void(Library::Socket&)> action);
    void sendOfRoom(int16_t command, const std::string& roomId, base::ByteView extra = {});

    const std::string uid_;
    std::string udpAddr_;
    int udpPort_ = 0;
    std::atomic<bool> isStarted_ = false, isPaused_ = false;
    bool isRegistered_ = false, isDisconnectRequested_ = false;
    int hbInterval_ = 5000, hbTimeout_ = 15;
    std::unique_ptr<Library::Crypto> crypto_;
    Library::EventManager events_{"RPC"};
    std::shared_ptr<Library::Socket> socket_;
    std::thread thread_;

    std::mutex queueMutex_; // of the two below
    std::deque<std::function<void(Library::Socket&)>> queue_;
    base::Bytes heartbeat_;

    // The thread's own.
    std::vector<Library::BatchCommand> batch_;
    base::Bytes received_;
    Clock::time_point lastTick_;
    int hbCounter_ = 0, lastReply_ = 0;
    Clock::time_point heartbeatSent_;
    std::atomic<int64_t> pingTime_ = 0;
};

}
