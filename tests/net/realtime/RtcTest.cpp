/*
 * Plays through the realtime room, its request queue and its synchronising protocols without a
 * network. The fixture enters a room as user 12; tests report who joins or leaves through the
 * automaton's Notifier, put packets of other members straight into the socket, and step the World
 * so that the protocols react on virtual time. Socket and room share the automaton's Context, so
 * removing a member also changes whom a running protocol waits for.
 */
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "net/realtime/ZrqWebSocket3.h"
#include "net/realtime/rtc/BattleProtocol.h"
#include "net/realtime/rtc/ErrorProtocol.h"
#include "net/realtime/rtc/Manager.h"
#include "net/realtime/rtc/TimeSyncProtocol.h"
#include <gmock/gmock.h>

using namespace Common::Network;
using base::Bytes;
using RTC::Protocol::packed;
using testing::ElementsAre;
using Status = RTC::EventNotifier::NetCommStatus;

namespace {

// A room without a connection: the tests tell what happens in it.
class RtcTest : public testing::Test {
protected:
    RtcTest() {
        engine::Time::setVirtual(true);
        // Makes "12" the SelfMember once that id joins. The 4 below gives the room its places,
        // numbered 0 to 3.
        Configs::setUserId(12, true);
        automaton->setup(4);
        socket = RTC::Socket::create(automaton->Context);
        notifier().onJoinRoom(Status::Ok, "r9");
    }
    ~RtcTest() override {
        automaton->clear();
        Singleton<Trevok::ZrqWebSocket::ZrqWebSocket3>::clear();
    }
    RTC::EventNotifier& notifier() { return *automaton->Notifier; }
    RTC::Room& room() { return automaton->Context->RoomData(); }
    void join(std::initializer_list<const char*> ids) {
        for (const char* id : ids) notifier().onJoinMember(Status::Ok, id);
    }
    void run(double seconds) {
        for (const double end = engine::Time::time() + seconds; engine::Time::time() < end;) world.frame();
    }
    // Packs the packet and hands it to the socket under the id of its TypeName, as if the sender's
    // bytes had just arrived.
    template <class T>
    void hear(const char* sender, const T& packet) {
        socket->r(RTC::typeIdOf(T::TypeName), *packed(packet), sender);
    }

