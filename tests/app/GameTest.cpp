#include "app/Game.h"
#include "engine/World.h"
#include "tests/tools/TestParameters.h"
#include <gmock/gmock.h>

namespace {

// The game without its set-up.
struct BareGame : Game {
    void created() override {}
    void started() override {}
    using Game::begin;
};

engine::Routine phase(std::string* log, char name, int steps) {
    for (int i = 0; i < steps; i++) {
        *log += name;
        co_await engine::nextFrame();
    }
}

}

TEST(GamePhases, FollowEachOtherWithAMemoryRefreshBetween) {
    useTestParameters();
    engine::World world;
    auto* game = engine::Object::create("Game")->add<BareGame>();
    std::string log;
    game->begin(phase(&log, 'a', 3));
    game->requestFunction(phase(&log, 'b', 2)); // of two requests the later one counts
    game->requestFunction(phase(&log, 'c', 2));
    for (int i = 0; i < 20; i++) {
        world.frame();
        log += '.';
    }
    EXPECT_THAT(log, testing::MatchesRegex("aa\\.a\\.\\.+c\\.c\\.+"));

    game->requestFunction(phase(&log, 'd', 1)); // nothing is running that it could follow
    world.frames(100);
    EXPECT_EQ(log.find('d'), std::string::npos);
}
