/*
 * Checks a manager that makes radars ahead of time and lends them to units. The fixture holds one
 * manager; the first test makes a further one for each case, since readiness is reached only once.
 * The tests play frames and then look at the radars.
 */
#include "battle/enemies/RadarManager.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/enemies/Radar.h"
#include "engine/Transform.h"
#include "engine/physics/SphereCollider.h"
#include "tests/battle/enemies/EnemyField.h"
#include <gtest/gtest.h>

namespace {

struct Radars : testing::Test, EnemyField {
    RadarManager* radars = engine::Object::create("Radars")->add<RadarManager>();
};

// Areas begin only when it is ready, also where nobody wants any radars, or who wanted them has left.
TEST_F(Radars, AreReadyOnceTheyAreMade) {
    struct {
        int count, frames;
    } cases[] = {{0, 0}, {3, 3}};
    for (auto [count, frames] : cases) {
        auto* manager = engine::Object::create("Radars")->add<RadarManager>();
        bool isTold = false;
        manager->prewarmAsObservable(count).subscribe([&](engine::Unit) { isTold = true; });
        // The time played, multiplied by Rate, gives frames: three radars may take 2 to 4 of them,
        // none at most 1.
        EXPECT_NEAR(playUntil([&] { return manager->IsReady(); }, 1) * Rate, frames, 1.1) << count;
        world.frame();
        EXPECT_TRUE(isTold);
        EXPECT_GE(manager->Capacity(), count);
        manager->prewarmAsObservable(count); // for the next area
        EXPECT_TRUE(manager->IsReady());
    }
    // The listener leaves at once, yet the making must go on to its end.
    radars->prewarmAsObservable(2).subscribe([](engine::Unit) {}).dispose();
    EXPECT_LT(playUntil([&] { return radars->IsReady(); }, 1), 0.2);
    // The same count again was accepted above; 5 after 2 throws.
    EXPECT_THROW(radars->prewarmAsObservable(5), std::runtime_error);
}

TEST_F(Radars, FollowTheirUnitAndGoBackWithIt) {
    UnitBase* unit = makeTarget({1, 2, 3});
    // A radar belongs to a unit and a radius together, so 30 and 10 give two of them.
    const engine::Ref<Radar> wide = radars->getOrAlloc(unit, 30), narrow = radars->getOrAlloc(unit, 10);
    EXPECT_NE(wide, narrow);
    EXPECT_EQ(radars->getOrAlloc(unit, 30), wide);
    EXPECT_EQ(wide->get<engine::SphereCollider>()->radius(), 30);
    auto* bullet = engine::Object::create("Bullet")->add<BulletBase>();
    AdditionalInfo info(wide, {});
    EXPECT_FALSE(wide->hit(bullet, info)) << "it flies on";
    EXPECT_EQ(wide->InsideBullets().size(), 1u);
    world.frame();
    EXPECT_TRUE(wide->InsideBullets().empty());
    EXPECT_EQ(wide->transform()->position(), engine::Vector3(1, 2, 3));
    // Taken before the unit goes: an equal capacity afterwards shows that the radar was kept,
    // merely switched off.
    const int capacity = radars->Capacity();
    engine::destroyNow(unit->object());
    world.frame();
    EXPECT_FALSE(wide->object()->isActive());
    EXPECT_EQ(radars->Capacity(), capacity);
}

}
