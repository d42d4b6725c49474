#include "net/realtime/relay/RpcManager.h"
#include "base/Codec.h"
#include "net/realtime/relay/Crypto.h"
#include "net/realtime/relay/Socket.h"
#include "net/realtime/relay/Util.h"

namespace Vell {

using namespace Library;
using std::chrono::duration_cast;
using std::chrono::milliseconds;

constexpr int MillisecondsToConnect = 5000;
constexpr size_t ReadAtOnce = 64 << 10;

RpcManager::RpcManager(std::string uid) : uid_(std::move(uid)) {}

RpcManager::~RpcManager() {
    if (!thread_.joinable()) return;
    thread_.get_id() == std::this_thread::get_id() ? thread_.detach() : thread_.join();
}

void RpcManager::UseEncryption(const std::string& sid, const std::string& cipherKey, const std::string& cipherNonce,
                               const std::string& macKey) {
    crypto_ = std::make_unique<Crypto>(Util::GuidToUUIDBytes(sid), base::fromBase64(cipherKey),
                                       base::fromBase64(cipherNonce), base::fromBase64(macKey));
}

// --- beginning and end

void RpcManager::Start(const std::string& host, int port, const std::string& udpAddr, int udpPort, int hbInterval,
                       int hbTimeout) {
    Stop();
    if (hbInterval > 0) {
        hbInterval_ = hbInterval;
        hbTimeout_ = hbInterval / 1000 * 3;
    }
    if (hbTimeout > 0) hbTimeout_ = hbTimeout;
    isStarted_ = true;
    isDisconnectRequested_ = false;
    try {
        socket_ = std::make_shared<Socket>(Socket::connect(Endpoint::resolve(host, port), MillisecondsToConnect));
    } catch (const SocketError& error) {
        OnError(error.what(), error.code);
        return;
    }
    events_.Start();
    SwapUdpAgent(udpAddr, udpPort);
    batch_.clear();
    received_.clear();
    hbCounter_ = 0;
    lastTick_ = Clock::now();
    lastReply_ = Util::GetTimestamp(); // a relay that never says a word is silent too
    thread_ = std::thread([self = shared_from_this(), socket = socket_] { self->run(socket); });
}

void RpcManager::Stop() {
    if (!isStarted_.exchange(false)) return;
    OnForcedFallback.clear();
    OnOffline.clear();
    OnError.clear();
    OnResponse.clear();
    OnSync.clear();
    OnUdpSwap.clear();
    OnMassMessage.clear();
    if (socket_) socket_->shutdown();
    events_.Stop();
    {
        std::lock_guard lock(queueMutex_);
        queue_.clear();
    }
    if (thread_.joinable() && thread_.get_id() != std::this_thread::get_id()) thread_.join();
    socket_ = nullptr; // closes it, now that nobody uses it any more
    isRegistered_ = false;
    OnStop();
    OnStop.clear();
}

void RpcManager::Update() {
    if (!isStarted_) return;
    isDisconnectRequested_ ? Stop() : events_.Dispatch();
}

// --- requests

void RpcManager::enqueue(std::function<void(Socket&)> action) {
    if (!isStarted_) return;
    std::lock_guard lock(queueMutex_);
    queue_.push_back(std::move(action));
}

void RpcManager::Send(int16_t command, base::Bytes packet) {
    enqueue([this, command, packet = std::move(packet)](Socket&) mutable {
        batch_.push_back({command, 0, std::move(packet)});
        if (int(batch_.size()) >= BATCH_COUNT_LIMIT) FlushBatch();
    });
}

void RpcManager::FlushBatch() {
    enqueue([this](Socket& socket) { sendBatch(socket); });
}

void RpcManager::SwapUdpAgent(const std::string& udpAddr, int udpPort) {
    udpAddr_ = udpAddr;
    udpPort_ = udpPort;
    std::lock_guard lock(queueMutex_);
    heartbeat_ = Proto::PackRegister(uid_, udpAddr, udpPort, "", 0);
}

void RpcManager::Register(const std::string& udpLocalIp, int udpLocalPort) {
    if (!isStarted_) return;
    isRegistered_ = true;
    Send(REG_CMD, Proto::PackRegister(uid_, udpAddr_, udpPort_, udpLocalIp, udpLocalPort));
}

void RpcManager::sendOfRoom(int16_t command, const std::string& roomId, base::ByteView extra) {
    if (isRegistered_) Send(command, Proto::PackUidAndRoomId(uid_, roomId, extra));
}

void RpcManager::Area(const std::string& uid, float x, float y, float z, base::ByteView metadata) {
    if (isRegistered_) Send(AREA_CMD, Proto::PackArea(uid, x, y, z, metadata));
}

void RpcManager::CreateRoom(bool exclusive, int maxMembers) {
    if (isRegistered_) Send(CREATE_ROOM_CMD, Proto::PackCreateRoom(uid_, exclusive, maxMembers));
}

// --- the channel's thread

void RpcManager::run(std::shared_ptr<Socket> socket) {
    const auto fail = [this](std::string text, int code) {
        Schedule([this, text = std::move(text), code] { OnError(text, code); });
    };
    try {
        while (isStarted_ && readFrames(*socket)) {
            tick();
            runQueue(*socket);
            socket->waitToRead(THREAD_SLEEP_TIME);
        }
    } catch (const SocketError& error) {
        fail(error.what(), error.code);
    } catch (const std::exception& error) {
        fail(error.what(), 0);
    }
    Schedule([this] {
        isDisconnectRequested_ = true;
        Stop();
    });
}

void RpcManager::runQueue(Socket& socket) {
    size_t count;
    {
        std::lock_guard lock(queueMutex_);
        count = queue_.size();
    }
    for (; count > 0; --count) {
        std::function<void(Socket&)> action;
        {
            std::lock_guard lock(queueMutex_);
            if (queue_.empty()) return;
            action = std::move(queue_.front());
            queue_.pop_front();
        }
        action(socket);
    }
}

void RpcManager::sendBatch(Socket& socket) {
    std::span<const BatchCommand> left = batch_;
    while (!left.empty()) {
        const auto some = left.first(std::min(left.size(), Packet::MostInBatch));
        socket.write(Packet::CreateBatch(some, crypto_.get()));
        left = left.subspan(some.size());
    }
    batch_.clear();
}

void RpcManager::tick() {
    const auto now = Clock::now();
    const int passed = int(duration_cast<milliseconds>(now - lastTick_).count());
    if (passed < TIMER_INTERVAL) return;
    lastTick_ = now;
    hbCounter_ += passed;
    if (hbCounter_ >= hbInterval_) {
        hbCounter_ = 0;
        if (Util::GetTimestamp() - lastReply_ > hbTimeout_) {
            Schedule([this] { Stop(); });
            return;
        }
        if (!isPaused_) {
            heartbeatSent_ = now;
            base::Bytes payload;
            {
                std::lock_guard lock(queueMutex_);
                payload = heartbeat_;
            }
            Send(HEARTBEAT_CMD, std::move(payload));
        }
    }
    FlushBatch();
}

bool RpcManager::readFrames(Socket& socket) {
    uint8_t some[ReadAtOnce];
    received_.insert(received_.end(), some, some + socket.read(some, sizeof some));
    size_t at = 0;
    while (received_.size() - at >= Packet::HEADER_SIZE) {
        const base::ByteView left = base::ByteView(received_).subspan(at);
        if (left[0] != Packet::VER0) return false; // a forged length would be waited for for ever
        const size_t size = size_t(Packet::GetPayloadSizeFromHeader(left)) + Packet::HEADER_SIZE + Packet::STOP_SIZE;
        if (left.size() < size) break;
        if (!handle(left.first(size))) return false;
        at += size;
    }
    received_.erase(received_.begin(), received_.begin() + ptrdiff_t(at));
    return !socket.isOver();
}

bool RpcManager::handle(base::ByteView frame) {
    const ParsedPacketData packet = Packet::Parse(frame);
    if (packet.Invalid) return false;
    const base::Bytes payload = crypto_ ? crypto_->Decrypt(packet.Payload) : packet.Payload;
    const ParsedPush parsed = Proto::ParseServerPush(packet.IsReply ? packet.Status : 0, payload);
    if (parsed.Disconnected) {
        OnDisconnectedFromServer();
    } else if (parsed.Heartbeat) {
        pingTime_ = duration_cast<milliseconds>(Clock::now() - heartbeatSent_).count();
        lastReply_ = Util::GetTimestamp();
        if (!parsed.Online) OnOffline();
    } else {
        Schedule(
            [this, isReply = packet.IsReply, status = packet.Status, parsed] { deliver(isReply, status, parsed); });
    }
    return true;
}

void RpcManager::deliver(bool isReply, uint32_t status, const ParsedPush& parsed) {
    if (isReply) {
        OnResponse(status, parsed);
    } else if (const auto agent = Proto::ParseUdpSwap(parsed.Message)) {
        OnUdpSwap(agent->Address, agent->Port);
    } else if (Proto::IsFallbackPacket(parsed.Message)) {
        OnForcedFallback();
    } else if (Proto::IsMassMessage(parsed.Message)) {
        const ParsedMassMessage message = Proto::ParseMassMessage(parsed.Message);
        OnMassMessage(message.Type, message.Message);
    } else {
        OnSync(parsed);
    }
}

}
