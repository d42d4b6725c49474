/*
 * Runs the game's own room code, WebSocketServer with Synchronizer2 on top, against the real
 * relay, with Peers as the other players. host() makes the lobby, the connection and the room in
 * this order, guest() brings a player in, and say() sends a battle command in her name. The game
 * moves only while world.frame() runs, so waits go through until(), which turns the frames and the
 * Peers' clients together. The tests follow members coming and going, agreement on status and
 * progress, silent players, failed connections, noise, and what is left over afterwards.
 */
#include "app/Configs.h"
#include "battle/sync/AreaStatusContainer.h"
#include "battle/sync/BattleProgressContainer.h"
#include "battle/sync/BattleResultPacketClient.h"
#include "battle/sync/RecieveCounter.h"
#include "battle/sync/RoomChatContainer.h"
#include "battle/sync/RoomMemberInfo.h"
#include "battle/sync/RoomNotices.h"
#include "battle/sync/SyncStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "net/realtime/SyncStatus.h"
#include "net/realtime/ZrqWebSocket3.h"
#include "net/realtime/rtc/RoomConnector.h"
#include "tests/net/realtime/Peer.h"
#include "tests/tools/TestParameters.h"
#include <gmock/gmock.h>
#include <random>

using namespace Common::Network;
using base::Value;
using engine::Unit;
using Facade = Trevok::ZrqWebSocket::ZrqWebSocket3;

namespace {

// The game's own side of a room, with all that a battle has of it, and other players on the real relay.
class Room : public testing::Test {
protected:
    Room() : server(LocalServer::beside()), self(server, "self") {
        // From here the engine's clock is virtual, so waits in this fixture are measured with
        // realtime().
        engine::Time::setVirtual(true);
        useTestParameters();
        Configs::setUserId(self.device.user, true);
        auto* object = engine::Object::create("Game");
        room = object->add<WebSocketServer>();
        battle = object->add<Synchronizer2>();
    }
    ~Room() override {
        // The facade is a singleton and would live on into the next test. A test that never opened
        // a socket has none, hence the question.
        if (Singleton<Facade>::Valid()) Singleton<Facade>::Instance()->Dispose();
        Singleton<Facade>::clear();
        world.frame();
        EXPECT_TRUE(server.errors().empty());
    }

    // As long as it takes, in real time.
    bool until(const std::function<bool()>& test, double seconds = 20) {
        const double end = engine::Time::realtime() + seconds;
        // Peer::until() is borrowed for updating the clients, with a limit far too long to matter;
        // the deadline is kept in the inner function, which also returns true when time is up.
        // That's why test is asked once more at the end. It may therefore run again after it was
        // true, and has to stay true.
        return Peer::until(
                   [&] {
                       if (test()) return true;
                       world.frame();
                       return engine::Time::realtime() > end;
                   },
                   1e9) &&
               test();
    }

    // For /proc/self/fd the count includes the descriptor that reads the folder; as it does so
    // both times, comparisons hold.
    static size_t entries(const char* folder) {
        return size_t(std::distance(std::filesystem::directory_iterator(folder), {}));
    }

