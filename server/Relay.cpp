/*
 * Relays messages between players in a room, over TCP and, where it works, UDP. Relay::login()
 * makes a session with fresh keys; the first valid record on a TCP connection binds the two, and
 * handle() then carries out each command. One thread polls the sockets and does the reading, while
 * replies are queued in each connection's buffer and written from there. The state's mutex guards
 * all of this against login() and setFault() on other threads. Lobbies is called while it is held,
 * so nothing may call the relay with the lobbies' lock taken.
 */
#include "server/Relay.h"
#include "base/Codec.h"
#include "net/realtime/relay/Crypto.h"
#include "net/realtime/relay/Messages.h"
#include "net/realtime/relay/Packet.h"
#include "net/realtime/relay/Proto.h"
#include "net/realtime/relay/Socket.h"
#include "net/realtime/relay/Util.h"
#include "server/Lobbies.h"
#include "server/Log.h"
#include <atomic>
#include <fcntl.h>
#include <list>
#include <netinet/tcp.h>
#include <openssl/rand.h>
#include <poll.h>
#include <random>
#include <sstream>
#include <thread>
#include <unistd.h>
#include <unordered_map>

namespace server {

using base::Bytes;
using base::ByteView;
using base::Value;
using RTC::Protocol::Packer;
using Vell::Library::Endpoint;
using Vell::Library::Proto;
using FrameForm = Vell::Library::Packet;
using namespace Vell::Protocol;
using SteadyClock = std::chrono::steady_clock;

namespace {

// The heartbeat is counted from Session::heard, the login from the moment of connecting, and the
// finish from Connection::finish().
constexpr auto TimeToHeartbeat = std::chrono::seconds(15), TimeToLogin = std::chrono::seconds(10),
               TimeToFinish = std::chrono::seconds(1);
// Beyond these sizes a frame ends its connection, unsent output finishes it, and a datagram is
// replaced by TCP. Strangers are connections without a session.
constexpr size_t LargestFrame = 1 << 20, MostToSend = 4 << 20, MostInDatagram = 1400, MostConnections = 1000,
                 MostStrangers = 100;
constexpr uint8_t Online[] = {0xDE, 0xAD, 0xBE, 0xEF, 1}, Offline[] = {0xDE, 0xAD, 0xBE, 0xEF, 0},
                  Disconnected[] = {0xDE, 0xAD, 0xBE, 0xEF, 0xFF}, Pong[] = {0xDE, 0xAD, 0xBE, 0xEF},
                  FallBack[] = {0xFE, 0xED, 0xBE, 0xEF};

Bytes secret(size_t size) {
    Bytes bytes(size);
    // Going on after a failure would hand out keys made of the zeros that the buffer starts with.
    if (RAND_bytes(bytes.data(), int(size)) != 1) throw std::runtime_error("the system has no secrets to give");
    return bytes;
}

std::string uuidOf(ByteView bytes) {
    std::string text = base::toHex(bytes);
    // Ascending order matters, since each position counts the dashes already inserted: 32 hex
    // digits become groups of 8, 4, 4, 4 and 12.
    for (const size_t at : {8, 13, 18, 23}) text.insert(at, "-");
    return text;
}

// Lives in a std::list, so that a session's pointer to it stays good while others come and go.
// `since` is the time of connecting at first, and the time of finishing after finish().
struct Connection {
    int socket;
    SteadyClock::time_point since = SteadyClock::now();
    Bytes in{}, out{};
    struct Session* session = nullptr; // none before the first record
    bool isOver = false;               // closed once all is sent

