/*
 * Follows a supporter who is called in beside the current player, stays for a time and leaves. The
 * fixture sets up a player, a second unit as the supporter and the controller that brings her in.
 * The tests then read getSupportInfo() for her state, the time left, the cooling and the calls
 * that remain.
 */
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "engine/Transform.h"
#include "tests/battle/Field.h"

using engine::Vector3;

namespace {

struct Support : Field {
    Support() {
        player = addPlayer(0, {5, 0, 0});
        // Facing +x, her right side is -z, so a wrong mix of local and world space shows in the
        // expected position.
        player->transform()->setAngles({0, 90, 0});
        unit = addPlayer(1);
        unit->MainCtrl()->setSupporter("", 2, {});
        engine::destroyNow(unit->AvatarCtrl()); // who has no figure needs no motion to come and go
        support.setup(unit, {.activeTime = 2, .coolTime = 10, .pos = {1, 0, 0}});
        world.frame();
    }
    void run(float seconds) {
        for (int i = 0; i < int(seconds * 60 + 0.5f); i++) {
            world.frame();
            // The controller is a plain member and not part of the world, so its time passes by
            // this call alone.
            support.update();
        }
    }
    UnitBase *player, *unit;
    UnitSupportCtrl support;
};

TEST_F(Support, ComesBesideTheCurrentPlayerAndLeavesAfterHerTime) {
    EXPECT_FALSE(UnitManager::isEnemyTarget(unit));
    TargetBase* target = addEnemy({5, 0, 30})->getTargetBaseFirst();
    player->LockCtrl()->setLockTarget(target, true);
    EXPECT_EQ(support.getSupportInfo().coolRatio, 1); // the first call needs no waiting

    support.startResidentSupport();
    // The offset (1, 0, 0) is turned with the player: (5, 0, 0) and one to her right give (5, 0,
    // -1).
    EXPECT_EQ(unit->transform()->position(), Vector3(5, 0, -1)); // to her right
    // She takes over the target that the player has locked.
    EXPECT_EQ(unit->LockCtrl()->getLockTarget(), target);
    run(1);
    EXPECT_TRUE(support.IsActivePhase());
    EXPECT_NEAR(support.getSupportInfo().activeRestTime, 1, 0.05f);
    EXPECT_FALSE(unit->EnableDead());
    // 2.1 s in all, past the activeTime of 2. Cooling then begins at 0, unlike before the first
    // call.
    run(1.1f);
    EXPECT_EQ(support.getSupportInfo().state, SupportState::Ready);
    EXPECT_EQ(support.getSupportInfo().coolRatio, 0);
}

TEST_F(Support, IsReadyAgainInTheNextArea) {
    support.startResidentSupport();
    run(0.5f);
    // Aborted this way she need not cool down: the ratio is 1, where a visit that ran its course
    // leaves 0.
    support.abort(true);
    run(0.1f);
    EXPECT_EQ(support.getSupportInfo().state, SupportState::Ready);
    EXPECT_EQ(support.getSupportInfo().coolRatio, 1);
}

TEST_F(Support, ComesAsOftenAsAllowedAndAgainAfterARetry) {
    // Replaces the limits of the fixture; the second value is the number of calls.
    support.setup(2, 1);
    const auto call = [&] {
        support.start();
        return support.getSupportInfo().execLimit;
    };
    EXPECT_EQ(support.getSupportInfo().execLimit, 1);
    EXPECT_EQ(call(), 0);
    // A call with none left changes nothing: the count stays at 0 and does not go negative, where
    // -1 would mean no limit.
    EXPECT_EQ(call(), 0);
    support.forceAbort();
    EXPECT_EQ(support.getSupportInfo().execLimit, 1);
}

TEST_F(Support, StaysWhereHerTimeHasNoEnd) {
    support.setup(-1, -1);
    support.startResidentSupport();
    // Well beyond the 2 s of the fixture; without an end the ratio stays at 1 instead of running
    // down.
    run(5);
    EXPECT_TRUE(support.IsActivePhase());
    EXPECT_EQ(support.getSupportInfo().activeRatio, 1);
}

}