    // Stands in for the call to the game server, which a walk makes.
    engine::Stream<Unit> open() {
        // setup() comes before Socket() is used, and the keys are fetched by a new login for each
        // opening.
        room->setup();
        const Value answer = self.login(), cipher = answer["cipher"];
        const int port = answer["agents"]["rpc"][0]["port"].asInt();
        const auto text = [&](const char* name) { return std::string(cipher[name].asText()); };
        return room->Socket()->connectAsObservable({self.uid, "127.0.0.1", port, "127.0.0.1", port, text("session_id"),
                                                    text("key"), text("nonce"), text("mac_key")});
    }
    bool connect() {
        bool isOpen = false;
        // The error is dropped, so a failed connection shows as false once until() has waited its
        // twenty seconds.
        open().first().subscribe([&](Unit) { isOpen = true; }, [](std::exception_ptr) {});
        return until([&] { return isOpen; });
    }
    bool wait(const engine::Stream<Unit>& stream) {
        bool isDone = false;
        stream.subscribe([&](Unit) { isDone = true; }, [](std::exception_ptr) {});
        return until([&] { return isDone; });
    }
    void createLobby(Peer& owner) {
        const Value quest =
            Value::map({{"quest_type", 230}, {"section_id", "s"}, {"multi_level_range", 0}, {"level_range", 0}});
        roomId = owner.api("matching/create_lobby", quest)["lobby"]["room_id"].asText();
    }
    // The lobby comes first, as it gives the roomId that createRoom() needs. A failed ASSERT
    // leaves only host(), not the test that called it, which then runs on without a room.
    void host() {
        createLobby(self);
        ASSERT_TRUE(connect());
        battle->setup(room);
        ASSERT_TRUE(wait(room->createRoom(1, roomId)));
    }
    Peer& guest() {
        guests.push_back(std::make_unique<Peer>(server, "guest-" + std::to_string(guests.size())));
        Peer& peer = *guests.back();
        const Value lobby = peer.api("matching/join_lobby", Value::map({{"room_id", roomId}}))["lobby"];
        peer.connect();
        EXPECT_TRUE(until([&] { return peer.isConnected; }));
        // Nobody takes the answer to this request, so it stays first in peer.answers and a later
        // peer.answer() would return it.
        peer.ask<Vell::Protocol::JoinRoom>(301, [&](auto& r) {
            r.CallerId = 1, r.RoomId = roomId, r.SlotNumber = uint8_t(lobby["slot_number"].asInt());
        });
        // A test may count on the guest at once, since the game's side already lists her when
        // guest() returns.
        EXPECT_TRUE(until([&] { return room->isInRoom(peer.uid); }));
        return peer;
    }

    // A buffer of a battle with one command in it.
    template <class... Fields>
    void say(Peer& peer, char code, const Fields&... fields) {
        // The header has 7 bytes: an int, a bool and a two-byte counter. The command follows with
        // its length, which counts itself, the code and the fields. One int32_t gives a size of 4,
        // a length of 7 and a buffer of 16, whose last two bytes aren't written.
        const int size = (0 + ... + RTC::Protocol::sizeOf(fields));
        RTC::Protocol::Packer packer(7 + 3 + size + 2);
        packer.write(0);
        packer.write(false);
        // Counted for each player apart, beginning with 1, so no two buffers in a row have the
        // same number.
        packer.write(++counters[&peer]);
        packer.write(int16_t(size + 3));
        packer.write(uint8_t(code));
        (RTC::Protocol::write(packer, fields), ...);
        Vell::Protocol::RelayPacket packet;
        packet.Uid = peer.uid;
        // The key is the game's own, so the game must be in its room before a guest can speak.
        packet.RoomKey = room->Socket()->RoomKey();
        packet.Type = Synchronizer2::SYNC_HASH_CODE;
        packet.Data = *packer.Buffer();
        peer.client->RpcSend(200, packet.Pack());
    }
    // All are ready.
    bool agree(std::initializer_list<Peer*> others) {
        const int ready = static_cast<int>(SyncStatus::Ready);
        bool isAgreed = false;
        // Set before anybody is told of the status, so that the agreement can't come while nobody
        // listens.
        battle->setSyncMainStatusCallback(ready, [&](bool) { isAgreed = true; });
        battle->requestSyncMainStatus(ready);
        // The leading 1 says that she has seen all of them ready; with 0 the agreement would still
        // wait.
        for (Peer* peer : others) say(*peer, 's', SyncStatusPacket{1, ready, 0, 0, 0});
        const bool isDone = until([&] { return isAgreed; });
        // The callback refers to a local variable and must not outlive this call, even where the
        // wait was in vain.
        battle->clearSyncMainStatusCallback();
        return isDone;
    }
    // The last command of this kind that came to her.
    static std::optional<base::Bytes> heard(const Peer& peer, char code) {
        std::optional<base::Bytes> last;
        // Several commands may lie in one buffer, one after another behind the 7 bytes of the
        // header. What is returned are the fields alone, without length and code.
        for (const auto& data : peer.heard<Vell::Protocol::PacketData>())
            for (size_t at = 7; at + 3 <= data.Data.size();) {
                const size_t size = size_t(data.Data[at] << 8 | data.Data[at + 1]);
                // Shorter than 4 means a command without fields or the end; a length of 0 would
                // also keep the loop on the same spot for ever.
                if (size < 4) break;
                if (data.Data[at + 2] == uint8_t(code))
                    last.emplace(data.Data.begin() + ptrdiff_t(at) + 3, data.Data.begin() + ptrdiff_t(at + size));
                at += size;
            }
        return last;
    }