    void finish() {
        isOver = true;
        since = SteadyClock::now();
    }
};

struct Room;

// Owned by State::sessions; rooms and connections only point to it, so it has to leave both before
// it is erased. `seen` holds mere claims from datagrams, and `udp` is picked from them by
// registerUser().
struct Session {
    int64_t user = 0;
    std::string uid;
    Bytes id, key, nonce, mac;
    uint32_t received = 0, sent = 0; // the last numbers
    Connection* connection = nullptr;
    SteadyClock::time_point heard{};
    std::vector<Endpoint> seen;  // where datagrams with her id have come from
    std::optional<Endpoint> udp; // hers, by her own word over TCP
    Room* room = nullptr;
    int slot = 0;
};

// Ends when its owner leaves, so a room that can be found has at least one member and owner() may
// read the front.
struct Room {
    std::string id, key;
    std::vector<Session*> members; // the owner first
    Session* owner() const { return members.front(); }
};

// Big-endian: the bytes 01 02 give 258. The caller checks the length first. Four bytes from 80 00
// 00 00 up come out negative, which is why callers cast those to uint32_t.
int numberAt(ByteView bytes, size_t at, size_t width) {
    int number = 0;
    for (size_t i = at; i < at + width; ++i) number = number << 8 | bytes[i];
    return number;
}

Bytes frame(ByteView payload, bool isReply, int status) {
    Packer packer(int(payload.size()) + FrameForm::HEADER_SIZE + FrameForm::STOP_SIZE);
    packer.write(uint32_t(payload.size()));
    packer.write(isReply);
    packer.write(uint8_t(status));
    packer.write(uint16_t(0));
    packer.writeRaw(payload);
    packer.write(FrameForm::STOP);
    return std::move(*packer.Buffer());
}

// The 6 is for the fixed fields: one byte of kind, two of command, two of message size and one of
// room id length. A message may therefore have 65535 bytes at most, and a room id 255.
Bytes pushOf(int command, ByteView message, std::string_view roomId = "") {
    Packer packer(int(message.size() + roomId.size()) + 6);
    packer.write(uint8_t(0));
    packer.write(uint16_t(command));
    packer.write(uint16_t(message.size()));
    packer.writeRaw(message);
    packer.write(uint8_t(roomId.size()));
    packer.writeRaw(base::bytesOf(roomId));
    return std::move(*packer.Buffer());
}

// The records of a client's frame, without its head.
struct Record {
    // The payload is a view into the frame, valid only as long as the frame's buffer is unchanged.
    int command = 0;
    ByteView payload;
};
// Gives nothing unless the whole frame is in order: version, a length that matches exactly, the
// stop mark, and records that fill the space without a rest.
std::optional<std::vector<Record>> recordsOf(ByteView frame) {
    if (frame.size() < FrameForm::BATCH_HEADER_STOP_SIZE || frame[0] != FrameForm::VER2) return {};
    const size_t length = size_t(numberAt(frame, 1, 3));
    if (frame.size() != length + FrameForm::BATCH_HEADER_STOP_SIZE ||
        uint32_t(numberAt(frame, frame.size() - 4, 4)) != FrameForm::STOP)
        return {};
    std::vector<Record> records;
    ByteView left = frame.subspan(FrameForm::BATCH_HEADER_SIZE, length);
    while (!left.empty()) {
        if (left.size() < FrameForm::BATCH_P_HEADER_SIZE) return {};
        const size_t size = uint32_t(numberAt(left, 0, 4));
        left = left.subspan(4);
        // Checked in this order so that the subtraction can't wrap. A record of size 10 takes 18
        // bytes: 4 for the size, 2 for the command, 2 that aren't read, and 10 of payload.
        if (left.size() < 4 || size > left.size() - 4) return {};
        records.push_back({numberAt(left, 0, 2), left.subspan(4, size)});
        left = left.subspan(4 + size);
    }
    return records;
}

}

struct Relay::State {
    std::mutex mutex; // of all that follows
    int listener = -1, datagrams = -1;
    std::thread thread;
    std::atomic<bool> isEnding = false;
    std::list<Connection> connections;
    std::unordered_map<int64_t, std::unique_ptr<Session>> sessions; // by user
    std::list<Room> rooms;
    int port = 0;

    // What goes wrong, by a test's wish.
    int loses = 0, doubles = 0, mixes = 0; // percent
    bool isWithoutUdp = false, isSilent = false, isOffline = false;
    // A fixed seed, so that the generator gives the same sequence of numbers in each run.
    std::mt19937 random{1};
    std::optional<std::pair<Bytes, Endpoint>> heldBack;

    // --- sending

    void send(Session& to, ByteView message, bool isReply = false, int status = 0) {
        if (!to.connection || isSilent) return;
        const Bytes cipher = base::encryptAes(to.key, to.nonce, message);
        // 36 is the 4 bytes of the number and the 32 of the HMAC. The hash covers what is written
        // up to then, the number and the cipher text. Numbers start at 1 and have to leave in the
        // order in which they were given.
        Packer packer(int(cipher.size()) + 36);
        packer.write(++to.sent);
        packer.writeRaw(cipher);
        packer.writeRaw(base::hmacSha256(to.mac, ByteView(*packer.Buffer()).first(size_t(packer.Offset()))));
        const Bytes whole = frame(*packer.Buffer(), isReply, status);
        Bytes& out = to.connection->out;
        out.insert(out.end(), whole.begin(), whole.end());
        // Only marks the connection. Erasing it here would break callers that are still going
        // through a room's members.
        if (out.size() > MostToSend) to.connection->finish(); // she reads nothing
    }

