/*
 * Checks moves of a node, the faces and settings of a message line, and dates in scripts. The
 * moves run on virtual time: play() starts one, frames() carries it on, and a callback counts the
 * ends, so that place and number of ends can be compared after any step. The rest is checked
 * without that fixture.
 */
#include "scenario/NodeActions.h"
#include "core/time/ServerClock.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "scenario/DateTimeBinder.h"
#include "scenario/MessageSetting.h"
#include "scenario/ScenarioPlayer.h"
#include <gtest/gtest.h>

using namespace Scenario;
using base::hashName;
using engine::Vector3;

namespace {

struct NodeMoves : testing::Test {
    // Virtual time is a switch for the whole engine, so the destructor has to turn it off again
    // for other tests.
    NodeMoves() { engine::Time::setVirtual(true); }
    ~NodeMoves() override { engine::Time::setVirtual(false); }
    // The world's frame comes first, then the actions move the node. The world doesn't know these
    // actions, so they stand still unless they are updated here.
    void frames(int count) {
        while (count-- > 0) world.frame(), actions.update();
    }
    Vector3 at() const { return node->transform()->localPosition(); }
    // The moves started here share one id and one channel, and each end adds one to `ended`.
    void play(NodeActions::Points points, NodeActions::Way way) {
        actions.play(id, *node, NodeActions::Channel::Pos, points, way, [this] { ended++; });
    }