    // Members go in reverse order: first the socket, then this hold on the automaton whose Context
    // it was made with, the world last.
    engine::World world;
    std::shared_ptr<RTC::StateAutomaton> automaton = std::make_shared<RTC::StateAutomaton>();
    std::unique_ptr<RTC::Socket> socket;
};

TEST_F(RtcTest, KeepsThePlacesOfARoom) {
    join({"11", "12", "12", "13"});
    std::vector<int> slots;
    for (const RTC::Member* member : room().Members()) slots.push_back(member->SlotId);
    // Places are given from the highest down: 11 gets 3, 12 gets 2, 13 gets 1. The second 12 adds
    // no member.
    EXPECT_THAT(slots, ElementsAre(3, 2, 1));
    ASSERT_TRUE(room().SelfMember());
    EXPECT_EQ(room().SelfMember()->UserId, "12");
    EXPECT_EQ(room().findHost()->UserId, "13");

    notifier().onRemoveMember("11");
    EXPECT_EQ(room().OnlineCount(), 2);
    EXPECT_EQ(room().MemberCount(), 3) << "her place stays";
    join({"14", "15", "16"}); // the last finds no place but hers, and 16 none at all
    // 14 has taken 0, the last unused place, so 15 gets the 3 that 11 left.
    EXPECT_EQ(room().findFromUserId("15")->SlotId, 3);
    EXPECT_EQ(room().findFromUserId("16"), nullptr);
    notifier().Disconnect();
    EXPECT_EQ(room().SelfMember(), nullptr);
    EXPECT_FALSE(room().add("11"));
}

TEST_F(RtcTest, QueuesWhatIsAsked) {
    RTC::Manager manager(automaton);
    int closed = 0;
    for (int i = 0; i < 64; ++i) EXPECT_TRUE(manager.close([&](bool) { ++closed; }));
    // The queue holds 64 requests and refuses the 65th. One update carries out one of them, so 63
    // still wait when leave is asked.
    EXPECT_FALSE(manager.close({}));
    manager.update();
    EXPECT_EQ(closed, 1);
    bool isOut = false;
    EXPECT_TRUE(manager.leave([&] { isOut = true; }));
    for (int i = 0; i < 5; ++i) manager.update(), world.frame();
    EXPECT_TRUE(isOut);
    EXPECT_EQ(closed, 1) << "to leave drops all that waits";
}

TEST_F(RtcTest, AgreesOnAState) {
    join({"11", "12"});
    SyncStateProtocol protocol(*socket, 0);
    int done = 0;
    ASSERT_TRUE(protocol.sync(5, [&] { ++done; }));
    EXPECT_FALSE(protocol.sync(5, {})) << "one runs already";
    run(0.2);
    hear("11", SyncStateProtocol::StatePacket{{4, 0, 0, 0}});
    hear("11", SyncStateProtocol::AckPacket{true}); // of an earlier one
    run(0.2);
    EXPECT_EQ(done, 0);
    // Neither state 4 nor the early AckPacket ended the sync; state 5 from 11 does, without
    // another AckPacket.
    hear("11", SyncStateProtocol::StatePacket{{5, 0, 0, 0}});
    run(0.2);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(protocol.IsRunnning());
}

TEST_F(RtcTest, AgreesWithoutWhoHasLeft) {
    join({"11", "12", "13"});
    SyncStateProtocol protocol(*socket, 0);
    int done = 0;
    ASSERT_TRUE(protocol.sync(5, [&] { ++done; }));
    for (const char* id : {"11", "13"}) hear(id, SyncStateProtocol::StatePacket{{5, 0, 0, 0}});
    hear("11", SyncStateProtocol::AckPacket{true});
    run(0.2);
    EXPECT_EQ(done, 0);
    // 13 sent the state but no AckPacket, which holds up the sync until she is removed.
    notifier().onRemoveMember("13");
    run(0.2);
    EXPECT_EQ(done, 1);
}

TEST_F(RtcTest, GoesOnAtTheSameMoment) {
    join({"10", "11", "12"}); // 12 is the host
    TimeSyncProtocol protocol(*socket);
    const double start = engine::Time::time();
    double end = 0;
    ASSERT_TRUE(protocol.sync(1, [&] { end = engine::Time::time(); }));
    for (const char* id : {"10", "11"}) {
        hear(id, SyncStateProtocol::StatePacket{{1, 0, 0, 0}});
        hear(id, SyncStateProtocol::AckPacket{true});
    }
    run(1);
    TimeSyncProtocol::ClientPacket client;
    client.userId = base::hashName("11");
    client.sendCounter.update();
    // The states were agreed at the start, but the countdown begins with this ClientPacket, about
    // 1 s in: 1 + 3 = 4 s. 10 sends none and isn't waited for.
    hear("11", client);
    run(4);
    EXPECT_NEAR(end - start, 4, 0.2) << "three seconds from the first word of another";
}

TEST_F(RtcTest, MissesWhoSaysNothing) {
    join({"11", "12"});
    AppErrorProtocol errors(notifier(), *socket);
    std::vector<ErrorType> told;
    const auto tell = [&](ErrorType type) { told.push_back(type); };
    ASSERT_TRUE(errors.observe(tell));
    run(4);
    EXPECT_THAT(told, ElementsAre());
    run(4);
    // The limit of silence lies between 4 and 8 seconds, and the Timeout is told once, not in each
    // further frame.
    EXPECT_THAT(told, ElementsAre(ErrorType::Timeout));
    ASSERT_TRUE(errors.observe(tell));
    notifier().onRemoveMember("11");
    EXPECT_THAT(told, ElementsAre(ErrorType::Timeout, ErrorType::SinglePlayer));
}

TEST_F(RtcTest, SpeaksOfCardsInFewBytes) {
    BattleProtocol::CardPacket card;
    card.frame = 1, card.userIdHash = 2, card.cardIdHash = 3, card.x = 4, card.z = 5, card.priority = 6;
    card.belongType = 1;
    // Three 32-bit numbers with the high byte first, then four single bytes: 3 * 4 + 4 = 16.
    EXPECT_THAT(*packed(card), ElementsAre(0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0, 3, 4, 5, 6, 1));
    EXPECT_THAT(*packed(SyncStateProtocol::StatePacket{{1, 0, 0, 0}}), ElementsAre(1, 0, 0, 0));

    join({"11", "12"});
    BattleMainProtocol battle(*socket);
    std::vector<uint32_t> heard;
    BattleProtocol::Receivers receivers;
    receivers.card = [&](const auto& packet) { heard.push_back(packet.cardIdHash); };
    battle.setup(receivers);
    hear("11", card);
    EXPECT_THAT(heard, ElementsAre(3));
    // Two bytes can't fill the 16 of a card, so reading them throws.
    EXPECT_ANY_THROW(socket->r(RTC::typeIdOf("CardPacket"), Bytes{1, 2}, "11"));
}

}