    // The result is ignored: a datagram that can't be sent at once is lost, as it could be on its
    // way.
    void sendTo(const Endpoint& to, ByteView datagram) const {
        ::sendto(datagrams, datagram.data(), datagram.size(), MSG_DONTWAIT | MSG_NOSIGNAL,
                 reinterpret_cast<const sockaddr*>(&to.address), to.size);
    }

    // The first byte, 1, tells a reply from a push, which begins with 0. The status goes into the
    // frame's head, apart from the success in the body.
    template <class R>
    void answer(Session& to, int command, const R& record, bool isSuccess, int status = 1) {
        const Bytes message = record.Pack();
        Packer packer(int(message.size()) + 6);
        packer.write(uint8_t(1));
        packer.write(uint16_t(command));
        packer.write(isSuccess);
        packer.write(uint16_t(message.size()));
        packer.writeRaw(message);
        send(to, *packer.Buffer(), true, status);
    }

    // With nullptr for `but`, all members get it.
    template <class R>
    void tellOthers(const Room& room, const Session* but, int command, const R& record) {
        const Bytes push = pushOf(command, record.Pack(), room.id);
        for (Session* member : room.members)
            if (member != but) send(*member, push);
    }

    // --- rooms

    static Room* roomOf(const Session& session, const std::string& idOrKey) {
        Room* room = session.room;
        // Looks at nothing but the session's own room, so a player can't act on a room that she
        // isn't in, even if she knows its id or key.
        return room && (room->key == idOrKey || room->id == idOrKey) ? room : nullptr;
    }

    // `isLost`: she didn't want to, and may come back.
    void leave(Session& session, bool isLost = false) {
        Room* room = std::exchange(session.room, nullptr);
        if (!room) return;
        // Has to be asked before the erase, after which the front is another member or nobody.
        const bool isOwner = room->owner() == &session;
        std::erase(room->members, &session);
        LeaveRoomSync sync;
        sync.Uid = session.uid;
        sync.RoomId = room->id;
        // She is out of the members already, so only those who stay hear of it.
        tellOthers(*room, nullptr, 302, sync);
        Lobbies::leave(room->id, session.user, isLost);
        if (!isOwner) return;
        // The owner's leaving ends the room for all. Their pointers are cleared first, and the
        // room is removed last because its id is needed until then. The members stay connected and
        // can enter another room.
        for (Session* member : room->members) member->room = nullptr;
        Lobbies::end(room->id);
        rooms.remove_if([room](const Room& one) { return &one == room; });
    }

    void create(Session& session, const CreateRoom& request) {
        CreateRoomRes reply;
        reply.CallerId = request.CallerId;
        reply.RoomId = request.RoomId;
        const auto lobby = Lobbies::findRoom(request.RoomId);
        const bool isThere = std::ranges::any_of(rooms, [&](const Room& room) { return room.id == request.RoomId; });
        // Lobbies::enter() comes last, because it marks the seat as taken in the room; a request
        // that fails one of the other tests must not change it.
        if (session.room || isThere || !lobby || lobby->owner() != session.user ||
            !Lobbies::enter(request.RoomId, session.user, 1))
            return answer(session, 300, reply, false);
        // The key is 16 hex digits from 8 random bytes. The list keeps the room's address stable
        // for the pointers of its members.
        rooms.push_back({request.RoomId, base::toHex(secret(8)), {&session}});
        session.room = &rooms.back();
        session.slot = 1;
        reply.RoomKey = session.room->key;
        answer(session, 300, reply, true);
    }

    void join(Session& session, const JoinRoom& request) {
        JoinRoomRes reply;
        reply.CallerId = request.CallerId;
        reply.Uid = session.uid;
        reply.RoomId = request.RoomId;
        reply.SlotNumber = request.SlotNumber;
        const auto room = std::ranges::find(rooms, request.RoomId, &Room::id);
        // As in create(), the lobby is asked last, and it agrees only to the slot that it has
        // reserved for this user.
        if (session.room || room == rooms.end() || !Lobbies::enter(request.RoomId, session.user, request.SlotNumber))
            return answer(session, 301, reply, false);
        session.slot = request.SlotNumber;
        JoinRoomSync sync;
        sync.Uid = session.uid;
        sync.RoomId = room->id;
        sync.RoomKey = room->key;
        sync.SlotNumber = request.SlotNumber;
        // Sent before she is added, so she isn't told of herself. The reply below is filled after
        // that, and its lists of members and slots, which run in parallel, include her.
        tellOthers(*room, nullptr, 301, sync);
        room->members.push_back(&session);
        session.room = &*room;
        reply.RoomKey = room->key;
        for (const Session* member : room->members) {
            reply.Members.push_back(member->uid);
            reply.Slots.push_back(uint8_t(member->slot));
        }
        answer(session, 301, reply, true);
    }