    engine::World world;
    engine::Ref<engine::Object> node = engine::Object::create("lamp");
    const base::Hash id = hashName("lamp");
    NodeActions actions;
    int ended = 0;
};

TEST_F(NodeMoves, GoAlongACurve) {
    play({{0, 0, 0}, {5, 10, 0}, {10, 0, 0}}, {"linear", 1});
    float highest = 0;
    // The limit of 70 frames keeps a move that never ends from hanging the test.
    for (int i = 0; i < 70 && !ended; i++) {
        frames(1);
        highest = std::max(highest, at().y);
    }
    // Halfway the three points weigh 1/4, 1/2 and 1/4, so y is 0 + 10/2 + 0 = 5. The tolerance is
    // there because a frame may miss the exact middle.
    EXPECT_NEAR(highest, 5, 0.1); // the middle of such a curve is half as high as its point
    EXPECT_EQ(at(), Vector3(10, 0, 0));
    // Further frames must not report the end again.
    frames(5);
    EXPECT_EQ(ended, 1);
}

TEST_F(NodeMoves, TakeNoTimeWhereThereIsNone) {
    // A move of no length sets its place and reports its end within play(), before a frame has
    // run.
    play({{0, 0, 0}, {3, 0, 0}}, {"linear", 0});
    EXPECT_EQ(at().x, 3);
    // An unknown easing doesn't move the node, which stays at 3, but its end is still reported.
    play({{0, 0, 0}, {9, 0, 0}}, {"no easing", 1}); // whoever waits for it goes on
    EXPECT_EQ(ended, 2);
    frames(2);
    EXPECT_EQ(at().x, 3);
}

TEST_F(NodeMoves, EndWhereACutLeadsElsewhere) {
    play({{0, 0, 0}, {10, 0, 0}}, {"linear", 1});
    frames(5);
    actions.setStatus(id, NTFunc::Status::Stop); // as scripts do
    // This sets -7 at once. If the stopped move were still alive, the frames below would pull the
    // node back onto its way to 10.
    play({{0, 0, 0}, {-7, 0, 0}}, {"linear", 0});
    EXPECT_EQ(at().x, -7);
    frames(3);
    EXPECT_EQ(at().x, -7);
}

TEST_F(NodeMoves, AreSkippedToTheirEndAndStoppedWhereTheyAre) {
    play({{0, 0, 0}, {10, 0, 0}}, {"linear", 10});
    frames(5);
    actions.setStatus(id, NTFunc::Status::Stop);
    frames(5);
    // The move makes one unit a second, so after five frames it has gone only a fraction of a
    // unit, and it stays there.
    EXPECT_GT(at().x, 0);
    EXPECT_LT(at().x, 1);
    play({at(), {10, 0, 0}}, {"linear", 10});
    actions.skipAll();
    frames(1);
    EXPECT_EQ(at().x, 10);
    // Both moves have reported an end: the stopped one and the skipped one.
    EXPECT_EQ(ended, 2);
}

TEST_F(NodeMoves, CarryAShakeOnTop) {
    // This move never leaves y = 0, so whatever is seen in y comes from the shake.
    play({{0, 0, 0}, {100, 0, 0}}, {"linear", 0.5f});
    // Back and forth means to both sides: the point at 2 also leads to values below 0, down to -2
    // at most.
    actions.playShake(id, *node, {Vector3(), Vector3(0, 2, 0)}, {"linear", 0.5f}, {.isPingPong = true}, nullptr);
    float highest = 0, lowest = 0;
    for (int i = 0; i < 40; i++) {
        frames(1);
        highest = std::max(highest, at().y);
        lowest = std::min(lowest, at().y);
    }
    EXPECT_GT(highest, 0);
    EXPECT_LT(lowest, 0);
    EXPECT_GE(lowest, -2);
    EXPECT_LE(highest, 2);
    EXPECT_EQ(at(), Vector3(100, 0, 0)); // and rests afterwards
}

// Opens a protected function of the player to the test. The pointer has to be named through the
// derived class, but can then be used on a plain ScenarioPlayer.
struct OpenPlayer : ScenarioPlayer {
    static void applyDue(ScenarioPlayer& player, std::vector<MessageSetting::AvatarFace>& faces, float t) {
        (player.*&OpenPlayer::ScenarioPlayer::applyDue<MessageSetting::AvatarFace>)(faces, t);
    }
};

TEST(MessageSetting, ChangesOneFaceAFrame) {
    engine::World world;
    auto* player = engine::Object::create("player")->add<ScenarioPlayer>();
    const base::Hash ako = hashName("ako");
    std::vector<MessageSetting::AvatarFace> faces{{{0}, ako, "face_001"}, {{0.5f}, ako, "face_002"}, {{0.5f}, ako, ""}};
    // Pairs of time and faces left. At 0.5 both remaining faces are due, but only one goes, so one
    // is left. The other goes at 0.52.
    const std::pair<float, size_t> frames[] = {{0, 2}, {0.3f, 2}, {0.49f, 2}, {0.5f, 1}, {0.52f, 0}, {0.6f, 0}};
    for (const auto& [time, left] : frames) {
        OpenPlayer::applyDue(*player, faces, time);
        EXPECT_EQ(faces.size(), left) << time;
    }
}

TEST(MessageSetting, KeepsWhatIsNotOfOneLine) {
    MessageSetting line;
    line.autoNextSec = 2;
    line.msgAssignId = hashName("narration");
    line.voice = {true, hashName("ako"), "roof_01"};
    line.lipSync = {true, hashName("ako"), 0.5f};
    line.avatarFace.push_back({{0.5f}, hashName("ako"), "face_001"});
    // The copy leaves out the faces but keeps the voice.
    const auto additional = line.copyForAdditional();
    EXPECT_TRUE(additional->avatarFace.empty());
    EXPECT_TRUE(additional->voice.Enabled);
    // Ends what belongs to one line: faces, voice and lip sync. The speed of the lip sync, the
    // waiting time and the assigned message stay for the next line.
    line.endLine();
    EXPECT_TRUE(line.avatarFace.empty());
    EXPECT_FALSE(line.voice.Enabled);
    EXPECT_FALSE(line.lipSync.Enabled);
    EXPECT_EQ(line.lipSync.Speed, 0.5f);
    EXPECT_EQ(line.autoNextSec, 2);
    EXPECT_EQ(line.msgAssignId, hashName("narration"));
}

TEST(DateTimeBinder, TellsPartsOfADate) {
    const base::DateTime date = DateTimeBinder::stringToDateTime("2026/12/23 21:05:09");
    // Names of parts are read in any case, and an unknown one gives 0. The date is a Wednesday,
    // three days after Sunday.
    const std::pair<const char*, int> parts[] = {{"year", 2026}, {"MONTH", 12}, {"day", 23},   {"week", 3},
                                                 {"hour", 21},   {"minute", 5}, {"second", 9}, {"century", 0}};
    for (const auto& [part, value] : parts) EXPECT_EQ(DateTimeBinder::getTargetDateTime(part, date), value) << part;
    EXPECT_EQ(DateTimeBinder::getTargetDateTime(std::nullopt, date), 0);
    EXPECT_EQ(DateTimeBinder::stringToDateTime("some day"), base::DateTime::min());
    Timer::ServerClock::update(date.unixSeconds());
    // Unreadable dates become the earliest one, so the present lies outside a span made of two of
    // them.
    EXPECT_FALSE(DateTimeBinder::isInDateTime("some day", "some day"));
    EXPECT_TRUE(DateTimeBinder::isInDateTime("2000/01/01 00:00:00", "2999/01/01 00:00:00"));
    // The clock is shared, and would otherwise stay at 2026 for later tests.
    Timer::ServerClock::reset();
}

}
