/*
 * Holds two benches of the network code. The first writes a host's update into bytes and reads it
 * back, in our own format, with msgpack-cxx and with FlatBuffers; each way takes its values from
 * one Buffer and puts them into another. The second sends datagrams through a running relay from
 * one member of a room to another, beside a plain UDP echo. Each Member logs in and enters the
 * room through a Client, then moves its traffic to a bare socket, so that the measured loop
 * handles datagrams directly.
 */
#include "battle/sync/EnemyPackets.h"
#include "battle/sync/UnitPackets.h"
#include "benches/Bench.h"
#include "net/realtime/relay/Client.h"
#include "net/realtime/relay/Messages.h"
#include "net/realtime/relay/Packet.h"
#include "net/realtime/relay/Socket.h"
#include "server/Lobbies.h"
#include "server/Relay.h"
#include <flatbuffers/flatbuffers.h>
#include <msgpack.hpp>

using namespace Common::Network;

namespace {

// What a host tells the others several times a second: her own place, and how 13 enemies fare.
struct Buffer {
    TransformSceneObjectPacket unit;
    // The other two formats have this 13 written into their code, so a change here needs one
    // there.
    std::vector<EnemyStatusPacket> enemies{13};

    Buffer() {
        unit.uid = ObjId("p_1_0");
        unit.lockTargetId = "g_3_1";
        unit.pos = {1, 2, 3};
        // pos, targetUid and data1 are dereferenced without a test by both peers, so each enemy
        // must have them.
        for (size_t i = 0; i < enemies.size(); ++i) {
            enemies[i].uid = ObjId("g_3_" + std::to_string(i));
            enemies[i].hp = 100;
            enemies[i].pos = engine::Vector3(4, 5, float(i));
            enemies[i].targetUid = ObjId("p_1_0");
            enemies[i].data1 = {2, 3};
        }
    }
};

// The packets follow each other without a count, so the reader must ask for the same types in the
// same order, and in must hold as many enemies as out.
void ours(Buffer& out, Buffer& in) {
    using namespace RTC::Protocol;
    // Kept between passes, so that no pass pays for its allocation. The whole update has to fit
    // into it.
    static const auto array = std::make_shared<base::Bytes>(2000);
    Packer packer(array);
    write(packer, out.unit);
    for (const EnemyStatusPacket& enemy : out.enemies) write(packer, enemy);
    // Reads the same array, from its start to where the packer stopped.
    Packer reader(array, 0, packer.Offset());
    read(reader, in.unit);
    for (EnemyStatusPacket& enemy : in.enemies) read(reader, enemy);
    bench::keep(in);
}

// --- msgpack-cxx, with the same fields in arrays

void vector(auto& packer, const engine::Vector3& v) { packer.pack_array(3).pack(v.x).pack(v.y).pack(v.z); }
// Expects an array of three numbers, as the function above writes it.
engine::Vector3 vector(const msgpack::object& o) {
    const auto* v = o.via.array.ptr;
    return {v[0].as<float>(), v[1].as<float>(), v[2].as<float>()};
}

// The values have no names, so a value's place in its array is all that tells what it is. The
// indices of the reading half must follow the order of the writing half.
void withMsgPack(Buffer& out, Buffer& in) {
    static msgpack::sbuffer buffer;
    // Empties the buffer but keeps its memory for the next pass.
    buffer.clear();
    msgpack::packer<msgpack::sbuffer> packer(buffer);
    const auto& u = out.unit;
    // The unit and 13 enemies.
    packer.pack_array(14);
    // The count must match what follows. A nested array counts as one, so the unit has 12 values:
    // pos, rot and moveDir are one each.
    packer.pack_array(12).pack(u.uid.Id()).pack(u.time);
    vector(packer, u.pos);
    packer.pack_array(4).pack(u.rot.x).pack(u.rot.y).pack(u.rot.z).pack(u.rot.w);
    packer.pack(u.isAlive).pack(u.hitPoint).pack(u.lockTargetId).pack(u.moveForce);
    vector(packer, u.moveDir);
    packer.pack(u.isDash).pack(u.isStep).pack(u.chargeState);
    for (const EnemyStatusPacket& enemy : out.enemies) {
        packer.pack_array(6).pack(enemy.uid.Id()).pack(enemy.hp);
        vector(packer, *enemy.pos);
        packer.pack(enemy.targetUid->Id()).pack(enemy.data1->index).pack(enemy.data1->increment);
    }

    // The handle owns the memory of the unpacked objects, so it has to outlive the pointers taken
    // from it below.
    const msgpack::object_handle handle = msgpack::unpack(buffer.data(), buffer.size());
    const auto* all = handle.get().via.array.ptr;
    const auto* f = all[0].via.array.ptr;
    auto& r = in.unit;
    r.uid = ObjId(f[0].as<std::string>()), r.time = f[1].as<float>(), r.pos = vector(f[2]);
    const auto* q = f[3].via.array.ptr;
    r.rot = {q[0].as<float>(), q[1].as<float>(), q[2].as<float>(), q[3].as<float>()};
    r.isAlive = f[4].as<bool>(), r.hitPoint = f[5].as<float>(), r.lockTargetId = f[6].as<std::string>();
    r.moveForce = f[7].as<float>(), r.moveDir = vector(f[8]), r.isDash = f[9].as<bool>();
    r.isStep = f[10].as<bool>(), r.chargeState = f[11].as<uint8_t>();
    for (size_t i = 0; i < 13; ++i) {
        // Place 0 is the unit, so enemy 0 is at 1.
        const auto* e = all[i + 1].via.array.ptr;
        EnemyStatusPacket& enemy = in.enemies[i];
        enemy.uid = ObjId(e[0].as<std::string>()), enemy.hp = e[1].as<float>(), enemy.pos = vector(e[2]);
        enemy.targetUid = ObjId(e[3].as<std::string>());
        enemy.data1 = {e[4].as<int32_t>(), e[5].as<int32_t>()};
    }
    bench::keep(in);
}

// --- FlatBuffers, as its compiler would write it for two tables, with vectors as structs

struct Floats3 {
    // Copied into the buffer as it lies in memory and read there in place, so it must stay plain
    // floats without gaps.
    float x, y, z;
};
struct Floats4 {
    float x, y, z, w;
};
using flatbuffers::Offset;
using flatbuffers::Table;
// The place of a field in a FlatBuffers vtable. Two numbers of two bytes stand at its start, so
// field 0 is at 4 and field 5 at 14.
constexpr flatbuffers::voffset_t field(int i) { return flatbuffers::voffset_t(4 + 2 * i); }

// Builds from the inside out: the strings and the enemies' tables first, then the list of them,
// then the unit's table, which refers to all of these. The reading half takes the values straight
// from the builder's memory.
void withFlatBuffers(Buffer& out, Buffer& in) {
    static flatbuffers::FlatBufferBuilder builder(2048);
    builder.Clear();
    const auto text = [&](const std::string& s) { return builder.CreateString(s); };
    const auto struct3 = [](const engine::Vector3& v) { return Floats3{v.x, v.y, v.z}; };
    std::array<Offset<Table>, 13> enemies;
    for (size_t i = 0; i < 13; ++i) {
        const EnemyStatusPacket& e = out.enemies[i];
        // Strings have to be made before StartTable(), because the builder can't start another
        // object inside an open table.
        const auto uid = text(e.uid.Id()), target = text(e.targetUid->Id());
        const Floats3 pos = struct3(*e.pos);
        const auto start = builder.StartTable();
        builder.AddOffset(field(0), uid);
        // A value equal to the default isn't stored, and the reader gets its own default instead.
        // So the defaults on both sides must be the same, here zero.
        builder.AddElement(field(1), e.hp, 0.f);
        builder.AddStruct(field(2), &pos);
        builder.AddOffset(field(3), target);
        builder.AddElement(field(4), e.data1->index, 0);
        builder.AddElement(field(5), e.data1->increment, 0);
        enemies[i] = builder.EndTable(start);
    }
    const auto list = builder.CreateVector(enemies.data(), enemies.size());
    const auto& u = out.unit;
    const auto uid = text(u.uid.Id()), lock = text(u.lockTargetId);
    const Floats3 pos = struct3(u.pos), dir = struct3(u.moveDir);
    const Floats4 rot{u.rot.x, u.rot.y, u.rot.z, u.rot.w};
    const auto start = builder.StartTable();
    builder.AddOffset(field(0), uid);
    builder.AddElement(field(1), u.time, 0.f);
    builder.AddStruct(field(2), &pos);
    builder.AddStruct(field(3), &rot);
    builder.AddElement(field(4), uint8_t(u.isAlive), uint8_t());
    builder.AddElement(field(5), u.hitPoint, 0.f);
    builder.AddOffset(field(6), lock);
    builder.AddElement(field(7), u.moveForce, 0.f);
    builder.AddStruct(field(8), &dir);
    builder.AddElement(field(9), uint8_t(u.isDash), uint8_t());
    builder.AddElement(field(10), uint8_t(u.isStep), uint8_t());
    builder.AddElement(field(11), u.chargeState, uint8_t());
    // The list hangs on the unit's table as field 12, after its own fields 0 to 11.
    builder.AddOffset(field(12), list);
    builder.Finish(Offset<Table>(builder.EndTable(start)));

    using List = flatbuffers::Vector<Offset<Table>>;
    // Points into the builder, so it holds only until the next Clear().
    const Table* root = flatbuffers::GetRoot<Table>(builder.GetBufferPointer());
    // The type of the target decides how many bytes are read, so it must be the type that was
    // written.
    const auto number = []<class T>(const Table* t, int i, T& value) { value = t->GetField<T>(field(i), T()); };
    const auto string = [](const Table* t, int i) {
        // A field that is absent would give a null pointer. The writer adds each string, even an
        // empty one, so these are present.
        return t->GetPointer<const flatbuffers::String*>(field(i))->str();
    };
    const auto vector3 = [](const Table* t, int i) {
        const auto* v = t->GetStruct<const Floats3*>(field(i));
        return engine::Vector3(v->x, v->y, v->z);
    };
    auto& r = in.unit;
    r.uid = ObjId(string(root, 0));
    number(root, 1, r.time);
    r.pos = vector3(root, 2);
    const auto* q = root->GetStruct<const Floats4*>(field(3));
    r.rot = {q->x, q->y, q->z, q->w};
    r.isAlive = root->GetField<uint8_t>(field(4), 0);
    number(root, 5, r.hitPoint);
    r.lockTargetId = string(root, 6);
    number(root, 7, r.moveForce);
    r.moveDir = vector3(root, 8);
    r.isDash = root->GetField<uint8_t>(field(9), 0);
    r.isStep = root->GetField<uint8_t>(field(10), 0);
    number(root, 11, r.chargeState);
    const auto* read = root->GetPointer<const List*>(field(12));
    // The count comes from the buffer, and in must have room for that many enemies.
    for (uint32_t i = 0; i < read->size(); ++i) {
        const Table* t = read->Get(i);
        EnemyStatusPacket& e = in.enemies[i];
        e.uid = ObjId(string(t, 0));
        number(t, 1, e.hp);
        e.pos = vector3(t, 2);
        e.targetUid = ObjId(string(t, 3));
        e.data1 = {t->GetField<int32_t>(field(4), 0), t->GetField<int32_t>(field(5), 0)};
    }
    bench::keep(in);
}

template <class F>
bench::Work thousand(F pass) {
    // The buffers are shared with the returned work and live as long as it does. They are made
    // once, outside the measured passes.
    return [pass, out = std::make_shared<Buffer>(), in = std::make_shared<Buffer>()] {
        // One run of the work is 1000 round trips.
        for (int i = 0; i < 1000; ++i) pass(*out, *in);
    };
}

}