    void leave(Session& session, const LeaveRoom& request) {
        LeaveRoomRes reply;
        reply.CallerId = request.CallerId;
        reply.Uid = session.uid;
        reply.RoomId = request.RoomId;
        // Kept from before leave(), which clears the room that this test needs.
        const bool isIn = roomOf(session, request.RoomId);
        if (isIn) leave(session);
        answer(session, 302, reply, isIn);
    }

    void kick(Session& session, const KickUser& request) {
        KickUserRes reply;
        reply.CallerId = request.CallerId;
        reply.Uid = session.uid;
        reply.TargetUid = request.TargetUid;
        reply.RoomId = request.RoomId;
        const Room* room = roomOf(session, request.RoomId);
        const auto isTarget = [&](const Session* member) { return member->uid == request.TargetUid; };
        const auto target =
            room ? std::ranges::find_if(room->members, isTarget) : std::vector<Session*>::const_iterator();
        // The test for a room has to be first, since without one the iterator has no list to
        // belong to. Only the owner may kick, and not herself.
        if (!room || room->owner() != &session || target == room->members.end() || *target == &session)
            return answer(session, 303, reply, false);
        // A reference to the session itself, because leave() erases from the members and so
        // invalidates the iterator.
        Session& gone = **target;
        leave(gone);
        answer(session, 303, reply, true);
        send(gone, Disconnected);
        // Her connection closes once the notice is sent. She has left the room by then, so end()
        // finds none and doesn't record her as lost.
        if (gone.connection) gone.connection->finish();
    }

    // --- what members send each other

    void relay(Session& session, const RelayPacket& packet, bool isByUdp) {
        if (const Room* room = roomOf(session, packet.RoomKey)) {
            PacketData data;
            data.Uid = session.uid;
            data.RoomKey = packet.RoomKey;
            data.Type = packet.Type;
            data.TargetUid = packet.TargetUid;
            data.Data = packet.Data;
            // pushOf() writes the size in 16 bits, so a longer message is dropped; the sender
            // still gets her reply.
            if (data.GetByteLength() <= 0xFFFF) pass(*room, session, data, isByUdp);
        }
        // A CallerId of 0 asks for no reply.
        if (packet.CallerId == 0) return;
        PacketDataRes reply; // a failed one would end the stream on which others wait
        reply.CallerId = packet.CallerId;
        reply.Uid = session.uid;
        reply.RoomKey = packet.RoomKey;
        reply.Type = packet.Type;
        reply.TargetUid = packet.TargetUid;
        answer(session, 200, reply, true);
    }

    void pass(const Room& room, const Session& from, const PacketData& data, bool isByUdp) {
        const Bytes push = pushOf(200, data.Pack(), room.id);
        const Bytes datagram = isByUdp ? frame(push, false, 0) : Bytes();
        // A message goes on by UDP only if it came that way and its frame has at most 1400 bytes;
        // one of 1401 goes by TCP. A member without a known UDP address gets it by TCP too.
        const bool fits = isByUdp && datagram.size() <= MostInDatagram;
        for (Session* member : room.members) {
            // An empty TargetUid means everybody but the sender.
            if (member == &from || (!data.TargetUid.empty() && member->uid != data.TargetUid)) continue;
            fits && member->udp ? sendTo(*member->udp, datagram) : send(*member, push);
        }
    }

    // To the others in the room.
    template <class Reply>
    void say(Session& session, int command, const auto& request, auto sync) {
        // Outside the room nobody is told, and the sender gets a failed reply with status 0. The
        // same command number serves for the push and the reply.
        const Room* room = roomOf(session, request.RoomId);
        sync.Uid = session.uid;
        if (room) {
            sync.RoomId = room->id;
            tellOthers(*room, &session, command, sync);
        }
        Reply reply;
        reply.CallerId = request.CallerId;
        reply.Status = room ? 1 : 0;
        answer(session, command, reply, room);
    }
    void chat(Session& session, const SendChat& request) {
        ChatSync sync;
        sync.Message = request.Message;
        say<SendChatRes>(session, 400, request, sync);
    }
    void symbolchat(Session& session, const SendSymbolchat& request) {
        SymbolchatSync sync;
        sync.MessageHash = request.MessageHash;
        say<SendSymbolchatRes>(session, 401, request, sync);
    }

