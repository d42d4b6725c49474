/*
 * Fires shots from event tables and looks at the bullets and effects that come of them. ShotField
 * supplies the unit, its ShotCtrl and a log, and the fixtures here add the managers that hold the
 * pools. A test loads its events, runs a command with exec, lets frames pass and then counts
 * bullets, reads their angles or asks whom they aim at. The log gains a "." when a command ends by
 * itself and a "!" when it is aborted. Pools must be filled before anything is fired.
 */
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/units/TargetBase.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"
#include "tests/battle/shots/ShotField.h"
#include <cmath>

using engine::Vector3;

namespace {

class BulletsOfShots : public ShotField {
protected:
    BulletsOfShots() {
        auto* managers = engine::Object::create("Managers");
        managers->add<CollisionManager>();
        managers->add<EffectManager>();
        bullets = managers->add<BulletManager>();
    }
    // The events come first, since they decide which bullets are requested. The request is then
    // closed, the pools are built, and frames run until loading is done, at most 600. A failed
    // ASSERT leaves only this function, so the test itself goes on.
    void load(const Rows& events) {
        give(events);
        bullets->fixRequestCreatePool();
        bullets->executeCreatePool();
        for (int i = 0; i < 600 && !bullets->isLoadRequestComplete(); ++i) world.frame();
        ASSERT_TRUE(bullets->isLoadRequestComplete());
    }
    // Runs one frame before it looks, so each call also moves time and bullets on. Sorting by
    // direction makes the order independent of the pool.
    std::vector<BulletBase*> flying() { // from left to right
        world.frame();
        std::vector<BulletBase*> list;
        for (const auto& bullet : bullets->getActiveBulletList(CollisionAttributeType::PlayerBullet))
            list.push_back(bullet);
        std::ranges::sort(list, {}, [](const BulletBase* bullet) { return bullet->getDirection().x; });
        return list;
    }
    std::string angles() {
        std::string text;
        for (const BulletBase* bullet : flying()) {
            const Vector3 way = bullet->getDirection();
            // The angle is measured from +z towards +x in whole degrees, so straight ahead is 0
            // and right is positive. Each number is followed by a space, the last one too.
            text += std::to_string(std::lround(std::atan2(way.x, way.z) * 180 / M_PI)) + " ";
        }
        return text;
    }
    // Compares only the start of the name, so copies with something appended count as well. Pooled
    // bodies that are switched off don't. Unlike flying, it runs no frame.
    static size_t shown(const std::string& effect = "eff1_muzzle") {
        return size_t(std::ranges::count_if(engine::Object::findAll<Common::EffectBody>(), [&](const auto* body) {
            return body->object()->name().starts_with(effect) && body->object()->isActiveInHierarchy();
        }));
    }
    BulletManager* bullets;
};

// Ends with a comma, so at least one more field has to follow or the row is no valid JSON.
const std::string gun = R"("eventType": 2, "effectId": "pbullet_gun", "nodes": ["root"], "poolSize": 8, )";

TEST_F(BulletsOfShots, LeaveTogetherInAFan) {
    load({{"1_1", gun + R"("count": 5, "angle": 10, "axisType": 3)"}});
    exec(1);
    EXPECT_EQ(log, ".");
    // Five bullets 10 degrees apart are centred on the way ahead: the outermost are (5 - 1) / 2 *
    // 10 = 20 degrees to either side.
    EXPECT_EQ(angles(), "-20 -10 0 10 20 ");
}

TEST_F(BulletsOfShots, LeaveOneAfterTheOther) {
    load({{"1_1", gun + R"("count": 3, "interval": 0.1, "eventTiming": 0.1)"}});
    exec(1);
    std::string counts;
    frames(0.05f);
    // The bullets are due at 0.1, 0.2 and 0.3. A round takes six frames, one of them inside
    // flying, which is 0.1 seconds at sixty a second. Starting from 0.05, the looks fall between
    // the shots and give 0, 1, 2, 3 and 3.
    for (int i = 0; i < 5; ++i) {
        counts += std::to_string(flying().size());
        world.frames(5);
    }
    EXPECT_EQ(counts, "01233");
    EXPECT_EQ(log, ".");
}

// All devices see the same.
TEST_F(BulletsOfShots, ScatterAlikeWithOneSeed) {
    load({{"1_1", gun + R"("count": 4, "bulletAngleType": 1, "bulletAngleParams": [20, 10],
                           "randomNodeOffset": [1, 1, 0])"}});
    const auto fire = [&](uint32_t seed) {
        std::vector<Vector3> ways;
        // The seed has to be set before the command runs, as that is when the random numbers are
        // drawn.
        shots->Xorshift().Seed(seed);
        exec(1);
        for (const BulletBase* bullet : flying()) {
            ways.push_back(bullet->getDirection());
            ways.push_back(bullet->getPosition());
        }
        // Without this the next volley would be mixed with this one and the lists would differ in
        // length.
        bullets->freeAll();
        return ways;
    };
    const auto first = fire(7);
    ASSERT_EQ(first.size(), 8);
    // Directions and positions alternate, so 2 and 4 are the directions of the second and third
    // bullet. They must differ, or a generator that repeats itself would pass.
    EXPECT_NE(first[2], first[4]);
    EXPECT_EQ(fire(7), first);
    EXPECT_NE(fire(8), first);
}

TEST_F(BulletsOfShots, AreAimedWithinTheirLimit) {
    // A limit of -1 means none, and the bullet turns fully to its target. A limit of 0 allows no
    // turn at all.
    load({{"1_1", gun + R"("count": 1, "owLimitAngle": -1)"}, {"2_1", gun + R"("count": 1, "owLimitAngle": 0)"}});
    UnitBase* enemy = addEnemy({2, 0, 20});
    unit->LockCtrl()->setLockTarget(enemy->getTargetBaseFirst(), true);
    exec(1);
    const auto aimed = angles();
    bullets->freeAll();
    exec(2);
    // The enemy at {2, 0, 20} lies atan(2 / 20) = 5.7 degrees to the right, rounded to 6.
    EXPECT_EQ(aimed + angles(), "6 0 ");
}

// A bullet without a template, an event of an unknown kind, and bullets whose shots release them again.
TEST_F(BulletsOfShots, LetACommandEndWhereTheirDataIsBad) {
    setTable("playerBulletParameter", R"({"pbullet_ring": {"effectId": "eff1_ball_ours", "eventType": 10,
                                          "eventBulletId": "pshot_test_2"}})");
    // The second row fires the very bullet whose own shot is that row again. It is never run here:
    // what counts is that load comes to an end in spite of the circle.
    load({{"1_1", R"("eventType": 2, "effectId": "pbullet_none", "nodes": ["root"], "count": 1)"},
          {"2_1", R"("eventType": 2, "effectId": "pbullet_ring", "nodes": ["root"], "poolSize": 1)"},
          {"3_1", R"("eventType": 55)"},
          {"4_1", R"("eventType": 3, "effectId": "eff1_none")"}});
    exec(1);
    EXPECT_EQ(log, ".");
    exec(3);
    // The unknown kind never finishes by itself, so the command waits until it is aborted. A
    // missing effect, by contrast, lets its command end at once.
    shots->abortShotEvent(unit, false, 0, 0);
    EXPECT_EQ(log, ".!");
    exec(4);
    EXPECT_EQ(log, ".!.");
}

// --- what a bullet releases belongs to it

TEST_F(BulletsOfShots, WaitForTheShotsThatTheyRelease) {
    setTable("playerBulletParameter", R"({"pbullet_test": {"effectId": "eff1_ball_ours", "eventType": 10,
                                          "eventBulletId": "pshot_test_2"}})");
    load({{"1_1", R"("eventType": 2, "effectId": "pbullet_test", "nodes": ["root"], "poolSize": 1)"},
          {"2_1", R"("eventTiming": 0.3)"},
          {"2_2", ""}});
    auto* bullet = engine::Object::create("Bullet")->add<BulletBase>();
    shots->execEvShotEvent(unit, "pshot_test_2", bullet);
    // Each release gets its own number, which the bullet keeps so that it can later ask for or
    // abort just that run.
    EXPECT_EQ(bullet->evShotId, 1);
    EXPECT_TRUE(shots->isActiveEvShot(1));
    // The later of the two events is due at 0.3, and only after it does the run count as over.
    frames(0.4f);
    EXPECT_FALSE(shots->isActiveEvShot(1));
    // Numbers go from 1 to 255 and then start again at 1, leaving out 0. The first of these calls
    // gets 2, the 254th gets 255 and the last one 1.
    for (int i = 0; i < 255; ++i) shots->execEvShotEvent(unit, "pshot_test_2", bullet);
    EXPECT_EQ(bullet->evShotId, 1);
    shots->abortEvShotRoutine(1);
    EXPECT_FALSE(shots->isActiveEvShot(1));
    unit->object()->setActive(false); // all others end with her, and report nothing
    EXPECT_FALSE(shots->isActiveEvShot(2));
}

