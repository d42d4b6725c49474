#include "net/realtime/relay/P2PManager.h"
#include <algorithm>

namespace Vell {

using Library::Endpoint;
using Library::Socket;
using Library::SocketError;

// --- a buddy

void Buddy::Connect() {
    if (isConnected_) return;
    isConnected_ = true;
    try {
        ipe_ = Endpoint::resolve(Address, Port);
    } catch (const SocketError& error) {
        OnError(Uid, error);
    }
}

void Buddy::Disconnect() {
    if (!isConnected_.exchange(false)) return;
    OnError.clear();
    OnReceive.clear();
}

void Buddy::QueuePacket(base::Bytes packet) {
    std::lock_guard lock(mutex_);
    sendQueue_.push_back(std::move(packet));
}

void Buddy::Send() {
    base::Bytes packet;
    {
        std::lock_guard lock(mutex_);
        if (sendQueue_.empty()) return;
        packet = std::move(sendQueue_.front());
        sendQueue_.pop_front();
    }
    if (isConnected_ && ipe_.size) client_->sendTo(ipe_, packet);
}

bool Buddy::Receive(const Endpoint& from, const base::Bytes& packet) {
    if (!isConnected_ || !ipe_.size || !(from == ipe_)) return false;
    OnReceive(Uid, packet);
    return true;
}

// --- all of them

void P2PManager::Start(const std::string& defaultAddress, int defaultPort) {
    if (isStarted_.exchange(true)) return;
    try {
        client_ = std::make_shared<Socket>(Socket::datagrams(Endpoint::resolve(defaultAddress, defaultPort)));
        const Endpoint local = client_->bindAny();
        LocalAddress = local.host();
        LocalPort = local.port();
        networkThread_ = std::thread([this] { run(); });
    } catch (const SocketError& error) {
        OnMyError(std::string("[P2P] message: ") + error.what() + " trace: ", error.code);
    }
}

void P2PManager::Stop() {
    if (!isStarted_.exchange(false)) return;
    OnReceive.clear();
    OnMyError.clear();
    OnError.clear();
    if (networkThread_.joinable()) networkThread_.join();
    client_ = nullptr;
    for (const auto& buddy : std::exchange(buddies_, {})) buddy->Disconnect();
}

void P2PManager::AddBuddy(const std::string& uid, const std::string& address, int port) {
    if (!isStarted_) return;
    const auto buddy = std::make_shared<Buddy>(client_);
    buddy->Uid = uid;
    buddy->Address = address;
    buddy->Port = port;
    buddy->OnReceive.add([this](const std::string& from, const base::Bytes& packet) { OnReceive(from, packet); });
    buddy->OnError.add([this](const std::string& of, const SocketError& error) {
        OnError(of, "[P2P] uid: " + of + " message: " + error.what() + " trace: ", error.code);
    });
    buddy->Connect();
    std::lock_guard lock(mutex_);
    buddies_.push_back(buddy);
}

void P2PManager::RemoveBuddy(const std::string& uid) {
    std::lock_guard lock(mutex_);
    const auto found = std::ranges::find(buddies_, uid, &Buddy::Uid);
    if (!isStarted_ || found == buddies_.end()) return;
    (*found)->Disconnect();
    buddies_.erase(found);
}

void P2PManager::SendTo(const std::string& uid, const base::Bytes& packet) {
    std::lock_guard lock(mutex_);
    for (const auto& buddy : buddies_)
        if (buddy->Uid == uid) buddy->QueuePacket(packet);
}

void P2PManager::Broadcast(const base::Bytes& packet) {
    std::lock_guard lock(mutex_);
    for (const auto& buddy : buddies_) buddy->QueuePacket(packet);
}

void P2PManager::run() {
    while (isStarted_) {
        receive();
        {
            std::lock_guard lock(mutex_);
            for (const auto& buddy : buddies_) buddy->Send();
        }
        client_->waitToRead(THREAD_SLEEP_TIME);
    }
}

// It belongs to the buddy who has sent it; from anybody else it is dropped.
void P2PManager::receive() {
    uint8_t datagram[64 << 10];
    Endpoint from;
    while (const size_t size = client_->receiveFrom(from, datagram, sizeof datagram)) {
        std::list<std::shared_ptr<Buddy>> buddies;
        {
            std::lock_guard lock(mutex_);
            buddies = buddies_;
        }
        const base::Bytes packet(datagram, datagram + size);
        for (const auto& buddy : buddies)
            if (buddy->Receive(from, packet)) break;
    }
}

}