    void ping(Session& session, const RoomPing& request) {
        const bool isIn = roomOf(session, request.RoomId);
        RoomPingRes reply;
        reply.CallerId = request.CallerId;
        reply.Uid = session.uid;
        reply.RoomId = request.RoomId;
        reply.Status = isIn;
        // The reply itself succeeds either way; whether she is in the room stands in the two
        // statuses. This doesn't renew `heard`, so it is no substitute for the heartbeat.
        answer(session, 410, reply, true, isIn);
    }

    // --- records

    // False: nobody sends this, or not so. It may throw for that, too.
    bool handle(Session& session, int command, ByteView payload, bool isByUdp) {
        // Who signs as somebody else gets false, which closes a TCP connection; for datagrams the
        // result is ignored.
        const auto own = [&](auto request, auto take) {
            if (request.Uid != session.uid) return false;
            take(request);
            return true;
        };
        switch (command) {
        case 10: return registerUser(session, payload);
        case 911:
            // Together with registerUser() this is what keeps a bound connection alive beyond 15
            // seconds.
            session.heard = SteadyClock::now();
            send(session, isOffline ? ByteView(Offline) : ByteView(Online), true, 1);
            return true;
        case 200: return own(RelayPacket::unpack(payload), [&](const auto& r) { relay(session, r, isByUdp); });
        case 300: return own(CreateRoom::unpack(payload), [&](const auto& r) { create(session, r); });
        case 301: return own(JoinRoom::unpack(payload), [&](const auto& r) { join(session, r); });
        case 302: return own(LeaveRoom::unpack(payload), [&](const auto& r) { leave(session, r); });
        case 303: return own(KickUser::unpack(payload), [&](const auto& r) { kick(session, r); });
        case 400: return own(SendChat::unpack(payload), [&](const auto& r) { chat(session, r); });
        case 401: return own(SendSymbolchat::unpack(payload), [&](const auto& r) { symbolchat(session, r); });
        case 410: return own(RoomPing::unpack(payload), [&](const auto& r) { ping(session, r); });
        case 8010: return fallBack(session, payload);
        default: return true; // what nobody sends is left out
        }
    }

    // The payload names the user, the agent's address and port, and then the player's own address
    // and port. Too short a rest after either address gives false.
    bool registerUser(Session& session, ByteView payload) {
        const auto id = Proto::ParseId(payload);
        const auto pair = Proto::ParseId(id.Remain); // the agent's address, and its port behind it
        if (id.Id != session.uid || pair.Remain.size() < 2) return false;
        const auto local = Proto::ParseId(ByteView(pair.Remain).subspan(2));
        if (local.Remain.size() < 2) return false;
        const int port = numberAt(local.Remain, 0, 2);
        // Cleared first: if no datagram has come from the address she names, she has no UDP
        // address and messages reach her by TCP. Since this arrives over the signed connection, a
        // datagram alone can't choose the address.
        session.udp.reset();
        for (const Endpoint& seen : session.seen)
            if (seen.port() == port && seen.host() == local.Id) session.udp = seen;
        session.heard = SteadyClock::now();
        // The layout that answer() writes, for command 10 with success and an empty message.
        const uint8_t reply[] = {1, 0, 10, 1, 0, 0};
        send(session, reply, true, 1);
        return true;
    }

    bool fallBack(const Session& session, ByteView payload) {
        const auto id = Proto::ParseId(payload);
        if (id.Id != session.uid) return false;
        const Room* room = roomOf(session, Proto::ParseId(id.Remain).Id);
        // Not being in the room is no offence, so the connection stays. Otherwise all members are
        // told, the sender too.
        if (!room) return true;
        const Bytes push = pushOf(8010, FallBack, room->id);
        for (Session* member : room->members) send(*member, push);
        return true;
    }

    // --- TCP

    Session* find(ByteView sessionId) const {
        for (const auto& [user, session] : sessions)
            if (std::ranges::equal(session->id, sessionId)) return session.get();
        return nullptr;
    }

