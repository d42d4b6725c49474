// A character who plays by herself, with the logic of the sample world.
#include "battle/enemies/MirelActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"
#include "engine/files/Bundle.h"
#include "tests/battle/enemies/EnemyField.h"
#include <gmock/gmock.h>
#include <set>

namespace {

// Takes its assets from the sample world, unlike the tests that write their own.
struct Supporter : testing::Test, EnemyField {};

TEST_F(Supporter, ComesNearFiresAndStrikes) {
    // The logic and every action it may choose have to be there before load.
    for (const char* name : {"balance", "act_mirel_near", "act_mirel_shoot", "act_mirel_strike", "act_mirel_skill_arm",
                             "act_mirel_skill_leg", "act_mirel_special"})
        writeSample(name);
    load();
    UnitBase* enemy = makeEnemy(params(EnemyParams::Type::LZako), {.position = {0, 0, 40}});
    // Makes the enemy known as a target, which the lock below needs.
    manager->addTargetBase(UnitType::Enemy, enemy->getTargetBase());

    auto* object = engine::instantiate(engine::Resources::load<engine::Object>("PlayerBase").get());
    auto* unit = object->get<UnitBase>();
    unit->setBattleParam(std::make_shared<UnitBattleParam>());
    // Set before calcFixedParams, so that the derived values can take it into account.
    unit->getBattleParam()->baseMoveSpeed = 100;
    unit->getBattleParam()->calcFixedParams();
    unit->resetHitPoint();
    manager->addUnitBase(UnitType::Player, unit, 0);
    unit->MainCtrl()->setSupporter("balance", -1, {});
    unit->MainCtrl()->startupSetting();
    unit->MainCtrl()->enableAIRegulation(true);

    // Puts her at the given distance from the enemy at z = 40, so 50 means z = -10, and collects
    // the names of the actions seen until the time is up. A set keeps each name once and no order.
    const auto actionAt = [&](float distance, double seconds = 6) {
        unit->transform()->setPosition({0, 0, 40 - distance});
        std::set<std::string> played;
        // The condition never holds; it serves as a hook that runs before every frame, and the
        // limit ends the loop.
        playUntil(
            [&] {
                // Locked anew each frame, so she can't lose the enemy in between.
                unit->LockCtrl()->setLockTarget(enemy->getTargetBaseFirst(), true);
                // There may be no action at the moment.
                if (const UnitActionData* action = unit->MainCtrl()->ActionCtrl()->Action())
                    played.insert(action->name());
                return false;
            },
            seconds);
        return played;
    };
    EXPECT_THAT(actionAt(50), testing::ElementsAre("act_mirel_near"));
    EXPECT_GT(unit->MoveCtrl()->getMoveForce(), 0);
    // The result is thrown away: it may still hold the approach, and the next call wants shooting
    // alone.
    actionAt(20); // she ends what she had begun
    EXPECT_THAT(actionAt(20), testing::ElementsAre("act_mirel_shoot"));
    // Close up other actions may play too, so it is enough that the strike occurs within 30 s.
    EXPECT_THAT(actionAt(3, 30), testing::Contains("act_mirel_strike"));
}

}