// --- at several targets

class SharedShots : public BulletsOfShots {
protected:
    // How many bullets are for each of `targets`.
    std::string aims(CollisionAttributeType side = CollisionAttributeType::PlayerBullet) {
        // One digit for each target in the order of the list, so "033" means none for the first
        // and three each for the others. This reads clearly only below ten bullets a target.
        std::string counts;
        for (const TargetBase* target : targets)
            counts += std::to_string(std::ranges::count_if(bullets->getActiveBulletList(side), [&](const auto& bullet) {
                return bullet->getTargetBase() == target;
            }));
        return counts;
    }
    void addEnemies(int count) {
        // They stand side by side at x = 0, 2, 4 and so on, all 10 ahead, so the first is the
        // nearest to a unit at the origin.
        for (int i = 0; i < count; ++i) targets.push_back(addEnemy({float(i) * 2, 0, 10})->getTargetBaseFirst());
        world.frame();
    }
    std::vector<TargetBase*> targets;
};

TEST_F(SharedShots, GoToAllWhomSheHasLocked) {
    const std::string locks = R"("shotType": 3, "count": 2, "extra": [4, 30, 0.1, 1, 6])";
    load({{"8_1", gun + locks}, {"8_2", gun + R"("varId": 1, "shotType": 3, "count": 4, "interval": 0.1)"}});
    addEnemies(3);
    UnitLockCtrl* lock = unit->LockCtrl();
    EXPECT_EQ(lock->getMultiLockType(), MultiLockType::Overlap);
    const auto fire = [&] {
        // The shots work with the list given here, so it has to be handed over before the command
        // runs.
        shots->setMultiLockTarget(lock->getMultiTargetList());
        exec(8);
        world.frame();
    };
    lock->addMultiTarget(targets[1]);
    lock->addMultiTarget(targets[2]);
    fire();
    // The row's count is 2, yet six bullets fly, shared evenly between the two locked targets.
    EXPECT_EQ(aims(), "033"); // as many as there are at least
    bullets->freeAll();

    // One after the other, and one of them falls meanwhile.
    lock->setMultiLockType(MultiLockType::Normal);
    // From here command 8 uses the row with varId 1, which fires four bullets 0.1 apart.
    shots->setCommandVariation(unit, ShotCommandCategory::Shot, 1);
    lock->setLockTarget(targets[0], true);
    fire();
    // Only the first frame of the volley has passed, so most bullets are still to come. They must
    // pass over the one who fell: all four are fired, two at each of the others.
    units->removeTargetBase(UnitType::Enemy, targets[2]);
    frames(0.5f);
    EXPECT_EQ(aims(), "220");
}

