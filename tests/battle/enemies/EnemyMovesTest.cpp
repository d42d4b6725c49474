// Where orders bring an enemy, and which way it looks then.
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"
#include "tests/battle/enemies/EnemyField.h"
#include <gtest/gtest.h>

namespace {

using engine::Vector3;

// Fixture that is a test and a field at once, so its cases use the field's members directly. A
// case gives the lines of one action, how long it plays, and the place and angles expected
// afterwards.
struct EnemyMoves : testing::Test, EnemyField {
    struct Case {
        const char* orders;
        double seconds;
        Vector3 position, angles;
        const char* node = nullptr; // whose local place counts; null: the enemy's own
        Vector3 from = {};
        float tilt = 0; // at first, to its side
    };

    // Plays the cases one after another in the same field. All actions are written before the
    // single load, and case i finds its own again by the name act_i, so both loops must count
    // alike.
    void run(const std::vector<Case>& cases) {
        for (size_t i = 0; i < cases.size(); ++i)
            write("act_" + std::to_string(i), "@UnitActionData  finishTime=-1\n" + std::string(cases[i].orders) + "\n");
        load();
        // The only target, 40 m ahead of the origin. Expected places and angles of the orders with
        // TargetAuto are worked out from this point.
        makeTarget({0, 0, 40});
        // Bounds the MoveClampSafeArea cases: 50 less the 3 of their Position gives the 47
        // expected there.
        manager->MovableRadius = 50;
        for (size_t i = 0; i < cases.size(); ++i) {
            const Case& c = cases[i];
            UnitBase* unit = makeEnemy(params(EnemyParams::Type::MBossBody), {.position = c.from});
            // The tilt is set before the action starts, so the order meets an enemy that already
            // leans to its side.
            unit->transform()->setAngles({0, 0, c.tilt});
            unit->EnemyBase()->SetAction(manager->getUnitAction("act_" + std::to_string(i)));
            play(c.seconds);
            // With a node, place and angles are compared in the space of its parent; without one,
            // the place is that of the enemy in the world. An arm that only turns therefore still
            // expects its own local place (1, 0, 0).
            const engine::Transform* node = c.node ? unit->EnemyBase()->getNode(c.node) : unit->transform();
            const Vector3 at = c.node ? node->localPosition() : node->position();
            // The raw difference goes through clampAngle axis by axis before it is held against 0,
            // with 4 degrees to spare.
            const Vector3 off = node->localAngles() - c.angles;
            EXPECT_LT(distance(at, c.position), 0.35f) << c.orders << ": " << at.x << ", " << at.y << ", " << at.z;
            for (int axis : {0, 1, 2})
                EXPECT_NEAR(UnitActionUtility::clampAngle(off[axis]), 0, 4) << c.orders << ": around axis " << axis;
            // The enemy goes at once, not at the end of the frame, so the next case doesn't share
            // the field with it.
            engine::destroyNow(unit->object());
        }
    }
};

// Where time matters, the case stops on the way: 4 m in 2 s with Liner stands at 2 after 1 s and
// stays at 4 after 3 s. Round is 3 m out after 1 s and back at 0 after 2.5. With TargetAuto both
// starts, 0 and 39, end at 40 - 12 = 28, so an enemy that is too near backs off. For the safe
// area, 60 comes in to 47, while 20 lies inside already and stays.
TEST_F(EnemyMoves, LeadWhereTheOrderSays) {
    run({
        {"    MovePosition  actionTime=-1  Position=(4, 0, 3)  Speed=5", 3, {4, 0, 3}, {}},
        {"    MovePosition  actionTime=-1  Position=(4, 5, 3)  Speed=5  AxisType=XZ", 3, {4, 0, 3}, {}},
        {"    MovePosition  actionTime=2  Position=(4, 0, 0)  InterpolateType=Liner  Interpolation=2",
         1,
         {2, 0, 0},
         {}},
        {"    MovePosition  actionTime=2  Position=(4, 0, 0)  InterpolateType=Liner  Interpolation=2",
         3,
         {4, 0, 0},
         {}},
        {"    MoveParallel  actionTime=2  Position=(0, 0, 3)  InterpolateType=Liner  Interpolation=2",
         3,
         {0, 0, 3},
         {}},
        {"    MoveParallel  actionTime=2  Position=(3, 0, 0)  InterpolateType=Round  Interpolation=2",
         1,
         {3, 0, 0},
         {}},
        {"    MoveParallel  actionTime=2  Position=(3, 0, 0)  InterpolateType=Round  Interpolation=2",
         2.5,
         {0, 0, 0},
         {}},
        {"    MoveParallel  actionTime=2  Position=(3, 0, 0)  InterpolateType=Loop  Interpolation=2", 1, {3, 0, 0}, {}},
        // Twelve metres off the target, as seen by the enemy itself.
        {"    TargetAuto  actionTime=-1\n    MoveRelative  actionTime=-1  Position=(0, 0, -12)  Speed=16",
         6,
         {0, 0, 28},
         {}},
        {"    TargetAuto  actionTime=-1\n    MoveRelative  actionTime=-1  Position=(0, 0, -12)  Speed=16",
         6,
         {0, 0, 28},
         {},
         nullptr,
         {0, 0, 39}},
        {"    MoveClampSafeArea  actionTime=-1  Position=(0, 0, -3)  Speed=30", 4, {47, 0, 0}, {}, nullptr, {60, 0, 0}},
        {"    MoveClampSafeArea  actionTime=-1  Position=(0, 0, -3)  Speed=30", 1, {20, 0, 0}, {}, nullptr, {20, 0, 0}},
        {"    MovePosition  actionTime=-1  NodeName=arm  LocalTransFlag=true  Position=(2, 1, 0)  Speed=5",
         2,
         {2, 1, 0},
         {},
         "arm"},
    });
}

// Somebody called it; that one has gone elsewhere meanwhile.
TEST_F(EnemyMoves, LeadACalledOneBackToWhereItCame) {
    // The order has no Position, so the enemy should end at the very point that TargetSpawn gives.
    write("act_back", "@UnitActionData  finishTime=-1\n    TargetSpawn  actionTime=-1\n"
                      "    MoveRelative  actionTime=-1  Speed=16\n");
    load();
    UnitBase* caller = makeEnemy(params(), {.position = {20, 0, 0}, .id = "g_1_1"});
    UnitBase* called = makeEnemy(params(), {.position = {6, 0, 0}});
    // The caller stands at x = 20 and the called one at x = 6. The expected end is the latter's
    // own first place, not that of its caller.
    called->EnemyBase()->SetShipUnit(caller);
    // Some frames pass at the first place before the enemy is moved away by hand.
    play(0.1);
    // 12 m off; at a speed of 16 the 3 seconds below are more than enough for the way back.
    called->transform()->setPosition({6, 0, 12});
    called->EnemyBase()->SetAction(manager->getUnitAction("act_back"));
    play(3);
    EXPECT_LT(distance(called->transform()->position(), Vector3(6, 0, 0)), 1);
}

TEST_F(EnemyMoves, TurnToWhereTheOrderSays) {
    // From (40, 0, 40) the target at (0, 0, 40) lies towards -x, which is -90 degrees around y. At
    // 180 degrees a second the turn takes half a second, so after 0.25 s it is at -45.
    const char* chase = "    TargetAuto  actionTime=-1\n    TurnTarget  actionTime=-1  Speed=180";
    // TurnDirect and TurnAngles with Liner get there evenly: -60 degrees in 1 s is -30 after half
    // of it. LevelOff takes a tilt of 70 back to 0 at 90 a second, well within 2 s. The limited
    // arm is asked for 60 and stops at 20. The last case covers 35 m instead of 10 * 4 = 40,
    // because speed has to build up first.
    run({
        {chase, 2, {40, 0, 40}, {0, -90, 0}, nullptr, {40, 0, 40}},
        {chase, 0.25, {40, 0, 40}, {0, -45, 0}, nullptr, {40, 0, 40}}, // on its way
        {"    TurnDirect  actionTime=-1  Angles=(0, 90, 0)  Speed=90", 2, {}, {0, 90, 0}},
        {"    TurnDirect  actionTime=1  Angles=(0, -60, 0)  InterpolateType=Liner  Interpolation=1",
         0.5,
         {},
         {0, -30, 0}},
        {"    TurnAngles  actionTime=2  Angles=(0, 50, 0)  InterpolateType=Liner  Interpolation=2", 3, {}, {0, 50, 0}},
        {"    TurnAngles  actionTime=-1  Angles=(0, 50, 0)", 1, {}, {0, 50, 0}},
        {"    LevelOff  actionTime=-1  Speed=90", 2, {}, {}, nullptr, {}, 70},
        {"    TurnDirect  actionTime=-1  NodeName=arm  LocalTransFlag=true  Angles=(0, 0, 40)  Speed=90",
         1,
         {1, 0, 0},
         {0, 0, 40},
         "arm"},
        // A node that may turn only so far.
        {"    SetLimitAngle  actionTime=-1  NodeName=arm  LimitAngles=(0, 20, 0)\n"
         "    TurnAngles  actionTime=-1  NodeName=arm  Angles=(0, 60, 0)",
         2,
         {1, 0, 0},
         {0, 20, 0},
         "arm"},
        // It looks where it flies. Speed comes and goes within half a second.
        {"    MovePosition  actionTime=-1  Position=(200, 0, 0)  Speed=10\n    TurnVector  actionTime=-1  Speed=180",
         4,
         {35, 0, 0},
         {0, 90, 0}},
    });
}

}
