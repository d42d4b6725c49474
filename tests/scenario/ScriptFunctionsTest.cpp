/*
 * Checks that a routine waiting for a scene goes on when the player is stopped before the scene
 * has begun.
 */
#include "scenario/ScriptFunctions.h"
#include "engine/World.h"
#include "scenario/ScenarioPlayerBase.h"
#include <gtest/gtest.h>

using Scenario::ScriptFunctions;

namespace {

struct Player : Scenario::ScenarioPlayerBase {
    engine::Routine renderMessage(std::string) override { co_return; }
    void bind(FunctionUtil::FunctionBinder&) override {}
};

}

TEST(ScriptFunctions, WhoWaitsForASceneGoesOnWhenNobodyPlaysItAnyMore) {
    engine::World world;
    auto* player = engine::Object::create("Player")->add<Player>();
    engine::Routine waiting = ScriptFunctions::untilEnded([player](ScriptFunctions::Ended ended) {
        player->request({.scriptId = "home_ako", .onFinish = std::move(ended)});
    });
    EXPECT_TRUE(waiting.step());
    EXPECT_TRUE(waiting.step());
    // step() gives true as long as the routine waits. No frame runs in this test, so dropping the
    // request is what has to release it.
    player->stopAndRequestClear(false); // before its first frame
    EXPECT_FALSE(waiting.step());
}
