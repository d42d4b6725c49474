/*
 * Takes several Peers through the life of a room on the real relay. The fixture's add() gives a
 * player a place in the lobby and a connection, create() and join() bring her into the relay's
 * room, and say() sends a word there under the room key, which a test first copies from the
 * owner's CreateRoomRes. Further tests switch datagrams off, send noise from raw sockets, or log
 * in twice. The server's list of errors must be empty when a test ends.
 */
#include "tests/net/realtime/Peer.h"
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <random>
#include <set>

using namespace Vell::Protocol;
using base::Value;

namespace {

// Players on the real server, who have agreed to meet.
class RelayRoom : public testing::Test {
protected:
    RelayRoom() : server(LocalServer::beside()) {}
    ~RelayRoom() override { EXPECT_TRUE(server.errors().empty()); }

    Peer& add() {
        peers.push_back(std::make_unique<Peer>(server, "device-" + std::to_string(peers.size() + 1)));
        Peer& peer = *peers.back();
        // The first player makes the lobby and has slot 1. Each later one joins it and gets the
        // next number, which equals peers.size() as she is already in the list: 2 for the second.
        if (room.empty()) {
            const Value lobby = peer.api("matching/create_lobby", Value::map({{"quest_type", 230},
                                                                              {"section_id", "section_001"},
                                                                              {"multi_level_range", 0},
                                                                              {"level_range", 0}}))["lobby"];
            room = lobby["room_id"].asText();
        } else {
            const Value joined = peer.api("matching/join_lobby", Value::map({{"room_id", room}}));
            EXPECT_EQ(joined["state"].asInt(), 0);
            EXPECT_EQ(joined["lobby"]["slot_number"].asInt(), int(peers.size()));
        }
        peer.connect();
        EXPECT_TRUE(Peer::until([&] { return peer.isConnected; }));
        return peer;
    }
    // The room is asked for by the lobby's id, but packets and pings later go by the RoomKey in
    // the reply.
    Peer::Answer create(Peer& peer) {
        peer.ask<CreateRoom>(300, [&](auto& r) { r.CallerId = 1, r.RoomId = room, r.MaxMembers = 4; });
        return peer.answer();
    }
    Peer::Answer join(Peer& peer, int slot) {
        peer.ask<JoinRoom>(301, [&](auto& r) { r.CallerId = 1, r.RoomId = room, r.SlotNumber = uint8_t(slot); });
        return peer.answer();
    }
    // Without a target the word goes to the others in the room, not back to the speaker. key must
    // be set before.
    void say(Peer& peer, uint8_t what, const std::string& target = "", bool isByUdp = false) {
        RelayPacket packet;
        packet.Uid = peer.uid;
        packet.RoomKey = key;
        packet.TargetUid = target;
        packet.Data = {what};
        isByUdp ? peer.client->UdpSend(200, packet.Pack()) : peer.client->RpcSend(200, packet.Pack());
    }
    // Who has said what. Nobody promises an order between two of them.
    static std::string heard(const Peer& peer) {
        std::multiset<std::string> words;
        for (const PacketData& data : peer.heard<PacketData>()) words.insert(data.Uid + ":" + char(data.Data.at(0)));
        std::string text;
        for (const std::string& word : words) text += word + " ";
        return text;
    }