    // Opens a record with the session that it names. False: it isn't in order.
    bool take(Connection& from, const Record& record) {
        // 16 bytes of session id, 4 that aren't read, and 4 of the record's number; the cipher
        // text and the hash follow.
        constexpr size_t head = 24, hash = Vell::Library::Crypto::HASH_LEN;
        if (record.payload.size() < head + hash) return false;
        Session* named = from.session ? from.session : find(record.payload.first(16));
        // A session that has a connection can't be taken over by a second one.
        if (!named || (!from.session && named->connection)) return false;
        Session& session = *named;
        // What the hash covers: the number and the cipher text, without the session id in front.
        const ByteView signed_ = record.payload.subspan(20, record.payload.size() - 20 - hash);
        // The id has to fit on each record, also after the first, and the number must be the next
        // one: after 5 only 6 is accepted, so a repeated or skipped record closes the connection.
        if (!std::ranges::equal(record.payload.first(16), session.id) ||
            !Vell::Library::Crypto::ByteEqual(base::hmacSha256(session.mac, signed_), record.payload.last(hash)) ||
            uint32_t(numberAt(record.payload, 20, 4)) != session.received + 1)
            return false;
        if (!from.session) { // only now: who knows nothing but its id can't end it
            from.session = &session;
            session.connection = &from;
            session.heard = SteadyClock::now();
        }
        ++session.received;
        const Bytes plain = base::decryptAes(session.key, session.nonce, signed_.subspan(4));
        return handle(session, record.command, plain, false);
    }

    bool read(Connection& from) {
        uint8_t some[64 << 10];
        const ssize_t got = ::recv(from.socket, some, sizeof some, MSG_DONTWAIT);
        // 0 means that the other side has closed. EAGAIN and EINTR only mean that there is nothing
        // to read now.
        if (got == 0 || (got < 0 && errno != EAGAIN && errno != EINTR)) return false;
        // When silent, what arrives is read and thrown away, so the sender notices nothing on the
        // line.
        if (got < 0 || isSilent) return true;
        from.in.insert(from.in.end(), some, some + got);
        size_t at = 0;
        while (from.in.size() - at >= FrameForm::BATCH_HEADER_SIZE) {
            const ByteView left = ByteView(from.in).subspan(at);
            const size_t size = size_t(numberAt(left, 1, 3)) + FrameForm::BATCH_HEADER_STOP_SIZE;
            // Judged from the head alone, so an oversized frame is refused before its bytes are
            // gathered.
            if (left[0] != FrameForm::VER2 || size > LargestFrame) return false;
            // The rest hasn't come yet; what is here stays in `in` for the next read.
            if (left.size() < size) break;
            const auto records = recordsOf(left.first(size));
            if (!records) return false;
            for (const Record& record : *records)
                if (!take(from, record)) return false;
            at += size;
        }
        // Only after the loop, since the records are views into this buffer.
        from.in.erase(from.in.begin(), from.in.begin() + ptrdiff_t(at));
        return true;
    }

