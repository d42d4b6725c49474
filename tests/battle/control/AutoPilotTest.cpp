/*
 * Tests two parts of the auto pilot: the map that turns a wanted direction into one that is open,
 * and the nodes that run tasks. The map is asked before, during and after a sector is locked. The
 * nodes drive small tasks that write their calls into a shared log, so the log shows the order of
 * enter, tick and exit.
 */
#include "battle/control/ai/AIRoot.h"
#include "battle/control/ai/MovableMap.h"
#include "battle/control/ai/Task.h"
#include "engine/Transform.h"
#include "tests/battle/Field.h"

using namespace BattleAI;
using engine::Vector3;

namespace {

struct AutoPilot : Field {
    AutoPilot() { unit = addPlayer(0); }
    UnitBase* unit;
};

// The zero vector has no heading, so it becomes -1; a 0 would pass for straight ahead.
static float turnOf(Vector3 way) { return way == Vector3() ? -1 : engine::Quaternion::look(way).euler().y; }

TEST_F(AutoPilot, GoesWhereItWantsUnlessThatLeadsOutOfTheField) {
    EXPECT_EQ(MovableMap::getSectorIndex({0, 0, 1}), 0);
    EXPECT_EQ(MovableMap::getSectorIndex({1, 0, 0}), 3);
    EXPECT_EQ(MovableMap::getSectorIndex({0, 0, -1}), 6);
    // Twelve sectors of 30 degrees, clockwise and centred on their direction: about 11 degrees to
    // the left still belongs to sector 0, which reaches 15 degrees to both sides.
    EXPECT_EQ(MovableMap::getSectorIndex({-0.2f, 0, 1}), 0);
    EXPECT_EQ(MovableMap::getSectorIndex({-1, 0, 0}), 9);

    MovableMap map(*unit);
    EXPECT_EQ(map.getRoughThreat(), 0);
    EXPECT_EQ(map.getSafeDirection({0, 0, 1}, 0, 0.5f), Vector3()); // wants nothing
    EXPECT_NEAR(turnOf(map.getSafeDirection({1, 0, 0}, 1, 0.5f)), 90, 0.1f);
    unit->transform()->setAngles({0, 90, 0});
    map.lockSector({0, 0, -1});                                             // to her right
    EXPECT_NEAR(turnOf(map.getSafeDirection({1, 0, 0}, 1, 0.5f)), 0, 0.1f); // the nearest that is open
    map.unlockSector();
    EXPECT_NEAR(turnOf(map.getSafeDirection({1, 0, 0}, 1, 0.5f)), 90, 0.1f);
}

// Lasts some ticks and writes down what happens to it.
struct Noted : TaskBase {
    Noted(AIRoot& root, std::string& log, char name, int ticks) : TaskBase(root), log(log), name(name), ticks(ticks) {}
    // The count is set here and not just in the constructor, so one task can stand in a row twice.
    void enter() override { log += name, left = ticks; }
    bool tick(float) override { return log += '.', --left > 0; }
    void exit() override { log += '!'; }
    std::string& log;
    char name;
    int ticks, left = 0;
};

TEST_F(AutoPilot, DoesItsTasksInARowOrSideBySide) {
    AIRoot root(*unit);
    std::string log;
    Noted a(root, log, 'a', 2), b(root, log, 'b', 1);
    SequencialNode row;
    row.add(&a);
    row.add(&b);
    row.add(&a);
    while (row.update(0.1f)) log += ' ';
    // A space marks the end of an update that has more to do. The task after a finished one enters
    // in the next update, not in the same one.
    EXPECT_EQ(log, "a. .! b.! a. .!");

    log.clear();
    ParallelNode both;
    both.add(&a);
    both.add(nullptr);
    both.add(&b);
    while (both.update(0.1f)) log += ' ';
    // Here a task is entered and ticked before the next one enters, the null entry is passed over,
    // and b leaves while a goes on.
    EXPECT_EQ(log, "a.b.! .!");
}

}
