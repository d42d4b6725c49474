/*
 * Pairs requests to the relay with their answers, and passes on what the relay pushes unasked. A
 * Command function enters its request in the Pending list for that answer type and returns a
 * Response; nothing goes out until OnFinished is called on it. Answers arrive through the client's
 * OnResponse, go to the Pending with the same command number, and end the Response whose CallerId
 * they carry. SetClient has to come before any Command request. FastCommand sends without a
 * Response, and Sync turns pushed payloads into typed events.
 */
#include "net/realtime/Command.h"
#include "engine/Stream.h"
#include "net/realtime/relay/Client.h"

namespace Vell::Protocol {

// --- one request

template <class T>
void Response<T>::OnFinished(std::function<void()> callback) {
    // The callback and the timer are in place before the request goes out. The timer reads
    // ResponseTimeout here, so a change to it has to come before OnFinished: 10000 gives 10.0
    // seconds.
    callback_ = std::move(callback);
    // In the game's real time, also while it is paused, and on the main thread.
    timer_ = engine::timer(ResponseTimeout / 1000.0, engine::Clock::Unscaled)
                 .subscribe([self = this->shared_from_this()](int64_t) {
                     // The lambda's shared pointer keeps the Response alive while it waits, even
                     // if the caller has dropped its own.
                     self->Success = false;
                     self->Timeout = true;
                     self->Callback();
                 });
    if (send_) send_();
}

template <class T>
void Response<T>::Callback() {
    // Holds the object to the end of the method, since disposing the timer may release the lambda
    // that holds another reference.
    const auto self = this->shared_from_this();
    std::exchange(timer_, {}).dispose();
    send_ = nullptr;
    // The callback is taken out before it runs. A request that has timed out is still in its
    // Pending list, and when match ends it later, this finds nothing left to call.
    if (const auto callback = std::exchange(callback_, nullptr)) callback();
}

// --- the answers find their requests by number

namespace {

// The requests of one kind that are still open, in the order they were issued. Each kind counts
// its own CallerIds, so the same number can be in use under two commands.
template <class Reply>
struct Pending {
    uint16_t command; // the number of request and answer
    uint16_t counter = 0;
    std::vector<ResponsePtr<Reply>> list = {};

    ResponsePtr<Reply> add() {
        auto response = std::make_shared<Response<Reply>>();
        response->CallerId = ++counter;
        response->CommandId = command;
        // 0xFFFF is still given out; then the count starts over, so the next request gets 1 and 0
        // is never used.
        if (counter == 0xFFFF) counter = 0;
        list.push_back(response);
        return response;
    }

    void match(uint32_t status, bool success, base::ByteView payload) {
        // With nothing open, the payload isn't even unpacked.
        if (list.empty()) return;
        const Reply reply = Reply::unpack(payload);
        // Ended requests are gathered here and called back after the loop, because a callback that
        // issues a new request changes the list.
        std::vector<ResponsePtr<Reply>> ended;
        // Runs from the back, so that erasing an entry doesn't shift those still to be visited.
        // With 4, 5 and 6 open, an answer to 6 ends 6 with its data and 5 as timed out; 4 is at
        // index 0, which never counts as late, and stays.
        for (size_t i = list.size(); i-- > 0;) {
            const ResponsePtr<Reply> response = list[i];
            const bool isLate = i > 0 && response->CallerId < reply.CallerId; // its answer would have come before
            if (!isLate && response->CallerId != reply.CallerId) continue;
            list.erase(list.begin() + ptrdiff_t(i));
            response->Success = !isLate && success;
            response->Timeout = isLate;
            // A late request keeps the Status it had and gets no Data, as this answer belongs to
            // another.
            if (!isLate) {
                response->Status = status;
                response->Data = reply;
            }
            ended.push_back(response);
        }
        for (const auto& response : ended) response->Callback(); // it may ask anew
    }
};

// Keeps the open requests of one client, with one Pending for each answer type. Replacing the
// client replaces this whole object, lists and counters included.
class CommandResponse {
public:
    explicit CommandResponse(std::shared_ptr<Client> client) : client_(std::move(client)) {}

