#include "net/realtime/relay/UdpManager.h"
#include "base/Codec.h"
#include "base/Format.h"
#include "net/realtime/relay/Crypto.h"
#include "net/realtime/relay/Socket.h"
#include "net/realtime/relay/Util.h"

namespace Vell {

using namespace Library;
using std::chrono::duration_cast;
using std::chrono::milliseconds;

UdpManager::UdpManager(std::string uid) : uid_(std::move(uid)) {}

UdpManager::~UdpManager() {
    if (!thread_.joinable()) return;
    thread_.get_id() == std::this_thread::get_id() ? thread_.detach() : thread_.join();
}

void UdpManager::UseEncryption(const std::string& sid, const std::string& cipherKey, const std::string& cipherNonce,
                               const std::string& macKey) {
    crypto_ = std::make_unique<Crypto>(Util::GuidToUUIDBytes(sid), base::fromBase64(cipherKey),
                                       base::fromBase64(cipherNonce), base::fromBase64(macKey));
}

void UdpManager::SetPacketSendRatioByFrame(uint32_t sendCountLimit) { sendPeriod_ = int(sendCountLimit) * 16; }

// --- beginning and end

void UdpManager::Start(const std::string& address, int port, const std::string& rpcAddress, int rpcPort) {
    Stop();
    isDisconnectRequested_ = false;
    events_.Start();
    rpcAddress_ = rpcAddress;
    rpcPort_ = rpcPort;
    lostPings_ = 0;
    isStarted_ = true;
    try {
        SwapAgent(address, port);
        socket_ = std::make_shared<Socket>(Socket::datagrams(remote()));
        thread_ = std::thread([self = shared_from_this(), socket = socket_] { self->run(socket); });
    } catch (const SocketError& error) {
        OnError(base::format("[UDP] message {0} trace: {1}", error.what(), ""), error.code);
    }
}

bool UdpManager::Stop() {
    if (!isStarted_.exchange(false)) return false;
    OnSync.clear();
    OnRegister.clear();
    OnPing.clear();
    OnError.clear();
    OnResponse.clear();
    events_.Stop();
    if (thread_.joinable() && thread_.get_id() != std::this_thread::get_id()) thread_.join(); // it never waits long
    socket_ = nullptr;
    OnStop();
    OnStop.clear();
    return true;
}

void UdpManager::Update() {
    if (!isStarted_) return;
    isDisconnectRequested_ ? void(Stop()) : events_.Dispatch();
}

bool UdpManager::SwapAgent(const std::string& address, int port) {
    if (address == address_ && port == port_ && remote_) return false;
    address_ = address;
    port_ = port;
    auto found = std::make_shared<const Endpoint>(Endpoint::resolve(address, port));
    std::lock_guard lock(mutex_);
    remote_ = std::move(found);
    return true;
}

Endpoint UdpManager::remote() const {
    std::lock_guard lock(mutex_);
    return *remote_;
}

// --- what is to be sent

void UdpManager::Send(int16_t command, base::ByteView payload) {
    if (!isStarted_) return;
    base::Bytes record = Proto::AddId(uid_, payload);
    std::lock_guard lock(mutex_);
    pending_.push_back({command, 0, std::move(record)});
}

void UdpManager::Register() { Send(REG_CMD, Proto::PackRegister(uid_, rpcAddress_, rpcPort_, "", 0)); }

void UdpManager::Area(const std::string& uid, float x, float y, float z, base::ByteView metadata) {
    Send(AREA_CMD, Proto::PackArea(uid, x, y, z, metadata));
}

void UdpManager::Broadcast(const std::string& roomId, base::ByteView data) {
    Send(BROADCAST_CMD, Proto::PackUidAndRoomId(uid_, roomId, data));
}

void UdpManager::Ping() {
    {
        std::lock_guard lock(mutex_);
        pingSent_ = Clock::now();
    }
    Send(PING_ID, {});
}

// --- the channel's thread

void UdpManager::run(std::shared_ptr<Socket> socket) {
    try {
        while (isStarted_) {
            receive(*socket);
            sendGathered(*socket);
            checkPing();
            socket->waitToRead(THREAD_SLEEP_TIME);
        }
    } catch (const std::exception& error) {
        OnError(base::format("[UDP] message: {0} trace: {1}", error.what(), ""), 0);
    }
    isDisconnectRequested_ = true;
}

void UdpManager::receive(Socket& socket) {
    uint8_t datagram[64 << 10];
    const Endpoint agent = remote();
    Endpoint from;
    constexpr int MostAtOnce = 50; // a flood doesn't keep it from sending
    for (int i = 0; i < MostAtOnce; ++i) {
        const size_t size = socket.receiveFrom(from, datagram, sizeof datagram);
        if (size == 0) return;
        if (from == agent) handle({datagram, size});
    }
}

void UdpManager::handle(base::ByteView datagram) {
    base::Bytes plain;
    if (crypto_) {
        try {
            plain = crypto_->Decrypt(datagram);
        } catch (const std::exception&) {
            return; // forged, or damaged on its way
        }
        datagram = plain;
    }
    const ParsedPacketData packet = Packet::Parse(datagram);
    if (packet.Invalid) return;
    if (packet.IsPing) {
        {
            std::lock_guard lock(mutex_);
            if (pingSent_) pingTime_ = duration_cast<milliseconds>(Clock::now() - *pingSent_).count();
            pingSent_.reset();
        }
        lostPings_ = 0;
        if (isPingEnabled_) OnPing(true);
        return;
    }
    if (packet.IsFallbackNotification) {
        isPingEnabled_ = false;
        OnPing(false);
        return;
    }
    if (packet.PayloadSize < 5) return; // shorter than any message
    const ParsedPush parsed = Proto::ParseServerPush(packet.IsReply ? packet.Status : 0, packet.Payload);
    events_.Schedule([this, isReply = packet.IsReply, status = packet.Status, parsed] {
        if (parsed.Command == uint32_t(REG_CMD)) {
            const UdpAgent seen = Proto::ParseAgent(parsed.Message);
            OnRegister(seen.Address, seen.Port);
        } else if (isReply) {
            OnResponse(parsed, parsed.Command, parsed.Success, status);
        } else {
            OnSync(parsed.Command, parsed.RoomId, parsed);
        }
    });
}

void UdpManager::sendGathered(Socket& socket) {
    const auto now = Clock::now();
    const int64_t elapsed = duration_cast<milliseconds>(now - lastSend_).count();
    if (elapsed < sendPeriod_) return;
    if (isPingEnabled_) {
        if (pingCounter_ >= PING_INTERVAL) {
            pingCounter_ = 0;
            Ping();
        }
        pingCounter_ += elapsed;
    }
    lastSend_ = now;
    std::vector<BatchCommand> records;
    {
        std::lock_guard lock(mutex_);
        records.swap(pending_);
    }
    const Endpoint agent = remote();
    for (size_t first = 0; first < records.size();) {
        size_t size = Packet::BATCH_HEADER_STOP_SIZE, end = first;
        do {
            size += Packet::BATCH_P_HEADER_SIZE + records[end++].payload.size();
        } while (end < records.size() && end - first < Packet::MostInBatch &&
                 size + Packet::BATCH_P_HEADER_SIZE + records[end].payload.size() <= MostInDatagram);
        socket.sendTo(agent, Packet::CreateBatch(std::span(records).subspan(first, end - first), crypto_.get()));
        first = end;
    }
}

void UdpManager::checkPing() {
    if (!isPingEnabled_ || OnPing.empty()) return;
    {
        std::lock_guard lock(mutex_);
        if (!pingSent_ || Clock::now() - *pingSent_ < milliseconds(PING_TIMEOUT)) return;
        pingSent_.reset();
    }
    if (++lostPings_ >= PING_FAILED_LIMIT) OnPing(false);
}

}
