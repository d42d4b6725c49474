/*
 * Runs areas and waves in a small battle world, from entering an area to clearing or losing it.
 * The world, the units and the managers come from BattleField. A test calls begin first, then
 * usually enter, which sets an area up and waits until it is ready; playUntil runs frames while
 * other threads load. Errors that a test provokes are announced with expectError before the step
 * that causes them.
 */
#include "avatar/TemplateSkinMeshs.h"
#include "battle/BattleLogManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/LoadTemplate.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/skills/JustCounts.h"
#include "battle/skills/SkillTrigger.h"
#include "battle/skills/SkillTriggerType.h"
#include "battle/units/BattleParamEn.h"
#include "engine/physics/SphereCollider.h"
#include "tests/Errors.h"
#include "tests/battle/BattleField.h"
#include <chrono>
#include <thread>

namespace {

class Areas : public BattleField {
protected:
    UnitBase* addBody(const std::string& group, int member) { // with a row, so that its defeat counts
        UnitBase* unit = addTo(group, member);
        engine::Object* model = engine::Object::create("Model");
        model->add<engine::SphereCollider>();
        engine::Object::create("ene_mesh", model->transform());
        model->add<Common::Avatar::TemplateSkinMeshs>();
        auto params = std::make_shared<EnemyParams>();
        params->enemyId = "enemy_001";
        params->param = std::make_shared<BattleParamEn>();
        // A failed EXPECT doesn't stop anything: the unit is returned all the same, and the test
        // goes on, marked as failed.
        EXPECT_TRUE(unit->EnemyBase()->Setup({.model = model, .params = params, .group = group}));
        return unit;
    }
    // As the battle enters it. One can do without a map and without weather.
    void enter(const char* script = "") {
        areaInfo.areaNum = 1;
        areaInfo.mapFileName = "stg1_nowhere";
        areaInfo.weather = "weather_nowhere";
        areaInfo.scriptFileName = script;
        // Both errors must be announced before setup, as loading may report them from then on.
        expectError("no template stg1_nowhere");
        expectError("no template weather_nowhere");
        area->setup(&areaInfo);
        playUntil([&] { return area->IsReady(); });
    }
    void playUntil(const std::function<bool()>& isOver) { // other threads load, however busy the machine is
        const auto begin = std::chrono::steady_clock::now();
        // The limit is real time and not a number of frames, since frames may pass quickly while a
        // loader is still busy. It ends the wait if the condition never comes true.
        while (!isOver() && std::chrono::steady_clock::now() - begin < std::chrono::seconds(30)) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            world.frame();
        }
        // ASSERT leaves only this helper: the calling test is marked as failed but goes on after
        // the call.
        ASSERT_TRUE(isOver());
    }
};

// One with an animation for its end is reported when that begins, and when it has gone.
TEST_F(Areas, CountWhoFallsOnce) {
    expectError("no act_cmn_disappear"); // nobody here plays actions
    begin({R"({"1": {"condition": "waitStartSignal", "upperLevel": -1}})"});
    UnitBase *first = addBody("1", 1), *second = addBody("1", 2);
    UnitBase* player = addPlayer(0);
    beginArea(1);
    // Two defeats are needed before the battle counts as cleared, so one enemy reported twice must
    // not be enough.
    rules->setDestroyTarget(true, "all", 2);
    const auto fall = [&](UnitBase* unit) {
        waves->sendDefeat({.groupId = "1", .unit = unit, .mode = EnemyDestroyMode::Normal, .perpetrator = player});
    };
    // The same unit is reported twice, yet the player's total and the log, which is asked by the
    // hash of the enemy's id, must both show one defeat.
    fall(first);
    fall(first);
    EXPECT_EQ(player->TotalDefeatCount(), 1);
    EXPECT_EQ(battle->LogMan()->PlayerLog().getEnemyDefeatCount(base::hashName("enemy_001")), 1);
    // The world runs on a little before the check, so that a battle cleared too early would show.
    frames(0.1f);
    EXPECT_FALSE(waves->IsClearedBattle());
    fall(second);
    EXPECT_EQ(player->TotalDefeatCount(), 2);
    frames(0.1f);
    EXPECT_TRUE(waves->IsClearedBattle());
}