BENCH(sync_buffer) {
    bench::compare("sync-buffer", thousand(ours),
                   {{"msgpack-cxx", thousand(withMsgPack)}, {"flatbuffers", thousand(withFlatBuffers)}});
}

// --- one buffer from a member's socket to another's

namespace {

using namespace Vell;
using namespace Vell::Library;

struct Mail {
    Socket socket;
    Endpoint to;
    // Holds the last datagram only; the next receive() writes over it.
    uint8_t in[2000];
    void send(base::ByteView datagram) { socket.sendTo(to, datagram); }
    // Returns the size of the next datagram, which then lies in in. A wait that brings nothing is
    // repeated, up to 100 times, so a lost datagram ends the bench with an error instead of
    // blocking it.
    size_t receive() {
        Endpoint from;
        for (int i = 0; i < 100; ++i) {
            socket.waitToRead(1000);
            if (const size_t size = socket.receiveFrom(from, in, sizeof in)) return size;
        }
        throw std::runtime_error("a datagram is lost");
    }
};
Mail mailTo(int port) {
    const Endpoint to = Endpoint::resolve("127.0.0.1", port);
    return {Socket::datagrams(to), to, {}};
}

// Goes through the whole entry in its constructor: login, connection, room, and last the move to
// its own socket. When it is built, roomKey is set and mail is ready to use.
struct Member {
    Member(server::Relay& relay, int port, int64_t user, const server::Lobby& lobby, int slot)
        : uid(std::to_string(user)), client(std::make_shared<Client>(uid)), mail(mailTo(port)) {
        // The login comes first, because it yields the keys that the client needs before it
        // connects.
        const base::Value cipher = relay.login(user)["cipher"];
        const auto text = [&](const char* name) { return std::string(cipher[name].asText()); };
        bool isConnected = false;
        client->OnConnect.add([&](uint32_t, bool) { isConnected = true; });
        // The handler keeps this, so a Member must stay where it was built.
        client->OnResponse.add([this](uint32_t, uint32_t, bool, const base::Bytes& payload) {
            const auto record = Protocol::Processor::Unpack(payload);
            if (const auto* made = std::get_if<Protocol::CreateRoomRes>(&record)) roomKey = made->RoomKey;
            if (const auto* joined = std::get_if<Protocol::JoinRoomRes>(&record)) roomKey = joined->RoomKey;
        });
        client->UseEncryption(text("session_id"), text("key"), text("nonce"), text("mac_key"), true, false);
        client->Connect("127.0.0.1", port, "127.0.0.1", port, 1, 0);
        until([&] { return isConnected; });
        const auto enter = [&](auto request, int16_t command) {
            request.CallerId = 1, request.Uid = uid, request.RoomId = lobby.roomId;
            // Compiled only for a request type that has a slot number, so that one function serves
            // both.
            if constexpr (requires { request.SlotNumber; }) request.SlotNumber = uint8_t(slot);
            client->RpcSend(command, request.Pack());
        };
        // The member in slot 1 makes the room and the other joins it, so slot 1 has to be built
        // first.
        slot == 1 ? enter(Protocol::CreateRoom(), 300) : enter(Protocol::JoinRoom(), 301);
        until([&] { return !roomKey.empty(); });

        // From now on hers are the datagrams of this socket.
        mail.send(datagram(UdpManager::REG_CMD, Proto::PackRegister(uid, "127.0.0.1", port, "", 0)));
        // The answer holds the address at which the relay sees this socket. The client then
        // registers that address instead of its own.
        const size_t size = mail.receive();
        const auto answer = Proto::ParseServerPush(0, Packet::Parse({mail.in, size}).Payload);
        const UdpAgent own = Proto::ParseAgent(answer.Message);
        client->Rpc()->Register(own.Address, own.Port);
        // Each until() here makes two updates with a pause of 1 ms between them, so this is 200
        // updates over at least 100 ms. They give the registration time to get through, since no
        // answer is awaited.
        for (int i = 0; i < 100; ++i) until([] { return true; });
    }
    // Updates the client until the test holds. The test is first asked after the second update,
    // and after 5000 updates, at least five seconds, it throws.
    void until(const std::function<bool()>& test) const {
        for (int i = 0; i < 5000; ++i) {
            client->Update();
            if (i && test()) return;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        throw std::runtime_error("the relay doesn't answer");
    }
    // A packet with a single command, its payload marked with the member's id.
    base::Bytes datagram(int16_t command, const base::Bytes& payload) const {
        return Packet::CreateBatch(std::vector<BatchCommand>{{command, 0, Proto::AddId(uid, payload)}}, nullptr);
    }

    // uid is declared before client, because the client is made from it.
    std::string uid, roomKey;
    std::shared_ptr<Client> client;
    Mail mail;
};

}

BENCH(relay) {
    server::Relay relay;
    const int port = relay.open(0);
    const server::Lobby lobby = server::Lobbies::create(1, base::Value::map());
    Member from(relay, port, 1, lobby, 1);
    // The second player joins the lobby before her Member logs in and asks for the room.
    server::Lobbies::join(lobby.id, 2);
    Member to(relay, port, 2, lobby, 2);
    Protocol::RelayPacket packet;
    packet.Uid = from.uid, packet.RoomKey = from.roomKey, packet.Type = 1, packet.Data = base::Bytes(635);

    // Aimed at the relay only to get a socket; its target is changed below, when the port of the
    // echo is known.
    Mail echoed = mailTo(port);
    Socket echo = Socket::datagrams(echoed.to);
    echoed.to = Endpoint::resolve("127.0.0.1", echo.bindAny().port());
    std::atomic<bool> isOver = false;
    std::thread echoes([&] {
        uint8_t some[2000];
        // The wait ends after 100 even without a datagram, so the thread notices isOver and join()
        // can return.
        for (Endpoint sender; !isOver;)
            if (echo.waitToRead(100))
                if (const size_t size = echo.receiveFrom(sender, some, sizeof some)) echo.sendTo(sender, {some, size});
    });
    constexpr int Times = 1000;
    bench::compare("relay",
                   [&] {
                       // Each datagram has to arrive before the next one leaves, so this measures
                       // the time of a trip and not how many fit through at once.
                       for (int i = 0; i < Times; ++i) {
                           // Packing and parsing are part of the measured time, while the echo
                           // gets the same 635 bytes bare.
                           from.mail.send(from.datagram(200, packet.Pack()));
                           const size_t size = to.mail.receive();
                           bench::keep(Packet::Parse({to.mail.in, size}));
                       }
                   },
                   {{"udp echo", [&] {
                         for (int i = 0; i < Times; ++i) {
                             echoed.send(packet.Data);
                             echoed.receive();
                         }
                     }}});
    // Must be set before join(), or the thread would never end.
    isOver = true;
    echoes.join();
}
