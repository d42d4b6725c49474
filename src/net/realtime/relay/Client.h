#pragma once
#include "net/realtime/relay/RpcManager.h"
#include "net/realtime/relay/UdpManager.h"

namespace Vell {

// A player's connection to the relay: the command channel, and datagrams for what has to be quick. It belongs to the
// thread that calls `Update`, once a frame; events come from there unless they say otherwise.
class Client : public std::enable_shared_from_this<Client> {
public:
    static constexpr int REG_TIMEOUT = 1500; // ms between two tries to register the datagrams' way
    static constexpr int MAX_TIMEOUT_RETRY = 2;

    explicit Client(std::string uid) : uid_(std::move(uid)) {}
    ~Client() { Disconnect(); }

    void UseEncryption(std::string sid, std::string cipherKey, std::string cipherNonce, std::string macKey, bool rpc,
                       bool udp);
    // 0 keeps a default. Who connects again adds his handlers again.
    void Connect(const std::string& addr, int rpcPort, const std::string& udpAddr, int udpPort,
                 uint32_t udpSendCountLimit, int heartbeatInterval);
    void Disconnect();
    void Update();
    void NoEngine(); // updates it by a thread of its own

    bool IsUdpAvailable() const { return isUdpAvailable_; }
    const std::shared_ptr<RpcManager>& Rpc() const { return rpc_; } // null while it isn't connected
    void RpcSend(int16_t command, base::Bytes payload);
    void UdpSend(int16_t command, base::Bytes payload);
    void Broadcast(const std::string& roomId, base::ByteView data);
    void Message(const std::string& roomId, base::ByteView message);
    void RpcArea(const std::string& uid, float x, float y, float z, base::ByteView metadata);
    void UdpArea(const std::string& uid, float x, float y, float z, base::ByteView metadata);
    void CreateRoom(bool exclusive, int maxMembers);
    void InRoom(const std::string& roomId);
    void JoinRoom(const std::string& roomId);
    void LeaveRoom(const std::string& roomId);
    void FallbackRoomMembers(const std::string& roomId);
    void SetUdpSendRatioByFrame(uint32_t frame);
    void Schedule(std::function<void()> action);
    void PauseHeartbeat();
    void ResumeHeartbeat();
    void UdpPing();
    void DisableUdpPing();
    void ForceFallback();
    int64_t RpcPingTime() const { return rpc_ ? rpc_->PingTime() : 0; }
    int64_t UdpPingTime() const { return udp_ ? udp_->PingTime() : 0; }

    template <class... A>
    using Event = Library::Event<A...>;
    using Text = const std::string&;
    using Bytes = const base::Bytes&;
    Event<uint32_t, bool> OnConnect; // status, success
    Event<> OnArea;
    Event<Bytes> OnAreaSync;
    Event<uint32_t, bool, Text> OnCreateRoom, OnInRoom, OnLeaveRoom; // status, success, room
    Event<uint32_t, bool, const std::optional<std::string>&, const std::vector<std::string>&> OnJoinRoom;
    Event<Text, Text> OnJoinedRoom, OnLeftRoom; // room, member
    Event<Text, Bytes> OnMessage;
    Event<uint32_t, uint32_t, bool, Bytes> OnResponse; // status, command, success
    Event<uint32_t, Text> OnGenericResponseError;
    Event<uint32_t, Text, Bytes> OnSync; // command, room
    Event<int, Text> OnMassMessage;
    Event<> OnForcedFallback;
    Event<> OnOffline;                  // on the channel's thread
    Event<> OnDisconnectedFromServer;   // on the channel's thread
    Event<> OnDisconnect;               // once for each connection
    Event<Text, Text, int> OnException; // "RPC" or "UDP", what, code. The latter on the channel's thread
    Event<bool> OnUdpPing;              // on the channel's thread
    Event<> OnFallback;                 // on the channel's thread
    Event<Bytes> OnAreaPush;
    Event<Text, Bytes> OnBroadcast;
    Event<uint32_t, Text, Bytes> OnPush; // command, room

private:
    void wireRpc();
    void wireUdp();
    void hearResponse(uint32_t status, const Library::ParsedPush& parsed);
    void hearSync(const Library::ParsedPush& parsed);
    void hearJoin(uint32_t status, const Library::ParsedPush& parsed);
    void swapAgent(Text address, int port);
    void register_();
    void finishRegistration(Text address, int port);
    void repeatRegistration();

    const std::string uid_;
    std::atomic<bool> isConnected_ = false, isUdpAvailable_ = true;
    std::shared_ptr<RpcManager> rpc_;
    std::shared_ptr<UdpManager> udp_;
    struct {
        std::string sid, cipherKey, cipherNonce, macKey;
        bool rpc = false, udp = false;
    } cipher_;
    std::optional<std::chrono::steady_clock::time_point> nextTry_; // none: it is registered
    int tries_ = 0;
    uint64_t registering_ = 0; // the handler that waits for the agent's answer
};

}