    static bool write(Connection& to) {
        if (to.out.empty()) return true;
        const ssize_t sent = ::send(to.socket, to.out.data(), to.out.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
        if (sent < 0) return errno == EAGAIN || errno == EINTR;
        // The socket may take only a part; the rest waits for the next round.
        to.out.erase(to.out.begin(), to.out.begin() + sent);
        return true;
    }

    void end(Connection& connection) {
        ::close(connection.socket);
        // Dropping out this way counts as lost, so the lobby remembers her. The session is erased
        // last, since leave() still needs it; the caller removes the connection from the list.
        if (Session* session = connection.session) { // its keys end with it
            leave(*session, true);
            session->connection = nullptr;
            sessions.erase(session->user);
        }
    }

    bool serve(Connection& connection, bool canRead) {
        try {
            // `canRead` is true for any event, also an error or a mere readiness to write; recv()
            // doesn't block and sorts them out.
            if (canRead && !connection.isOver && !read(connection)) return false;
        } catch (const std::exception&) { // a record that is cut off, or no cipher text
            return false;
        }
        if (!write(connection)) return false;
        const auto now = SteadyClock::now();
        // Stays only while something is left to send, and for less than a second.
        if (connection.isOver) return !connection.out.empty() && now - connection.since < TimeToFinish;
        if (isSilent) return true;
        return connection.session ? now - connection.session->heard < TimeToHeartbeat
                                  : now - connection.since < TimeToLogin;
    }

    // --- UDP

    bool isUnlucky(int percent) { return percent > 0 && int(random() % 100) < percent; }

    void readDatagrams() {
        uint8_t some[64 << 10];
        // At most 100 in a round, so that a flood of datagrams can't keep the TCP connections
        // waiting; poll() reports the rest again.
        for (int i = 0; i < 100; ++i) {
            Endpoint from;
            // recvfrom() overwrites the size, so it is set anew for each datagram.
            from.size = sizeof from.address;
            const ssize_t got = ::recvfrom(datagrams, some, sizeof some, MSG_DONTWAIT,
                                           reinterpret_cast<sockaddr*>(&from.address), &from.size);
            if (got < 0) return;
            if (isWithoutUdp || isSilent || isUnlucky(loses)) continue;
            const ByteView datagram(some, size_t(got));
            if (!heldBack && isUnlucky(mixes)) { // the next one overtakes it
                heldBack = {Bytes(datagram.begin(), datagram.end()), from};
                continue;
            }
            take(datagram, from);
            if (isUnlucky(doubles)) take(datagram, from);
            // If A is held back and B comes, B is handled first and then A. Without a next
            // datagram A stays held.
            if (const auto late = std::exchange(heldBack, std::nullopt)) take(late->first, late->second);
        }
    }

    void take(ByteView datagram, const Endpoint& from) {
        const auto records = recordsOf(datagram);
        // A bad datagram is just dropped; unlike on TCP, there is no connection to close for it.
        if (!records) return;
        try {
            for (const Record& record : *records) take(record, from);
        } catch (const std::exception&) { // damaged on its way, or no datagram of ours
        }
    }

    void take(const Record& record, const Endpoint& from) {
        // The first byte is the length of the user's id, which has to fit into the payload.
        if (record.payload.empty() || record.payload.size() < size_t(record.payload[0]) + 1) return;
        const std::string_view uid = base::textOf(record.payload.subspan(1, record.payload[0]));
        const ByteView payload = record.payload.subspan(uid.size() + 1);
        Session* session = nullptr;
        for (const auto& [user, one] : sessions)
            if (one->uid == uid) session = one.get();
        if (!session) return;
        if (record.command == 10) {
            constexpr size_t mostPlaces = 16; // anybody can claim to be her
            if (std::ranges::find(session->seen, from) == session->seen.end()) {
                // When 16 places are known, the oldest makes room for the new one.
                if (session->seen.size() >= mostPlaces) session->seen.erase(session->seen.begin());
                session->seen.push_back(from);
            }
            const std::string host = from.host();
            // Tells the sender how her address looks from here, port first: 40000 goes as 9C 40.
            // registerUser() compares the address she names over TCP with the places noted here.
            Bytes message{uint8_t(from.port() >> 8), uint8_t(from.port())};
            message.insert(message.end(), host.begin(), host.end());
            return sendTo(from, frame(pushOf(10, message), false, 0));
        }
        // From here on only the address confirmed over TCP counts, and of the commands only 1024
        // and 200 do anything.
        if (!session->udp || !(*session->udp == from)) return;
        if (record.command == 1024) return sendTo(from, frame(Pong, true, 1));
        if (record.command == 200) handle(*session, record.command, payload, true);
    }

    // --- its thread

    void accept() {
        const int socket = ::accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
        if (socket < 0) return;
        const auto isStranger = [](const Connection& one) { return !one.session; };
        if (size_t(std::ranges::count_if(connections, isStranger)) >= MostStrangers) { // who comes to play soon says so
            // New connections go to the end of the list, so the first stranger is the oldest. She
            // makes room even if she is still within her 10 seconds.
            const auto oldest = std::ranges::find_if(connections, isStranger);
            end(*oldest);
            connections.erase(oldest);
        }
        if (connections.size() >= MostConnections) {
            ::close(socket);
            return;
        }
        const int on = 1;
        ::setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        connections.push_back({socket});
    }

    void run() {
        std::vector<pollfd> ends;
        while (!isEnding) {
            ends.assign({{datagrams, POLLIN, 0}, {listener, POLLIN, 0}});
            {
                std::lock_guard lock(mutex);
                // Entry i + 2 belongs to connection i. The order still holds after poll(),
                // although the lock is free meanwhile, because only this thread adds or removes
                // connections.
                for (const Connection& one : connections)
                    ends.push_back({one.socket, short(one.out.empty() ? POLLIN : POLLIN | POLLOUT), 0});
            }
            ::poll(ends.data(), ends.size(), 100);
            // poll() returns after 100 ms at the latest, so time limits and isEnding are noticed
            // on a quiet line as well.
            std::lock_guard lock(mutex);
            if (ends[0].revents) readDatagrams();
            size_t i = 2;
            for (auto it = connections.begin(); it != connections.end() && i < ends.size(); ++i) {
                // Taken before the erase, which makes `it` unusable.
                const auto next = std::next(it);
                if (!serve(*it, ends[i].revents)) {
                    end(*it);
                    connections.erase(it);
                }
                it = next;
            }
            for (Connection& one : connections) write(one); // what others have sent them
            // Last, because it can add and remove connections, which would shift them against the
            // entries above.
            if (ends[1].revents) accept();
        }
    }
};

Relay::Relay() : state_(std::make_unique<State>()) { instance_g = this; }

Relay::~Relay() {
    // Joins the thread, which works on the state, before the state is destroyed.
    close();
    instance_g = nullptr;
}

// Listens on the loopback address only and gives -1 if the port can't be had. Port 0 lets the
// system choose.
static int listenOn(int type, int port) {
    const int socket = ::socket(AF_INET, type | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const int on = 1;
    if (type == SOCK_STREAM) ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(uint16_t(port));
    if (::bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 &&
        (type != SOCK_STREAM || ::listen(socket, 100) == 0))
        return socket;
    ::close(socket);
    return -1;
}

static int portOf(int socket) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    ::getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

int Relay::open(int port) {
    // TCP and UDP need the same number, since login() tells one port for both. The wanted port is
    // tried once; after that the system picks a TCP port, up to 19 times, until its UDP twin is
    // free too.
    for (int i = 0; i < 20 && state_->datagrams < 0; ++i, port = 0) {
        state_->listener = listenOn(SOCK_STREAM, port);
        if (state_->listener < 0) continue;
        state_->port = portOf(state_->listener);
        state_->datagrams = listenOn(SOCK_DGRAM, state_->port);
        if (state_->datagrams < 0) ::close(state_->listener);
    }
    if (state_->datagrams < 0) throw std::runtime_error("no free port for the relay");
    state_->thread = std::thread([this] { state_->run(); });
    return state_->port;
}

void Relay::close() {
    // Makes a second call, or one without open(), do nothing.
    if (!state_->thread.joinable()) return;
    state_->isEnding = true;
    // The thread has to be gone before the sockets are closed, since it still polls them.
    state_->thread.join();
    for (const Connection& one : state_->connections) ::close(one.socket);
    ::close(state_->listener);
    ::close(state_->datagrams);
}

Value Relay::login(int64_t user) {
    std::lock_guard lock(state_->mutex);
    auto& session = state_->sessions[user];
    if (session) { // her older one
        state_->leave(*session, true);
        if (session->connection) {
            // Cut off first: otherwise end() on the old connection would erase the new session,
            // which stands under the same user.
            session->connection->session = nullptr;
            session->connection->finish();
        }
    }
    session = std::make_unique<Session>();
    session->user = user;
    session->uid = std::to_string(user);
    session->id = secret(16);
    session->key = secret(32);
    session->nonce = secret(16);
    session->mac = secret(32);
    const auto users = std::ranges::count_if(state_->sessions, [](const auto& one) { return one.second->connection; });
    const Value agent = Value::map({{"address", "127.0.0.1"},
                                    {"host", "127.0.0.1"},
                                    {"port", state_->port},
                                    {"status", "ok"},
                                    {"users", int64_t(users)}});
    return Value::map({{"agents", Value::map({{"rpc", Value::list({agent})}, {"udp", Value::list({agent})}})},
                       {"cipher", Value::map({{"key", base::toBase64(session->key)},
                                              {"mac_key", base::toBase64(session->mac)},
                                              {"nonce", base::toBase64(session->nonce)},
                                              {"seq", 0},
                                              {"session_id", uuidOf(session->id)}})}});
}

// One fault for each call, such as "loses 30" for 30 percent; faults add up until "clear".
// "without" needs "udp" behind it, and a missing number throws like an unknown word.
void Relay::setFault(const std::string& words) {
    std::istringstream in(words);
    std::string word, more;
    int percent = 0;
    in >> word;
    std::lock_guard lock(state_->mutex);
    State& s = *state_;
    if (word == "clear") {
        s.loses = s.doubles = s.mixes = 0;
        s.isWithoutUdp = s.isSilent = s.isOffline = false;
    } else if (word == "without" && in >> more && more == "udp") {
        s.isWithoutUdp = true;
    } else if (word == "silent") {
        s.isSilent = true;
    } else if (word == "offline") {
        s.isOffline = true;
    } else if ((word == "loses" || word == "doubles" || word == "mixes") && in >> percent) {
        (word == "loses" ? s.loses : word == "doubles" ? s.doubles : s.mixes) = percent;
    } else {
        throw std::runtime_error("the relay knows no \"" + words + "\"");
    }
}

}