    LocalServer server;
    engine::World world;
    // It never connects, so its client stays null and Peer::until() passes over it.
    Peer self; // her account alone: the game speaks for her
    // Both belong to the object made in the constructor and are only borrowed here.
    WebSocketServer* room = nullptr;
    Synchronizer2* battle = nullptr;
    std::string roomId;
    std::vector<std::unique_ptr<Peer>> guests;
    std::map<Peer*, uint16_t> counters;
};

TEST_F(Room, KnowsItsMembersAndWhatTheySay) {
    host();
    EXPECT_TRUE(battle->IsGameHost());
    EXPECT_EQ(Synchronizer2::BattlePlayerSlotNum(), 1);
    EXPECT_EQ(battle->LobbyId(), 1);
    Peer &b = guest(), &c = guest();
    EXPECT_EQ(room->Id2Slot(c.uid), 3);
    // One bit for each slot: 1, 2 and 3 are taken, which makes 1 + 2 + 4 = 7.
    EXPECT_EQ(room->calcExistMemberFlag(), 7u);
    EXPECT_FALSE(battle->isGameHost(b.uid));

    battle->requestMessageChat("hello");
    battle->requestMessageChat("again");
    battle->requestStampChat(77);
    ASSERT_TRUE(until([&] { return b.heard<Vell::Protocol::ChatSync>().size() == 2; }));
    EXPECT_EQ(b.heard<Vell::Protocol::ChatSync>()[0].Message, "hello");
    ASSERT_TRUE(until([&] { return c.heard<Vell::Protocol::SymbolchatSync>().size() == 1; }));
    b.ask<Vell::Protocol::SendChat>(400, [&](auto& r) { r.RoomId = room->Socket()->RoomKey(), r.Message = "hi"; });
    // The newest message stands at the front of the log, though it came last.
    ASSERT_TRUE(until([&] { return battle->Chat().msgLog.size() == 3; }));
    EXPECT_EQ(battle->Chat().msgLog.front().message, "hi");
    EXPECT_EQ(battle->Chat().msgLog.front().fromUserId, 2);

    // She just drops the line without asking to leave, and must vanish from the list all the same.
    b.client->Disconnect();
    ASSERT_TRUE(until([&] { return !room->isInRoom(b.uid); }));
    EXPECT_EQ(room->MemberList().size(), 2u);
    ASSERT_TRUE(wait(room->leaveRoom()));
    EXPECT_FALSE(room->IsConnected());
    // Two, as c has seen first b and then the game's own player go.
    ASSERT_TRUE(until([&] { return c.heard<Vell::Protocol::LeaveRoomSync>().size() == 2; }));

    // The next room needs no restart.
    host();
    guest();
    EXPECT_EQ(room->MemberList().size(), 2u);

    // Nor does it wait for the end of the last one.
    room->disconnect().subscribe();
    world.frames(2);
    host();
    guest();
    EXPECT_EQ(room->MemberList().size(), 2u);
}

TEST_F(Room, GoesOnWhenAllWantTheSame) {
    host();
    Peer &b = guest(), &c = guest();
    const int ready = static_cast<int>(SyncStatus::Ready);
    std::optional<bool> isAgreed;
    EXPECT_TRUE(battle->setSyncMainStatusCallback(ready, [&](bool agreed) { isAgreed = agreed; }));
    // While one callback waits, a second for the same status is refused, and calling it would fail
    // the test.
    EXPECT_FALSE(battle->setSyncMainStatusCallback(ready, [](bool) { FAIL(); }));
    battle->requestSyncMainStatus(ready);
    const auto want = [&](Peer& peer, int flag) { say(peer, 's', SyncStatusPacket{flag, ready, 0, 0, 0}); };
    want(b, 1);
    want(c, 0); // she hasn't seen yet that all are ready
    // The first field is an int with its highest byte first, so byte 3 is its lowest. A 1 there
    // tells that the game has seen all three ready; it still has to hold back, as c's flag is 0.
    ASSERT_TRUE(until([&] {
        const auto own = heard(b, 's');
        return own && (*own)[3] == 1;
    }));
    EXPECT_FALSE(isAgreed);
    want(c, 1);
    ASSERT_TRUE(until([&] { return isAgreed.has_value(); }));
    EXPECT_TRUE(*isAgreed);
    EXPECT_THAT(battle->StockMemberList(), testing::ElementsAre(self.device.user, b.device.user, c.device.user));

    // The same with how far each is, once it's settled who plays. Who leaves doesn't count.
    battle->requestUpdateGameProgress("game", false, battle->StockMemberList());
    // Both guests repeat the game id that the host has sent, which is what makes the progress the
    // same for all.
    for (Peer* peer : {&b, &c}) say(*peer, 'l', int32_t(1), false, std::string("game"), std::array<int64_t, 4>());
    ASSERT_TRUE(until([&] { return battle->IsSameHostProgress() && battle->GameId() == "game"; }));
    battle->fixBattleMember();
    bool isPassed = false;
    battle->waitSameAllProgress(500, [&] { isPassed = true; });
    say(b, 'g', int32_t(500));
    // c hasn't told of 500, so a second passes in vain. Her leaving takes her out of the count,
    // and nothing more needs to be sent.
    EXPECT_FALSE(until([&] { return isPassed; }, 1));
    c.client->Disconnect();
    EXPECT_TRUE(until([&] { return isPassed; }, 3));
    EXPECT_EQ(battle->Slot2Id(3), c.uid) << "her place stays hers";
    EXPECT_FALSE(battle->isExistRoomMember(3));
}

// Who comes while the others fight begins the next battle with them.
TEST_F(Room, AgreesAgainWithWhoHasComeSince) {
    host();
    Peer& b = guest();
    ASSERT_TRUE(agree({&b}));
    battle->requestUpdateGameProgress("game", false, battle->StockMemberList());
    Peer& c = guest();
    ASSERT_TRUE(until([&] { return battle->IsInBattle(); }));
    // It's the change back to NotReady that ends the battle here; the agreement after it counts c
    // as well, and the list grows to three.
    battle->requestSyncMainStatus(SyncStatus::NotReady); // he is back, and the others aren't
    ASSERT_TRUE(until([&] { return !battle->IsInBattle(); }));
    EXPECT_TRUE(agree({&b, &c}));
    EXPECT_EQ(battle->StockMemberList().size(), 3u);
}

TEST_F(Room, DoesntWaitForEverForOne) {
    // A static that outlives the test, so the old value is kept and put back in the last line.
    const int before = std::exchange(RecieveCounter::LateTime_g, 2);
    host();
    Peer &b = guest(), &c = guest();
    ASSERT_TRUE(agree({&b, &c}));
    battle->requestUpdateGameProgress("game", false, battle->StockMemberList());
    double last = 0;
    // It's called at each poll but sends at most every 0.3 seconds of real time, so that the relay
    // isn't flooded while the players still show that they are there.
    const auto goOn = [&](std::initializer_list<Peer*> who) { // else they were silent
        if (engine::Time::realtime() - last < 0.3) return;
        last = engine::Time::realtime();
        for (Peer* peer : who) say(*peer, 's', SyncStatusPacket());
    };
    // Only b repeats the host's game id; c goes on talking but never gives this answer.
    say(b, 'l', int32_t(1), false, std::string("game"), std::array<int64_t, 4>());
    // The comma runs goOn() at each poll and takes the second part as the result. c is put out
    // although she isn't silent: talking doesn't replace the answer that is waited for.
    ASSERT_TRUE(until([&] { return goOn({&b, &c}), !room->isInRoom(c.uid); }, 10));
    EXPECT_TRUE(battle->IsSameHostProgress());
    battle->fixBattleMember();
    bool isPassed = false;
    // b in turn never tells of 500. She is put out as well, and the game passes alone.
    battle->waitSameAllProgress(500, [&] { isPassed = true; });
    EXPECT_TRUE(until([&] { return goOn({&b}), isPassed; }, 10));
    EXPECT_FALSE(room->isInRoom(b.uid));
    RecieveCounter::LateTime_g = before;
}

// A battle without a room takes the same way.
TEST_F(Room, IsNotNeededToHearOneself) {
    const size_t files = entries("/proc/self/fd");
    // No room is given, so no socket must be opened for it: the status still comes back to the
    // battle, the facade is never made, and the number of open files stays the same.
    battle->setup();
    for (int i = 1; i < 4; ++i) {
        battle->requestSyncMainStatus(i);
        const auto status = [&] { return battle->getMainStatus(battle->UserName()); };
        // There may be no status at all at first, so the pointer is tested before it's read.
        EXPECT_TRUE(until([&] { return status() && status()->mainStatus == i; }, 1));
    }
    EXPECT_FALSE(Singleton<Facade>::Valid());
    EXPECT_EQ(entries("/proc/self/fd"), files);
}

TEST_F(Room, LetsTheFirstWaitOn) {
    battle->setup();
    std::vector<bool> ends;
    const auto wait = [&] {
        return battle->autoWaitSameAllStatus(0, [&](bool isAgreed) { ends.push_back(isAgreed); });
    };
    // Both wait for the same status at the same time, begun one after the other without a frame in
    // between.
    const engine::Run first = battle->start(wait()), second = battle->start(wait());
    ASSERT_TRUE(until([&] { return ends.size() == 2; }));
    // The refusal is heard first, since it needs no waiting; the first one ends with true only
    // when the status agrees.
    EXPECT_THAT(ends, testing::ElementsAre(false, true)) << "the second is refused";
}

TEST_F(Room, LeavesNothingBehind) {
    const auto visit = [&] {
        host();
        ASSERT_TRUE(wait(room->leaveRoom()));
        ASSERT_TRUE(until([&] { return !room->IsConnected(); }));
    };
    const auto left = [&] {
        world.frame();
        const auto counts = world.counts();
        // A thread left running shows as one more entry in the task folder, a socket as one more
        // in the other.
        return std::array{entries("/proc/self/fd"), entries("/proc/self/task"), size_t(counts.objects),
                          size_t(counts.components)};
    };
    // What is made once and then kept would look like a leftover, so three visits go by before the
    // first count.
    for (int i = 0; i < 3; ++i) visit();
    const auto before = left();
    for (int i = 0; i < 10; ++i) visit(); // a hundred leave no more
    EXPECT_EQ(left(), before);
}

// The room layer joins a room that another player has made, and is ready once it's full.
TEST_F(Room, IsReadyWhenItIsFull) {
    Peer other(server, "other");
    createLobby(other);
    other.connect();
    ASSERT_TRUE(until([&] { return other.isConnected; }));
    other.ask<Vell::Protocol::CreateRoom>(300, [&](auto& r) { r.CallerId = 1, r.RoomId = roomId, r.MaxMembers = 4; });
    ASSERT_TRUE(other.answer().success);

    struct Connector : RTC::CompleteRoomConnector {
        Connector(int members, RTC::EventNotifier& notifier, std::function<engine::Stream<Unit>()> open)
            : CompleteRoomConnector(members, notifier), notifier(notifier), open(std::move(open)) {}
        engine::Stream<Unit> connectSocket() override {
            // open() sets the room up, and only then the notifier; both are done before anybody
            // can subscribe to the stream that is returned.
            const auto opened = open();
            notifier.setup();
            return opened.first();
        }
        RTC::EventNotifier& notifier;
        std::function<engine::Stream<Unit>()> open;
    };
    // Takes the place in the lobby for self through the API. It's called anew for each joining,
    // also after leave().
    const auto slot = [&] {
        const Value request = Value::map({{"room_id", roomId}});
        return self.api("matching/join_lobby", request)["lobby"]["slot_number"].asInt();
    };
    RTC::EventNotifier notifier;
    // With the other player there are two in the room, enough for the first connector and one too
    // few for the second.
    Connector pair(2, notifier, [&] { return open(); }), three(3, notifier, [&] { return open(); });
    std::vector<bool> ends;
    const auto end = [&](bool isIn) { ends.push_back(isIn); };
    EXPECT_TRUE(pair.joinOrCreate({"", roomId, slot(), {}}, end));
    ASSERT_TRUE(until([&] { return !ends.empty(); }));
    EXPECT_TRUE(ends[0]);
    EXPECT_TRUE(room->IsInRoom());
    bool isOut = false;
    EXPECT_TRUE(pair.leave([&] { isOut = true; }));
    ASSERT_TRUE(until([&] { return isOut; }));
    // isOut is the game's own word; this shows that the relay has told the others too.
    ASSERT_TRUE(until([&] { return other.heard<Vell::Protocol::LeaveRoomSync>().size() == 1; }));

    // A third player never comes.
    EXPECT_TRUE(three.joinOrCreate({"", roomId, slot(), {}}, end));
    EXPECT_FALSE(until([&] { return ends.size() > 1; }, 1));
    EXPECT_TRUE(room->IsInRoom());
    // Being in the room wasn't reported as success. cancel() gives the waiting callback its false
    // at once, as no frame runs before the check.
    three.cancel();
    EXPECT_THAT(ends, testing::ElementsAre(true, false));
}

// Of what others send, only that counts which is theirs to say.
TEST_F(Room, LetsNobodySpeakForOthers) {
    host();
    Peer& b = guest();
    auto* area = battle->AreaStatus();
    // These three are the host's to say, and b is a guest, so none of them may have an effect.
    say(b, 'G', BattleProgressHostPacket{true, true, 1, true, 500});
    say(b, 'V', RoomSettingHostPacket{5, 1, "theirs"});
    say(b, 'c', base::Bytes(86));
    // Sent last on the same line: once it has arrived, the three before it have arrived too, and
    // the checks below don't look too early.
    say(b, 'J', BattleResultPacketClient{12, 1, 1, 1}); // this is hers
    ASSERT_TRUE(until([&] { return battle->getResult(2) != nullptr; }));
    EXPECT_EQ(battle->getResult(2)->totalScore, 12);
    // The game may have a room setting of its own, so only the one from b is ruled out.
    EXPECT_FALSE(battle->IsRecieveRoomSetting() && battle->RecieveRoomSetting().sectionId == "theirs");
    EXPECT_FALSE(area->IsRecv());
    bool isPassed = false;
    // b has claimed 500 only in the host's packet, which must not count as her own progress
    // either.
    battle->waitSameAllProgress(500, [&] { isPassed = true; });
    EXPECT_FALSE(until([&] { return isPassed; }, 0.5));
}

// What was told of one battle doesn't count in the next.
TEST_F(Room, ForgetsResultsAsABattleBegins) {
    host();
    Peer& b = guest();
    ASSERT_TRUE(agree({&b}));
    const auto begin = [&] {
        // The order of a battle's beginning: send the progress, wait until the condition is
        // received, and fix the members.
        battle->requestUpdateGameProgress("game", false, battle->StockMemberList());
        ASSERT_TRUE(until([&] { return battle->IsRecieveCondition(); }));
        battle->fixBattleMember();
    };
    begin();
    say(b, 'J', BattleResultPacketClient{12, 1, 1, 1});
    ASSERT_TRUE(until([&] { return battle->getResult(2) != nullptr; }));
    // Both battles have the same id, so the old result can't be told from a new one by that and
    // has to be gone after the second begin().
    battle->clearBattleMember();
    begin();
    EXPECT_FALSE(battle->getResult(2));
    // Forgetting must not shut her out: a result given in the new battle counts again.
    say(b, 'J', BattleResultPacketClient{13, 1, 1, 1});
    EXPECT_TRUE(until([&] { return battle->getResult(2) != nullptr; }));
}

// What is cut, damaged or forged costs nobody anything.
TEST_F(Room, TakesAnyNoise) {
    host();
    Peer& b = guest();
    // A fixed seed gives the same noise in each run, so a failure can be repeated.
    std::mt19937 random(3);
    const std::string codes = "slGgcJPpVvWwadtubkeofhiqrx";
    for (int i = 0; i < 100'000; ++i) {
        base::Bytes noise(7 + random() % 60);
        for (uint8_t& byte : noise) byte = uint8_t(random());
        // This is the place of the bool in the header, which say() writes as false as well.
        noise[4] = 0;
        if (noise.size() > 10) {
            // Three times of four the length fits what follows the header: 27 bytes give 20.
            // Otherwise it's anything from 0 to 69, so it may be too short, or reach past the end.
            const size_t size = random() % 4 ? noise.size() - 7 : random() % 70;
            noise[7] = 0, noise[8] = uint8_t(size), noise[9] = uint8_t(codes[random() % codes.size()]);
        }
        // Handed over directly, without the relay, as if b had sent it. Every fiftieth time the
        // commands gathered so far are processed, so that they are also carried out and not merely
        // stored.
        battle->onReceive(b.uid, noise);
        if (i % 50 == 0) battle->processCachedCommands(100);
    }
    say(b, 'J', BattleResultPacketClient{12, 1, 1, 1});
    // The noise went in under b's name, yet neither she nor the game may lose the room by it.
    EXPECT_TRUE(until([&] { return room->IsInRoom() && room->isInRoom(b.uid); }));
}

// Whoever waits for a connection hears when there will be none.
TEST_F(Room, FailsWhereNobodyAnswers) {
    const auto fails = [&](Facade::Address address, double seconds) {
        room->setup();
        std::string error;
        room->Socket()->connectAsObservable(std::move(address)).subscribe({}, [&](std::exception_ptr) {
            error = "failed";
        });
        const bool hasFailed = until([&] { return !error.empty(); }, seconds);
        EXPECT_FALSE(room->IsConnected());
        // Each address gets a new facade and a room set up again, so no attempt inherits the
        // failure of the one before.
        Singleton<Facade>::Instance()->Dispose();
        Singleton<Facade>::clear();
        room->release();
        return hasFailed;
    };
    const std::string key = base::toBase64(base::Bytes(32)), nonce = base::toBase64(base::Bytes(16)),
                      id = "00112233-4455-6677-8899-aabbccddeeff";
    EXPECT_TRUE(fails({"1", "127.0.0.1", 1, "127.0.0.1", 1, id, key, nonce, key}, 1)) << "nobody listens";
    EXPECT_TRUE(fails({"1", "127.0.0.1", 1, "", 1, id, key, nonce, key}, 1)) << "no address";
    EXPECT_TRUE(fails({"1", "127.0.0.1", server.port("relay"), "127.0.0.1", 1, "", "", "", ""}, 1)) << "no keys";
    // Here the relay does listen but has no such session, so the failure gets eight seconds
    // instead of one.
    EXPECT_TRUE(fails({"1", "127.0.0.1", server.port("relay"), "127.0.0.1", 1, id, key, nonce, key}, 8))
        << "nobody's session";
    // After four failures the same room still connects, which shows that release() leaves it fit
    // for another setup().
    ASSERT_TRUE(connect());
}

}