TEST_F(SharedShots, GoToAllWhoAreNearWithoutACharge) {
    load({{"1_1", gun + R"("shotType": 3, "count": 3, "extra": [2, 30])"},
          {"2_1", gun + R"("shotType": 3, "count": 1)"}});
    addEnemies(3);
    unit->LockCtrl()->setLockTarget(targets[0], true);
    world.frame();
    exec(1);
    world.frame();
    // Three bullets take turns between two targets, beginning with the locked one: 0, 1, 0. The
    // third enemy gets none.
    EXPECT_EQ(aims(), "210");
    EXPECT_EQ(log, ".");
}

// Each volley begins with the next player.
TEST_F(SharedShots, OfEnemiesGoToAllPlayers) {
    setTable("enemyShotEvent", R"({"eshot_test_0_1": {"id": "eshot_test_0_1", "eventType": 2, "effectId": "ebullet_gun",
                                   "shotType": 5, "count": 5, "nodes": ["root"]}})");
    load({{"1_1", ""}});
    targets.push_back(unit->getTargetBaseFirst());
    for (int slot : {1, 2}) targets.push_back(addPlayer(slot, {float(slot), 0, 0})->getTargetBaseFirst());
    // Shots at all players choose from the registered targets, in this order, which is also the
    // order of the digits below.
    for (TargetBase* target : targets) units->addTargetBase(UnitType::Player, target);
    UnitBase* enemy = addEnemy({0, 0, 10});
    const auto theirs = std::make_shared<ShotCtrl>();
    theirs->setupEvent(enemy, "eshot_test", 0, 0);
    // The enemy's controller has asked for its bullets after load had built the pools, so they are
    // built once more.
    bullets->fixRequestCreatePool();
    bullets->executeCreatePool();
    frames(0.2f);
    // Five bullets go round three players. Beginning with 0 they hit 0, 1, 2, 0, 1, which is 221;
    // beginning with 1 it is 122, with 2 it is 212, and the fourth volley is back at the first
    // player.
    for (const char* expected : {"221", "122", "212", "221"}) {
        theirs->execEvents(enemy, 0, 0, nullptr);
        world.frame();
        EXPECT_EQ(aims(CollisionAttributeType::EnemyBullet), expected);
        bullets->freeAll();
    }
}

