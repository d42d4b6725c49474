/*
 * Tests how a player moves: steps aside, exhaustion, dashes, the border of the field and its
 * floor. The fixture gives the same settings to the move and the main controller, because moving
 * spends the stamina that the main controller keeps. Most expected times and forces follow from
 * those settings, so changing one of them changes the results below.
 */
#include "battle/BattleDivisionSetting.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "engine/Transform.h"
#include "engine/physics/SphereCollider.h"
#include "tests/battle/Field.h"

using engine::Vector3;

namespace {

struct Moves : Field {
    Moves() {
        unit = addPlayer(0);
        unit->setBodyCollider(unit->transform(), 0.5f);
        const BattleDivisionSetting light{.accelRatio = 0.25f,
                                          .decelRatio = 0.25f,
                                          .dashStaminaSec = 4,
                                          .dashForceMax = 2,
                                          .dashStartForceMax = 2.5f,
                                          .dashStartSec = 0.2f,
                                          .staminaRecoverSec = 3,
                                          .staminaRecoverWait = 0.5f,
                                          .legTypeId = 1};
        unit->MoveCtrl()->setupDivisionSetting(light, 1, 1, 0);
        unit->MainCtrl()->setupDivisionSetting(light);
        frames(0.2f);
    }
    UnitBase* unit;
};

TEST_F(Moves, StepAsideUnhurt) {
    ASSERT_TRUE(unit->MoveCtrl()->requestStepMove({-1, 0, 0}));
    EXPECT_NEAR(unit->MainCtrl()->getStaminaRatio(), 0.8f, 0.001f);
    EXPECT_EQ(unit->MoveCtrl()->getStepDirection(), StepDirection::Left);
    // The collider is off at 0.15 s, so hits pass through her. It is back by 0.35 s, and by 0.45 s
    // the step is over.
    frames(0.15f);
    EXPECT_TRUE(unit->MoveCtrl()->isStep());
    EXPECT_FALSE(unit->BodyCollider()->isEnabled());
    frames(0.2f);
    EXPECT_TRUE(unit->BodyCollider()->isEnabled());
    frames(0.1f);
    EXPECT_FALSE(unit->MoveCtrl()->isStep());
    EXPECT_NEAR(unit->transform()->position().x, -3.6f, 0.1f);
    EXPECT_NEAR(unit->transform()->position().z, 0, 0.01f);

    // A step takes a fifth of the stamina; after this the rest is not enough for another.
    unit->MainCtrl()->useStamina(75, 0);
    EXPECT_FALSE(unit->MoveCtrl()->requestStepMove({-1, 0, 0})); // too tired
}

// Without stamina she creeps for a while, and recovers.
TEST_F(Moves, TireHer) {
    UnitMainCtrl& main = *unit->MainCtrl();
    // Far more than she has: stamina stops at 0 instead of going below, and she overheats.
    main.useStamina(1000, 0);
    EXPECT_TRUE(main.OverHeat);
    EXPECT_EQ(main.getStamina(), 0);
    unit->MoveCtrl()->requestMove({0, 0, 1}, 1);
    frames(1);
    EXPECT_FLOAT_EQ(unit->MoveCtrl()->getMoveForce(), main.OverheatSpeedRatio());
    unit->MoveCtrl()->finishMove();
    // 4.9 s after the exhaustion there is still nothing. By 8.2 s she is full again, which is a
    // wait of about 5 s and then the 3 s of staminaRecoverSec.
    frames(3.9f);
    EXPECT_EQ(main.getStamina(), 0);
    frames(0.2f + 3.1f);
    EXPECT_FALSE(main.OverHeat);
    EXPECT_EQ(main.getStaminaRatio(), 1);
}

TEST_F(Moves, DashAtATargetOnly) {
    UnitMoveCtrl& move = *unit->MoveCtrl();
    // Asks for the move anew in every frame, as held input would.
    auto run = [&](float seconds) {
        for (int i = 0; i < int(seconds * 60); i++) {
            move.requestMove({0, 0, 1}, 1);
            world.frame();
        }
    };
    run(1);
    EXPECT_FALSE(move.isDash());
    EXPECT_EQ(unit->MainCtrl()->getStaminaRatio(), 1);
    unit->LockCtrl()->setLockTarget(addEnemy({0, 0, 30})->getTargetBaseFirst(), true);
    run(0.1f);
    EXPECT_TRUE(move.isDash());
    // 3.9 s of dashing in all, just under the 4 s of dashStaminaSec: the force has settled at
    // dashForceMax, and a little stamina is left. Another 0.3 s uses it up, which ends the dash
    // and overheats her.
    run(3.8f);
    EXPECT_NEAR(move.getMoveForce(), 2, 0.01f);
    EXPECT_GT(unit->MainCtrl()->getStamina(), 0);
    run(0.3f);
    EXPECT_FALSE(move.isDash());
    EXPECT_TRUE(unit->MainCtrl()->OverHeat);
}

TEST_F(Moves, EndAtTheBorder) {
    struct {
        Vector3 wanted, allowed;
        bool isTooFar, isTooHigh;
    } cases[] = {{{30, 5, 0}, {30, 5, 0}, false, false},
                 {{60, 5, 0}, {50, 5, 0}, true, false},
                 {{0, 30, -70}, {0, 10, -50}, true, true}};
    // The radius of 50 and the height of 10 are limits of their own with a flag each. For (0, 30,
    // -70) both apply, giving (0, 10, -50); a point within them comes back unchanged.
    for (auto& [wanted, allowed, isTooFar, isTooHigh] : cases) {
        bool failedRadius = false, failedHeight = false;
        const Vector3 at = UnitMoveCtrl::clampMoveLimitPosition(wanted, failedRadius, failedHeight);
        EXPECT_NEAR((at - allowed).length(), 0, 0.001f) << at.x << ' ' << at.y << ' ' << at.z;
        EXPECT_EQ(failedRadius, isTooFar);
        EXPECT_EQ(failedHeight, isTooHigh);
    }
    EXPECT_FLOAT_EQ(UnitMoveCtrl::calcFieldOverMoveRatio({60, 0, 0}, true, 0), 0.01f); // no constant, no way out
}

// Who runs away from a target that flies would sink.
TEST_F(Moves, StayAboveTheGround) {
    unit->transform()->setPosition({0, -3, 0});
    frames(0.1f);
    // Nothing lifts her from -3 yet, so the later rise to -0.4 is the work of MovableFloor.
    EXPECT_FLOAT_EQ(unit->transform()->position().y, -3);
    UnitManager::Instance()->MovableFloor = -0.4f;
    frames(0.1f);
    EXPECT_FLOAT_EQ(unit->transform()->position().y, -0.4f);
}

}
