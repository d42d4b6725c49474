/*
 * Plays the cuts of a battle in a field with one player and one enemy. The fixture loads a stage
 * and an area and waits for both, then play() starts a cut and counts its regular end in ended.
 * The tests watch what a cut borrows, such as the enemy's activity, the player's parent and the
 * time scale, and that it comes back when the cut ends or is stopped.
 */
#include "app/GraphicsSettingRegister.h"
#include "battle/NavigatorManager.h"
#include "battle/UnitVoiceManager.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitMoveCtrl.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "tests/battle/BattleField.h"
#include <array>

class CutDemo : public BattleField {
protected:
    CutDemo() {
        begin();
        Singleton<Config::GraphicsSettingRegister>::Instance()->setQuality("a device nobody knows");
        BattleNavigator::NavigatorManager::initialize(false, [] {});
        UnitVoiceManager::initialize();
        player = addPlayer(0);
        enemy = addEnemy({0, 0, 10});
        cuts = battle->CutMan();
        cuts->setupStageData("stage_test", {}, {});
        cuts->setupAreaData(1);
        // Stage and area become ready over some frames. The limit of 600 keeps a failed load from
        // hanging the run; the first test asserts that both really are ready.
        for (int i = 0; i < 600 && !(cuts->IsReadyStage() && cuts->IsReadyArea()); ++i) world.frame();
    }
    ~CutDemo() override { BattleNavigator::NavigatorManager::release(), UnitVoiceManager::release(); }
    void play(CutType cut) {
        // The callback marks an end that the cut reached by itself. After stopAll() it is not
        // called, which the last test relies on.
        cuts->play(cut, false, true, [this] { ++ended; });
    }

    UnitBase *player = nullptr, *enemy = nullptr;
    CutDemoManager* cuts = nullptr;
    int ended = 0;
};

TEST_F(CutDemo, TakesTheFieldAwayAndGivesItBack) {
    ASSERT_TRUE(cuts->IsReadyStage() && cuts->IsReadyArea());
    play(CutType::AreaStart);
    frames(0.2f);
    EXPECT_TRUE(cuts->IsRunning());
    EXPECT_TRUE(cuts->IsAnimationPlayTiming());
    EXPECT_FALSE(enemy->object()->isActive());
    EXPECT_EQ(player->transform()->parent()->name(), "chr_position_01");
    // Waits for the callback instead of a fixed time, again with a limit. The second that follows
    // would reveal a callback that comes twice.
    for (int i = 0; i < 1200 && !ended; ++i) world.frame();
    frames(1);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(cuts->IsRunning());
    EXPECT_TRUE(enemy->object()->isActive());
    EXPECT_EQ(player->transform()->parent(), units->transform());
}

// The camera of a victory goes to where she is put, whatever she was in when the last enemy fell.
TEST_F(CutDemo, KeepsHerInHerPlace) {
    // One way to be in motion when the cut begins; the name goes into the failure message.
    struct Case {
        const char* name;
        std::function<void(UnitBase&)> begin;
    };
    const Case cases[] = {
        {"touches an enemy", [](UnitBase& unit) { unit.MoveCtrl()->hitPushBack = true; }},
        {"is thrown", [](UnitBase& unit) { unit.setKnockBackParams(1, {1, 0, 0}, false); }},
        {"is pulled", [](UnitBase& unit) { unit.MoveCtrl()->setAttractionParams(1, 1, {1, 0, 0}); }},
        {"steps aside", [](UnitBase& unit) { unit.MoveCtrl()->requestStepMove({1, 0, 0}); }},
        {"runs", [](UnitBase& unit) { unit.MoveCtrl()->requestMove({1, 0, 0}, 1); }},
        {"glides",
         [](UnitBase& unit) {
             unit.MoveCtrl()->requestEventMove(0, std::array{0.f, 1.f, 0.f, 0.f, 9.f, 0.f, 0.f, 0.f, 5.f, 0.f});
         }},
    };
    // Set once for the whole loop, as the push that goes with hitPushBack in the first case.
    player->MoveCtrl()->hitPushVector = {1, 0, 0};
    for (const Case& each : cases) {
        each.begin(*player);
        play(CutType::StageEnd);
        frames(1);
        const engine::Vector3 place = player->transform()->localPosition();
        // Her place is the origin of the parent that the cut gives her. Height is left out, so
        // only a sideways drift fails.
        EXPECT_NEAR(engine::Vector3(place.x, 0, place.z).length(), 0, 0.001f) << "who " << each.name;
        cuts->stopAll();
        frames(0.5f);
    }
}

// A retry may end any of them at any moment.
TEST_F(CutDemo, AStoppedOneLetsTheNextPlay) {
    // AreaStart comes again at the end, so it also has to play after a stopped StageEnd. The times
    // stop a cut at once, after about a frame and in the middle.
    for (const CutType cut : {CutType::StageStart, CutType::AreaStart, CutType::AreaEnd, CutType::AreaResult,
                              CutType::StageEnd, CutType::AreaStart})
        for (const float seconds : {0.f, 0.02f, 0.5f}) {
            play(cut);
            frames(seconds);
            cuts->stopAll();
            EXPECT_FALSE(cuts->IsRunning()) << int(cut) << " after " << seconds;
            EXPECT_EQ(engine::Time::timeScale(), 1);
            EXPECT_TRUE(enemy->object()->isActive());
        }
    // None of the 18 stopped cuts has reported an end, so the one below must bring the count to
    // exactly 1.
    EXPECT_EQ(ended, 0);
    play(CutType::AreaStart);
    for (int i = 0; i < 1200 && !ended; ++i) world.frame();
    EXPECT_EQ(ended, 1);
}