// --- effects that are held

class HeldEffects : public BulletsOfShots {
protected:
    // Effects have a loading queue of their own, apart from that of the bullets. The wait of at
    // most 100 frames isn't asserted, so a load that takes longer shows up in the counts of the
    // test.
    void loadEffects(const Rows& events) {
        load(events);
        for (int i = 0; i < 100 && !EffectManager::Instance()->isLoadRequestComplete(); ++i) world.frame();
    }
};

TEST_F(HeldEffects, EndInTimeAndWithTheirCommand) {
    // The node is named twice, so each run shows two copies.
    const std::string glow = R"("eventType": 16, "effectId": "eff1_muzzle", "nodes": ["root", "root"], "attach": 1, )";
    loadEffects({{"1_1", glow + R"("chargeTime": 0.5)"}});
    exec(1);
    EXPECT_EQ(shown(), 2);
    frames(0.4f);
    EXPECT_EQ(shown(), 2);
    EXPECT_EQ(log, "");
    frames(0.2f);
    EXPECT_EQ(shown(), 0);
    EXPECT_EQ(log, ".");

    exec(1); // the second run doesn't take the first one's place, and ends its own
    frames(0.2f);
    exec(1);
    EXPECT_EQ(shown(), 4);
    // The first run is now 0.6 seconds old and past its 0.5, the second only 0.4. Two of the four
    // copies must therefore be left.
    frames(0.4f);
    EXPECT_EQ(shown(), 2);
    shots->abortShotEvent(unit, false, 0, 0);
    frames(0.3f);
    EXPECT_EQ(shown(), 0);
}

// A bullet that goes back to its pool takes with it what its shot holds.
TEST_F(HeldEffects, EndWithTheBulletThatReleasedThem) {
    setTable("playerBulletParameter", R"({"pbullet_test": {"effectId": "eff1_ball_ours", "eventType": 10,
                                          "eventBulletId": "pshot_test_2"}})");
    loadEffects({{"1_1", R"("eventType": 2, "effectId": "pbullet_test", "nodes": ["root"], "poolSize": 1)"},
                 {"2_1", R"("eventType": 1, "effectId": "eff1_muzzle", "nodes": ["root"], "chargeTime": 5)"}});
    auto* bullet = engine::Object::create("Bullet")->add<BulletBase>();
    shots->execEvShotEvent(unit, "pshot_test_2", bullet);
    EXPECT_EQ(shown(), 1);
    // The effect would last 5 seconds and no frame runs before the next count, so only the abort
    // can have ended it.
    shots->abortEvShotRoutine(bullet->evShotId);
    EXPECT_EQ(shown(), 0);
}

// --- another weapon for a while

