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
    void load(const Rows& events) {
        give(events);
        bullets->fixRequestCreatePool();
        bullets->executeCreatePool();
        for (int i = 0; i < 600 && !bullets->isLoadRequestComplete(); ++i) world.frame();
        ASSERT_TRUE(bullets->isLoadRequestComplete());
    }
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
            text += std::to_string(std::lround(std::atan2(way.x, way.z) * 180 / M_PI)) + " ";
        }
        return text;
    }
    BulletManager* bullets;
};

const std::string gun = R"("eventType": 2, "effectId": "pbullet_gun", "nodes": ["root"], "poolSize": 8, )";

TEST_F(BulletsOfShots, LeaveTogetherInAFan) {
    load({{"1_1", gun + R"("count": 5, "angle": 10, "axisType": 3)"}});
    exec(1);
    EXPECT_EQ(log, ".");
    EXPECT_EQ(angles(), "-20 -10 0 10 20 ");
}

TEST_F(BulletsOfShots, LeaveOneAfterTheOther) {
    load({{"1_1", gun + R"("count": 3, "interval": 0.1, "eventTiming": 0.1)"}});
    exec(1);
    std::string counts;
    frames(0.05f);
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
        shots->Xorshift().Seed(seed);
        exec(1);
        for (const BulletBase* bullet : flying()) {
            ways.push_back(bullet->getDirection());
            ways.push_back(bullet->getPosition());
        }
        bullets->freeAll();
        return ways;
    };
    const auto first = fire(7);
    ASSERT_EQ(first.size(), 8);
    EXPECT_NE(first[2], first[4]);
    EXPECT_EQ(fire(7), first);
    EXPECT_NE(fire(8), first);
}

TEST_F(BulletsOfShots, AreAimedWithinTheirLimit) {
    load({{"1_1", gun + R"("count": 1, "owLimitAngle": -1)"}, {"2_1", gun + R"("count": 1, "owLimitAngle": 0)"}});
    UnitBase* enemy = addEnemy({2, 0, 20});
    unit->LockCtrl()->setLockTarget(enemy->getTargetBaseFirst(), true);
    exec(1);
    const auto aimed = angles();
    bullets->freeAll();
    exec(2);
    EXPECT_EQ(aimed + angles(), "6 0 ");
}

// A bullet without a template, an event of an unknown kind, and bullets whose shots release them again.
TEST_F(BulletsOfShots, LetACommandEndWhereTheirDataIsBad) {
    setTable("playerBulletParameter", R"({"pbullet_ring": {"effectId": "eff1_ball_ours", "eventType": 10,
                                          "eventBulletId": "pshot_test_2"}})");
    load({{"1_1", R"("eventType": 2, "effectId": "pbullet_none", "nodes": ["root"], "count": 1)"},
          {"2_1", R"("eventType": 2, "effectId": "pbullet_ring", "nodes": ["root"], "poolSize": 1)"},
          {"3_1", R"("eventType": 55)"},
          {"4_1", R"("eventType": 3, "effectId": "eff1_none")"}});
    exec(1);
    EXPECT_EQ(log, ".");
    exec(3);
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
    EXPECT_EQ(bullet->evShotId, 1);
    EXPECT_TRUE(shots->isActiveEvShot(1));
    frames(0.4f);
    EXPECT_FALSE(shots->isActiveEvShot(1));
    for (int i = 0; i < 255; ++i) shots->execEvShotEvent(unit, "pshot_test_2", bullet);
    EXPECT_EQ(bullet->evShotId, 1);
    shots->abortEvShotRoutine(1);
    EXPECT_FALSE(shots->isActiveEvShot(1));
    unit->object()->setActive(false); // all others end with her, and report nothing
    EXPECT_FALSE(shots->isActiveEvShot(2));
}

// --- while a charge is held

class ChargedShots : public BulletsOfShots {
protected:
    void charge(const std::string& event) {
        load({{"8_1", gun + R"("chargeTime": 0.5, )" + event}});
        enemy = addEnemy({0, 0, 10});
    }
    void aim() { unit->LockCtrl()->setLockTarget(enemy->getTargetBaseFirst(), true); }
    void hold(float seconds) {
        unit->ChargeCtrl()->chargeStart();
        frames(0.6f);
        frames(seconds);
    }
    UnitBase* enemy = nullptr;
};

TEST_F(ChargedShots, FireAsLongAsTheyAreHeld) {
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
    EXPECT_LE(flying().size(), before + 1);
    EXPECT_EQ(unit->ChargeCtrl()->getChargeState(), ChargeState::None);
    EXPECT_TRUE(unit->ActionCtrl()->checkAttackState(PlayerAttackState::None));
}

TEST_F(ChargedShots, AddBulletsWhileTheyAreHeld) {
    charge(R"("shotType": 4, "count": 2, "extra": [3, 0.1])");
    hold(1);
    EXPECT_EQ(shots->getAddBulletCount(), 3);
    exec(8);
    EXPECT_EQ(flying().size(), 5);
}

}