TEST_F(Areas, CountBothHumanoidsWhoComeTogether) {
    expectError("no act_cmn_disappear");
    begin({"{}"});
    UnitBase* both[] = {addBody("1", 1), addBody("1", 2)};
    WaveGroup group("1", {});
    for (UnitBase* unit : both) {
        unit->EnemyBase()->enemyParams()->type = EnemyParams::Type::Humanoid;
        group.add(unit);
    }
    // The group is told that it is complete before anyone leaves. With one of the two gone it must
    // not count as removed; with both gone it is removed and destroyed.
    group.onCreatedAll();
    EXPECT_TRUE(group.remove(both[0], EnemyDestroyMode::Normal, false));
    EXPECT_FALSE(group.IsAllRemove());
    EXPECT_TRUE(group.remove(both[1], EnemyDestroyMode::Normal, false));
    EXPECT_TRUE(group.IsAllRemove() && group.IsAllDestroy());
    playUntil([&] { return !units->isLoadingLogicOrAction(); }); // until then the error may not have come
}

TEST_F(Areas, TellSkillsHowManyAreBehind) {
    begin({"{}", "{}"});
    UnitCtrl::Skill::SkillTrigger each;
    each.addCondition(UnitCtrl::Skill::SkillTriggerType::AreaClearRepeatJust, 0, "", addPlayer(0));
    enter();
    area->IsInAction(true);
    frames(0.1f);
    EXPECT_FALSE(each.check(units->getCurrentPlayer()));
    // The change to area 2 is what the trigger answers to: after the next frame it holds, and one
    // frame later it doesn't any more, so skills have to ask in that very frame.
    areaInfo.areaNum = 2;
    waves->setup(&areaInfo);
    world.frame();
    EXPECT_TRUE(each.check(units->getCurrentPlayer()));
    world.frame();
    EXPECT_FALSE(each.check(units->getCurrentPlayer()));
}

TEST_F(Areas, KeepTheMapThatTheyShare) {
    begin({"{}", "{}", "{}"});
    std::string loaded;
    // Notes each map name that is asked for, so the string tells which maps were really loaded and
    // in what order.
    LoadTemplate::setSource([&](const std::string& name) {
        const bool isMap = name.starts_with("stg1_");
        if (isMap) loaded += name + " ";
        return findTemplate(isMap ? "MoveRange_01" : name); // any template will do
    });
    areaInfo.weather = "none";
    for (const char* map : {"stg1_001", "stg1_001", "stg1_002"}) {
        // Clearing an area must not throw its map away: the second stg1_001 becomes ready without
        // asking the source again, and only the new name stg1_002 leads to another load.
        area->clear();
        ++areaInfo.areaNum;
        areaInfo.mapFileName = map;
        area->setup(&areaInfo);
        playUntil([&] { return area->IsReady(); });
    }
    EXPECT_EQ(loaded, "stg1_001 stg1_002 ");
}

// A script that had hidden the display may have ended before it showed it again.
TEST_F(Areas, ShowTheDisplayAgainAfterALostTry) {
    begin({"{}"});
    enter();
    battle->IsEnableUI(false);
    area->clear();
    EXPECT_TRUE(battle->IsEnableUI());
}

// Nobody else would ever end them.
TEST_F(Areas, WithoutAScriptAreLost) {
    begin({"{}"});
    addPlayer(0);
    // The area becomes ready even though its script can't be read, and the battle goes on until
    // the area is started.
    enter("battle_nowhere");
    EXPECT_FALSE(battle->IsExit());
    // Announced before the start, because both errors come while the frames below are played.
    expectError("battle_nowhere.txt can't be read");
    expectError("battle_nowhere doesn't lead to the end of its area");
    area->IsStarted(true);
    playUntil([&] { return battle->IsExit(); });
    // The battle has ended, but the area doesn't count as finished, which tells a loss from a
    // normal end.
    EXPECT_FALSE(area->IsEndArea());
}

}