TEST_F(BulletsOfShots, OfAnotherWeaponTakeTheirPlaceForAWhile) {
    load({{"1_1", gun + R"("count": 1)"},
          {"8_1", gun + R"("count": 1, "chargeTime": 0.5)"},
          {"1_1_1", gun + R"("count": 5, "angle": 10, "axisType": 3)"}}); // of "pshot_test_1"
    PlayerActionCtrl* action = unit->ActionCtrl();
    action->requestSpAltShot(); // there is none yet
    EXPECT_FALSE(shots->IsExecSpAltShot());
    // Asks for the other weapon's bullets, hence the pools are built again below before it can
    // fire.
    action->setupSpShotEvents("pshot_test_1");
    bullets->fixRequestCreatePool();
    bullets->executeCreatePool();
    frames(0.2f);
    EXPECT_GT(shots->getStandardShotRange(1, true), 0);

    // Set on her own weapon first, to show that the other one reports 0 all the same.
    shots->setCommandVariation(unit, ShotCommandCategory::Shot, 1);
    EXPECT_FALSE(shots->getCommandVariation(1) == 0);
    action->requestSpAltShot();
    EXPECT_TRUE(shots->IsExecSpAltShot());
    EXPECT_EQ(shots->getCommandVariation(1), 0); // only her own weapon has others
    exec(1);
    EXPECT_EQ(angles(), "-20 -10 0 10 20 ");
    bullets->freeAll();
    action->finishSpAltShot();
    // The variation chosen above still holds for her own weapon, whose plain row is the one for 0.
    shots->setCommandVariation(unit, ShotCommandCategory::Shot, 0);
    exec(1);
    EXPECT_EQ(angles(), "0 ");
}

// --- while a charge is held

class ChargedShots : public BulletsOfShots {
protected:
    // The given fields follow the charge time in the row, so they must not be empty. The enemy is
    // added but not aimed at; tests that need a lock call aim.
    void charge(const std::string& event) {
        load({{"8_1", gun + R"("chargeTime": 0.5, )" + event}});
        enemy = addEnemy({0, 0, 10});
    }
    void aim() { unit->LockCtrl()->setLockTarget(enemy->getTargetBaseFirst(), true); }
    // The first 0.6 seconds cover the charge time of 0.5, so the seconds given are spent with a
    // full charge.
    void hold(float seconds) {
        unit->ChargeCtrl()->chargeStart();
        frames(0.6f);
        frames(seconds);
    }
    // Null until charge has run, so aim must come after it.
    UnitBase* enemy = nullptr;
};

TEST_F(ChargedShots, FireAsLongAsTheyAreHeld) {
    // Sixty bullets would take six seconds. If the firing stops within this test, it is because
    // the charge was let go.
    charge(R"("shotType": 2, "count": 60, "interval": 0.1)");
    aim();
    hold(0.3f);
    EXPECT_TRUE(shots->ExecuteGatling());
    const size_t before = flying().size();
    EXPECT_GE(before, 2);
    unit->ChargeCtrl()->requestChargeKeep();
    frames(0.05f);
    EXPECT_FALSE(shots->ExecuteGatling());
    frames(0.1f);
    // One bullet may already have been on its way when the charge was let go, but no more than
    // that.
    EXPECT_LE(flying().size(), before + 1);
    EXPECT_EQ(unit->ChargeCtrl()->getChargeState(), ChargeState::None);
    EXPECT_TRUE(unit->ActionCtrl()->checkAttackState(PlayerAttackState::None));
}

TEST_F(ChargedShots, GlowAtTheirMuzzle) {
    charge(R"("count": 1)");
    // Loads the common effects, which charge doesn't ask for. The charge control is set up only
    // after the frames that follow.
    EffectManager::Instance()->setup();
    frames(0.5f);
    unit->ChargeCtrl()->setup();
    unit->ActionCtrl()->reset(false);       // ready to shoot
    for (int time = 0; time < 10; ++time) { // more often than there are copies
        unit->ChargeCtrl()->chargeStart();
        // At 0.2 the charge still grows and shows its first effect. Half a second later it has
        // passed 0.5, and the full one must have taken its place, not joined it.
        frames(0.2f);
        EXPECT_EQ(shown("eff1_0037_01"), 1);
        frames(0.5f);
        EXPECT_EQ(shown("eff1_0037_01"), 0);
        EXPECT_EQ(shown("eff1_0041_01"), 1);
        unit->ChargeCtrl()->requestChargeReset();
        frames(0.1f);
        EXPECT_EQ(shown("eff1_0041_01"), 0);
        EXPECT_GE(shown("eff1_0039_01"), 1); // a last spark
    }
}

TEST_F(ChargedShots, AddBulletsWhileTheyAreHeld) {
    charge(R"("shotType": 4, "count": 2, "extra": [3, 0.1])");
    hold(1);
    EXPECT_EQ(shots->getAddBulletCount(), 3);
    exec(8);
    // The row's own two and the three added while holding make five.
    EXPECT_EQ(flying().size(), 5);
}

}