    template <class Reply, class Request>
    ResponsePtr<Reply> issue(Request request) {
        // The answer type alone picks the list, so a type may stand only once in the tuple; a
        // second entry wouldn't compile.
        auto response = std::get<Pending<Reply>>(pending_).add();
        // Has to be set before the request is moved into the send function, which packs it only
        // when it is sent.
        request.CallerId = response->CallerId;
        response->SetSend(
            [client = std::weak_ptr(client_), command = int16_t(response->CommandId), request = std::move(request)] {
                // The client is held weakly, so an unsent request doesn't keep it alive. If it is
                // gone by then, nothing is sent and the timer ends the request.
                if (const auto to = client.lock()) to->RpcSend(command, request.Pack());
            });
        return response;
    }

    void hear(uint32_t status, uint32_t command, bool success, const base::Bytes& payload) {
        // Tried on every Pending in the tuple; a command number that none of them has is ignored.
        const auto match = [&](auto& pending) {
            if (pending.command == command) pending.match(status, success, payload);
        };
        std::apply([&](auto&... each) { (match(each), ...); }, pending_);
    }

private:
    std::shared_ptr<Client> client_;
    // The numbers below are in the order of these types, and each has to stay with its own.
    std::tuple<Pending<PacketDataRes>, Pending<CreateRoomRes>, Pending<JoinRoomRes>, Pending<LeaveRoomRes>,
               Pending<KickUserRes>, Pending<SendChatRes>, Pending<SendSymbolchatRes>, Pending<RoomPingRes>>
        pending_{{200}, {300}, {301}, {302}, {303}, {400}, {401}, {410}};
};

std::shared_ptr<CommandResponse> response_g;
std::shared_ptr<Client> fastClient_g;

// The text given here serves only the message of the exception.
CommandResponse& responseFor(const char* operation) {
    if (!response_g)
        throw std::logic_error("Command." + std::string(operation) +
                               " must have instance of client by calling Command.SetClient()");
    return *response_g;
}

}

void Command::SetClient(std::shared_ptr<Client> client) {
    // Requests still open under the former client lose their list here, so no answer reaches them
    // any more and their timers end them.
    response_g = client ? std::make_shared<CommandResponse>(client) : nullptr;
    if (!client) return;
    // Held weakly, because the CommandResponse owns the client: a strong pointer in the client's
    // event would keep both alive for good.
    client->OnResponse.add([response = std::weak_ptr(response_g)](uint32_t status, uint32_t command, bool success,
                                                                  const base::Bytes& payload) {
        if (const auto self = response.lock()) self->hear(status, command, success, payload);
    });
}

// --- the requests

ResponsePtr<PacketDataRes> Command::RelayPacket(const std::string& uid, const std::string& roomKey, uint32_t type,
                                                const std::string& targetUid, base::Bytes data) {
    // CallerId is left out here and in the requests below, since issue fills it in.
    return responseFor("RelayPacket(string uid,string roomKey,uint type,string targetUid,byte[] data)")
        .issue<PacketDataRes>(Protocol::RelayPacket{
            .Uid = uid, .RoomKey = roomKey, .Type = type, .TargetUid = targetUid, .Data = std::move(data)});
}

ResponsePtr<CreateRoomRes> Command::CreateRoom(const std::string& uid, const std::string& roomId, uint8_t maxMembers) {
    return responseFor("CreateRoom(string uid,string roomId,byte maxMembers)")
        .issue<CreateRoomRes>(Protocol::CreateRoom{.Uid = uid, .RoomId = roomId, .MaxMembers = maxMembers});
}

ResponsePtr<JoinRoomRes> Command::JoinRoom(const std::string& uid, uint8_t slotNumber, const std::string& roomId) {
    return responseFor("JoinRoom(string uid,byte slotNumber,string roomId)")
        .issue<JoinRoomRes>(Protocol::JoinRoom{.Uid = uid, .SlotNumber = slotNumber, .RoomId = roomId});
}

ResponsePtr<LeaveRoomRes> Command::LeaveRoom(const std::string& uid, uint8_t slotNumber, const std::string& roomId) {
    return responseFor("LeaveRoom(string uid,byte slotNumber,string roomId)")
        .issue<LeaveRoomRes>(Protocol::LeaveRoom{.Uid = uid, .SlotNumber = slotNumber, .RoomId = roomId});
}

ResponsePtr<SendChatRes> Command::SendChat(const std::string& uid, const std::string& roomId,
                                           const std::string& message) {
    return responseFor("SendChat(string uid,string roomId,string message)")
        .issue<SendChatRes>(Protocol::SendChat{.Uid = uid, .RoomId = roomId, .Message = message});
}

ResponsePtr<KickUserRes> Command::KickUser(const std::string& uid, const std::string& targetUid,
                                           const std::string& roomId) {
    return responseFor("KickUser(string uid,string targetUid,string roomId)")
        .issue<KickUserRes>(Protocol::KickUser{.Uid = uid, .TargetUid = targetUid, .RoomId = roomId});
}

ResponsePtr<SendSymbolchatRes> Command::SendSymbolchat(const std::string& uid, const std::string& roomId,
                                                       uint32_t messageHash) {
    return responseFor("SendSymbolchat(string uid,string roomId,uint messageHash)")
        .issue<SendSymbolchatRes>(Protocol::SendSymbolchat{.Uid = uid, .RoomId = roomId, .MessageHash = messageHash});
}

ResponsePtr<RoomPingRes> Command::RoomPing(const std::string& uid, const std::string& roomId) {
    return responseFor("RoomPing(string uid,string roomId)")
        .issue<RoomPingRes>(Protocol::RoomPing{.Uid = uid, .RoomId = roomId});
}

void FastCommand::SetClient(std::shared_ptr<Client> client) { fastClient_g = std::move(client); }

void FastCommand::RelayPacket(const std::string& uid, const std::string& roomKey, uint32_t type,
                              const std::string& targetUid, base::Bytes data) {
    // Without a client the packet is dropped silently, where Command would throw.
    if (!fastClient_g) return;
    const Protocol::RelayPacket packet{
        .Uid = uid, .RoomKey = roomKey, .Type = type, .TargetUid = targetUid, .Data = std::move(data)};
    // The same command number as Command's RelayPacket, but no Pending entry is made, so the
    // caller learns nothing of the outcome.
    fastClient_g->UdpSend(200, packet.Pack()); // or the other way, while this one is closed
}

// --- what the relay tells by itself

std::shared_ptr<Sync> Sync::of(Client& client) {
    // The client's events hold this object only weakly. The caller has to keep the returned
    // pointer, or the handlers do nothing.
    const auto sync = std::make_shared<Sync>();
    // Held while it tells: who hears it may end the connection.
    const auto hearAny = [weak = std::weak_ptr(sync)](uint32_t, const std::string&, const base::Bytes& payload) {
        if (const auto self = weak.lock()) self->hear(payload);
    };
    // Both events lead to hear, which tells the messages apart by the type in the payload and not
    // by the way they came.
    client.OnSync.add(hearAny);
    client.OnPush.add(hearAny);
    // Takes a pointer to one of the two PushData events, so joining and leaving share one handler.
    const auto tell = [weak = std::weak_ptr(sync)](Library::Event<const PushData&> Sync::* event) {
        return [weak, event](const std::string& room, const std::string& member) {
            if (const auto self = weak.lock()) ((*self).*event)(PushData{room, member});
        };
    };
    client.OnJoinedRoom.add(tell(&Sync::OnJoinRoom));
    client.OnLeftRoom.add(tell(&Sync::OnLeaveRoom));
    return sync;
}

void Sync::hear(base::ByteView payload) {
    // The payload is unpacked only if somebody listens. The second argument is 0 in every case.
    const auto tell = [&]<class R>(const Library::Event<const R&, int>& event) {
        if (!event.empty()) event(R::unpack(payload), 0);
    };
    // A payload of any other type is passed over.
    switch (Processor::GetType(payload)) {
    case PacketData::Type_: return tell(OnPacketData);
    case JoinRoomSync::Type_: return tell(OnJoinRoomSync);
    case LeaveRoomSync::Type_: return tell(OnLeaveRoomSync);
    case ChatSync::Type_: return tell(OnChatSync);
    case SymbolchatSync::Type_: return tell(OnSymbolchatSync);
    default: return;
    }
}

// Needs a client, as it is dereferenced below, although both SetClient functions accept null.
// Assigning Sync lets go of the former one, so listeners have to be added to the new one.
void CommandManager::Setup(std::shared_ptr<Client> client) {
    Command::SetClient(client);
    FastCommand::SetClient(client);
    Sync = Protocol::Sync::of(*client);
}

// The methods of Response are defined in this file, so other files can link only to the types
// named here. A new answer type needs a line here and an entry in pending_.
template class Response<PacketDataRes>;
template class Response<CreateRoomRes>;
template class Response<JoinRoomRes>;
template class Response<LeaveRoomRes>;
template class Response<SendChatRes>;
template class Response<KickUserRes>;
template class Response<SendSymbolchatRes>;
template class Response<RoomPingRes>;

}