    // Declared before peers, so the server is still there while they are destroyed.
    LocalServer server;
    std::vector<std::unique_ptr<Peer>> peers;
    std::string room, key;
};

TEST_F(RelayRoom, LetsThoseInWhoHaveAgreedAndTellsTheOthers) {
    Peer &a = add(), &b = add(), &c = add();
    EXPECT_FALSE(join(b, 2).success) << "there is no room yet";
    EXPECT_FALSE(create(b).success) << "it isn't hers";
    const Peer::Answer created = create(a);
    ASSERT_TRUE(created.success);
    key = std::get<CreateRoomRes>(created.record).RoomKey;
    EXPECT_FALSE(join(b, 3).success) << "that is another's place";
    const Peer::Answer joined = join(b, 2);
    ASSERT_TRUE(joined.success);
    const auto& members = std::get<JoinRoomRes>(joined.record);
    EXPECT_THAT(members.Members, testing::ElementsAre(a.uid, b.uid));
    EXPECT_THAT(members.Slots, testing::ElementsAre(1, 2));
    ASSERT_TRUE(join(c, 3).success);
    // A join is told to those already in: a hears of b and c, b only of c.
    ASSERT_TRUE(
        Peer::until([&] { return a.heard<JoinRoomSync>().size() == 2 && b.heard<JoinRoomSync>().size() == 1; }));

    // Words to all, to one, and by datagrams once those get through.
    say(a, 'x');
    say(b, 'y', c.uid);
    // b is waited for too, or the next line could look before a's word has reached her.
    EXPECT_TRUE(Peer::until([&] { return heard(c) == a.uid + ":x " + b.uid + ":y " && !heard(b).empty(); }));
    EXPECT_EQ(heard(b), a.uid + ":x ");
    EXPECT_EQ(heard(a), "");
    // Datagrams must have got through for each client first, or z would show nothing about them.
    ASSERT_TRUE(Peer::until([&] { return a.pings && b.pings && c.pings; }));
    say(c, 'z', "", true);
    ASSERT_TRUE(Peer::until([&] { return heard(a) == c.uid + ":z " && heard(b).ends_with(":z "); }));

    // Only the owner removes somebody, and with her the room ends.
    const auto kick = [&](Peer& by, const Peer& whom) {
        by.ask<KickUser>(303, [&](auto& r) { r.CallerId = 2, r.TargetUid = whom.uid, r.RoomId = room; });
        return by.answer().success;
    };
    EXPECT_FALSE(kick(b, c));
    EXPECT_TRUE(kick(a, c));
    ASSERT_TRUE(Peer::until([&] { return c.ends == 1 && b.heard<LeaveRoomSync>().size() == 1; }));
    a.ask<LeaveRoom>(302, [&](auto& r) { r.CallerId = 3, r.RoomId = room, r.SlotNumber = 1; });
    EXPECT_TRUE(a.answer().success);
    ASSERT_TRUE(Peer::until([&] { return b.heard<LeaveRoomSync>().size() == 2; }));
    // RoomPing takes the key in RoomId. Success says only that the ping was answered; it's the
    // status that is 0 for a room which is gone.
    b.ask<RoomPing>(410, [&](auto& r) { r.CallerId = 1, r.RoomId = key; });
    const Peer::Answer ping = b.answer();
    EXPECT_TRUE(ping.success);
    EXPECT_EQ(ping.status, 0u) << "there is no such room any more";
    EXPECT_EQ(b.api("matching/describe_lobby", Value::map({{"lobby_id", 1}}))["state"].asInt(), 1);
}

TEST_F(RelayRoom, TakesCommandsWhereDatagramsDontGetThrough) {
    server.command("relay without udp");
    Peer &a = add(), &b = add(); // the way is given up after three tries
    key = std::get<CreateRoomRes>(create(a).record).RoomKey;
    ASSERT_TRUE(join(b, 2).success);
    // The word waits until a's client has given datagrams up; from then on UdpSend has to reach b
    // as a command.
    ASSERT_TRUE(Peer::until([&] { return !a.client->IsUdpAvailable(); }));
    say(a, 'u', "", true);
    EXPECT_TRUE(Peer::until([&] { return heard(b) == a.uid + ":u "; }));
}

// A socket of somebody who means no good.
struct Stranger {
    int socket;
    explicit Stranger(int port, int type) : socket(::socket(AF_INET, type, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(uint16_t(port));
        ::connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
    }
    ~Stranger() { ::close(socket); }
    // The relay may have closed the line already. Without MSG_NOSIGNAL a send on it could raise
    // SIGPIPE and end the whole test program.
    void send(const base::Bytes& bytes) const { ::send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    bool isClosed() const {
        // Waits a second at most. 0 is an orderly close and ECONNRESET a hard one; a timeout or a
        // received byte counts as open.
        const timeval second{1, 0};
        ::setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &second, sizeof second);
        char c;
        const ssize_t got = ::recv(socket, &c, 1, 0);
        return got == 0 || (got < 0 && errno == ECONNRESET);
    }
};

TEST_F(RelayRoom, ServesOthersWhateverStrangersSend) {
    Peer &a = add(), &b = add();
    key = std::get<CreateRoomRes>(create(a).record).RoomKey;
    ASSERT_TRUE(join(b, 2).success);
    std::mt19937 random(7);
    const auto noise = [&](size_t size) {
        base::Bytes bytes(size);
        for (uint8_t& byte : bytes) byte = uint8_t(random());
        return bytes;
    };
    const Stranger datagrams(server.port("relay"), SOCK_DGRAM);
    for (int i = 0; i < 20'000; ++i) {
        base::Bytes bytes = noise(random() % 60);
        if (i % 2) { // a frame in order around it, in her name
            base::Bytes payload = Vell::Library::Proto::AddId(a.uid, bytes);
            // i is odd here, so i % 4 is 1 or 3: datagram 1 carries command 200, datagram 3
            // command 10, and so on in turn.
            bytes = Vell::Library::Packet::CreateBatch(
                std::vector<Vell::Library::BatchCommand>{{int16_t(i % 4 == 1 ? 200 : 10), 0, payload}}, nullptr);
        }
        datagrams.send(bytes);
    }
    for (int i = 0; i < 100; ++i) {
        const Stranger line(server.port("relay"), SOCK_STREAM);
        // Odd lines send bare noise, even ones a well-formed frame with noise in command 10; the
        // relay must hang up on both.
        line.send(i % 2 ? noise(200)
                        : Vell::Library::Packet::CreateBatch(
                              std::vector<Vell::Library::BatchCommand>{{10, 0, noise(150)}}, nullptr));
        EXPECT_TRUE(line.isClosed());
    }
    say(a, 'x');
    EXPECT_TRUE(Peer::until([&] { return heard(b) == a.uid + ":x "; }));
    EXPECT_EQ(a.ends + b.ends, 0);
}

// A second device with the same account takes its place.
TEST_F(RelayRoom, GivesEachAccountOneConnection) {
    Peer& a = add();
    // Nobody connects a second time: the new login alone ends the first connection.
    a.login();
    EXPECT_TRUE(Peer::until([&] { return a.ends == 1; }));
}

}
