#pragma once
#include "net/realtime/relay/Event.h"
#include "net/realtime/relay/Socket.h"
#include <atomic>
#include <deque>
#include <list>
#include <thread>

namespace Vell {

// A player whom datagrams reach without the relay.
class Buddy {
public:
    explicit Buddy(std::shared_ptr<Library::Socket> client) : client_(std::move(client)) {}

    std::string Uid, Address;
    int Port = 0;
    Library::Event<const std::string&, const Library::SocketError&> OnError;
    Library::Event<const std::string&, const base::Bytes&> OnReceive;

    void Connect(); // finds her address
    void Disconnect();
    void QueuePacket(base::Bytes packet);                                   // from any thread
    void Send();                                                            // one that waits
    bool Receive(const Library::Endpoint& from, const base::Bytes& packet); // false: it isn't hers
    std::string ToString() const { return "uid: " + Uid + " " + Address + ":" + std::to_string(Port); }

private:
    std::shared_ptr<Library::Socket> client_;
    std::mutex mutex_; // of the queue
    std::deque<base::Bytes> sendQueue_;
    Library::Endpoint ipe_;
    std::atomic<bool> isConnected_ = false;
};

// Sends datagrams to buddies, and takes theirs, on a thread of its own.
class P2PManager {
public:
    static constexpr int FATAL_ERR_CODE = 0, THREAD_SLEEP_TIME = 10; // ms

    explicit P2PManager(std::string uid) : uid_(std::move(uid)) {}
    ~P2PManager() { Stop(); }

    void Start(const std::string& defaultAddress, int defaultPort);
    void Stop();
    void AddBuddy(const std::string& uid, const std::string& address, int port);
    void RemoveBuddy(const std::string& uid);
    void SendTo(const std::string& uid, const base::Bytes& packet);
    void Broadcast(const base::Bytes& packet);

    std::string LocalAddress;
    int LocalPort = 0;
    Library::Event<const std::string&, const base::Bytes&> OnReceive;
    Library::Event<const std::string&, int> OnMyError;
    Library::Event<const std::string&, const std::string&, int> OnError; // of a buddy

private:
    void run();
    void receive();

    const std::string uid_;
    std::mutex mutex_; // of the list
    std::list<std::shared_ptr<Buddy>> buddies_;
    std::shared_ptr<Library::Socket> client_;
    std::atomic<bool> isStarted_ = false;
    std::thread networkThread_;
};

}
