/*
 * Drives the battle's unit registry through the Field fixture: units are added, frames are run,
 * and the registry's lists and counts are read back. The Registry tests cover removal, the order
 * of players, static switches and requests for things that don't exist. The Change fixture sets up
 * a player locked onto an enemy and another in reserve, and its tests follow the swap between
 * them. Removals and player changes take effect while frames run, so the lengths passed to
 * frames() are part of what is checked.
 */
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/units/TargetBase.h"
#include "engine/Transform.h"
#include "tests/Errors.h"
#include "tests/battle/Field.h"
#include "user/Unit.h"

using engine::Vector3;

namespace {

class Registry : public Field {};

TEST_F(Registry, TakesUnitsAwayInItsOwnUpdateOnly) {
    engine::Ref<UnitBase> first = addEnemy(), second = addEnemy();
    frames(0.1f);
    first->isAlive = false;
    units->removeUnit(first);
    // Asking twice for the same unit must count once: after the next frame one enemy is gone, not
    // two.
    units->removeUnit(first);
    EXPECT_EQ(units->getEnemyListCount(), 2);
    EXPECT_EQ(units->EnemyTargetCount(), 2);
    frames(0.1f);
    EXPECT_EQ(units->getEnemyListCount(), 1);
    EXPECT_EQ(units->EnemyTargetCount(), 1);
    // A Ref turns false when its object is destroyed, so removal also destroys the unit, and only
    // the one asked for.
    EXPECT_FALSE(first);
    EXPECT_TRUE(second);

    UnitBase* player = addPlayer(0);
    units->removeUnitList(UnitType::Player); // players stay
    units->removeUnitList(UnitType::Enemy);
    frames(0.1f);
    EXPECT_FALSE(second);
    EXPECT_EQ(units->getPlayer(0), player);
    EXPECT_EQ(units->getList(UnitType::Gimmick).size(), 1u); // gives the players
}

TEST_F(Registry, KnowsWhoIsNext) {
    EXPECT_TRUE(units->isAllDeadPlayerUnit());
    EXPECT_EQ(units->getNextAlivePlayerIndex(), -1);
    UnitBase* third = addPlayer(2);
    UnitBase* second = addPlayer(1);
    addPlayer(0)->MainCtrl()->Supporter = true;
    // Slot 0 holds a supporter, who is passed over, so the answer is 1. Slot 2 was filled earlier,
    // but the slot decides, not the order of adding.
    EXPECT_EQ(units->getNextAlivePlayerIndex(), 1);
    EXPECT_EQ(units->getPlayerSortList().front(), units->getPlayer(0));
    EXPECT_EQ(units->getAlivePlayerNum(false), 3);
    EXPECT_EQ(units->getAlivePlayerNum(true), 2);
    second->isAlive = third->isAlive = false;
    EXPECT_TRUE(units->isAllDeadPlayerUnit()); // a supporter doesn't count
    EXPECT_THROW(units->addUnitBase(UnitType::Player, second), std::invalid_argument);
    EXPECT_THROW(units->addUnitBase(UnitType::Player, second, 2), std::invalid_argument);
}

TEST_F(Registry, ForgetsSwitchesOfTheBattleBefore) {
    // Both are static and outlive the manager, so the new one has to clear them, or the next
    // battle would begin paused.
    UnitManager::enemyPause_g = UnitManager::enemyAttackDisable_g = true;
    engine::destroyNow(units->object());
    units = engine::Object::create("Units")->add<UnitManager>();
    EXPECT_FALSE(UnitManager::enemyPause_g);
    EXPECT_FALSE(UnitManager::enemyAttackDisable_g);
}

// Whoever waits for something goes on when it can't come.
TEST_F(Registry, AnswersForWhatIsMissing) {
    expectError("there is no PlayerBase");
    // An optional pointer tells a callback with null from no callback at all: an empty optional
    // isn't equal to nullptr.
    std::optional<UnitBase*> made;
    units->generatePlayer({.playerSetting = std::make_shared<UserData::Unit>(), .objId = "p_0_0"},
                          [&](UnitBase* unit) { made = unit; });
    expectError("there is no lgc_nowhere");
    expectError("there is no act_nowhere");
    auto never = [](auto*) { ADD_FAILURE(); };
    EXPECT_EQ(units->getLogicPerson("lgc_nowhere", never), nullptr);
    EXPECT_EQ(units->getUnitAction("act_nowhere", never), nullptr);
    frames(0.5f);
    EXPECT_EQ(made, nullptr);
    EXPECT_FALSE(units->isLoadingLogicOrAction());
}

// Position and lock are given to the first player alone, so that a test can tell whether the
// second takes them over.
struct Change : Field {
    Change() {
        first = addPlayer(0, {1, 2, 3});
        second = addPlayer(1);
        second->MainCtrl()->Reserve = true;
        target = addEnemy({0, 0, 20})->getTargetBaseFirst();
        frames(0.1f);
        first->LockCtrl()->setLockTarget(target, true);
        frames(0.1f);
    }
    UnitBase *first, *second;
    TargetBase* target;
};

TEST_F(Change, IsDoneAtOnceAndWaitedForAfterwards) {
    units->requestChangePlayer(9, false); // nobody
    EXPECT_FALSE(units->isExecChangePlayer());
    units->requestChangePlayer(1, false);
    // Asked for while the first change runs, this one has no effect: afterwards second still plays
    // and first is in reserve.
    units->requestChangePlayer(0, false); // one after the other
    frames(0.05f);
    EXPECT_TRUE(units->isCurrentPlayer(second));
    EXPECT_NEAR((second->transform()->position() - Vector3(1, 2, 3)).length(), 0, 0.01f);
    EXPECT_EQ(second->LockCtrl()->getLockTarget(), target);
    EXPECT_TRUE(second->MainCtrl()->isExecuteCharaChange());
    EXPECT_FALSE(second->MainCtrl()->enableCharaChange());
    frames(2.1f);
    EXPECT_FALSE(units->isExecChangePlayer());
    EXPECT_TRUE(first->MainCtrl()->Reserve);
    EXPECT_FALSE(second->MainCtrl()->isExecuteCharaChange());
    // The change itself ends after about two seconds, but the next one is allowed only after a
    // further wait.
    frames(3);
    EXPECT_TRUE(second->MainCtrl()->enableCharaChange());
}

TEST_F(Change, FollowsADeath) {
    // With this set, the death alone starts the change; nobody calls requestChangePlayer here.
    units->isCheckAlivePlayer = true;
    first->isAlive = false;
    frames(0.1f);
    EXPECT_TRUE(units->isExecChangePlayer());
    EXPECT_TRUE(units->isCurrentPlayer(first));
    frames(2.5f);
    EXPECT_TRUE(units->isCurrentPlayer(second));
    EXPECT_FALSE(units->isExecChangePlayer());
}

TEST_F(Change, CanBeCutShort) {
    units->requestChangePlayer(1, true);
    frames(0.05f);
    EXPECT_TRUE(units->isCurrentPlayer(first)); // a death is waited for
    // Finishes the waiting change inside this call, so the checks below need no frame.
    units->instantlyChangePlayer();
    EXPECT_TRUE(units->isCurrentPlayer(second));
    EXPECT_FALSE(units->isExecChangePlayer());
    EXPECT_TRUE(first->MainCtrl()->Reserve);
    EXPECT_LT(second->MainCtrl()->charaChangeWaitSec(), 0.1f);
}

}
