#include "app/SessionKeeper.h"
#include "app/RegularGarbageCollector.h"
#include "engine/World.h"
#include <gmock/gmock.h>

using base::Value;
using Config::SessionKeeper;

TEST(SessionKeeper, FillsInVersionsThatTheServerLeavesOut) {
    struct Case {
        Value version;
        std::vector<int64_t> all;
    } cases[] = {
        {Value::map({{"sheet", 1}, {"script", 2}, {"ui", 3}, {"common", 4}, {"battle", 5}}), {1, 2, 3, 4, 5}},
        {Value::map({{"sheet", 1}, {"script", 2}, {"ui", -1}, {"common", 0}}), {1, 2, 23094, 0, 23094}},
        {Value::map({{"sheet", 1}, {"script", 2}}), {1, 2, 23094, 23094, 23094}},
    };
    for (auto& c : cases) {
        std::vector<int64_t> all;
        for (auto& [name, version] :
             SessionKeeper::createAssetVersionParam(WebApi::Decoder::CommonAssetVersionType(c.version)))
            all.push_back(version);
        EXPECT_EQ(all, c.all);
    }
}

TEST(SessionKeeper, LearnsHowFarThePlayerIs) {
    engine::World world;
    auto* keeper = engine::Object::create("keeper")->add<SessionKeeper>();
    struct Case {
        int64_t mainStep;
        std::optional<std::vector<int64_t>> flags;
        int64_t frontierStep;
        bool isMigratable, isAgreeTerms, isFirstEvent, isFrontierPlaying;
    } cases[] = {
        {1000, std::vector<int64_t>{401}, 999, true, true, true, false},
        {1, std::nullopt, 1000, true, true, true, false}, // the rest stays
        {1001, std::vector<int64_t>{300}, 1000, false, false, false, true},
    };
    for (auto& c : cases) {
        keeper->setupMigrateable(c.mainStep, c.flags, c.frontierStep);
        EXPECT_EQ(keeper->IsMigratable, c.isMigratable);
        EXPECT_EQ(keeper->IsAgreeTerms, c.isAgreeTerms);
        EXPECT_EQ(keeper->IsFirstEvent, c.isFirstEvent);
        EXPECT_EQ(keeper->IsFrontierPlaying, c.isFrontierPlaying);
    }
}

TEST(RegularGarbageCollector, OneRefreshServesAllWhoAsk) {
    engine::World world;
    std::string calls;
    RegularGarbageCollector::unloadResources([&] { calls += "a"; });
    RegularGarbageCollector::unloadResources([&] {
        calls += "b";
        EXPECT_FALSE(RegularGarbageCollector::IsRunning());
        RegularGarbageCollector::unloadResources([&] { calls += "c"; });
    });
    EXPECT_TRUE(RegularGarbageCollector::IsRunning());
    for (int i = 0; i < 20 && calls.size() < 2; i++) world.frame();
    EXPECT_EQ(calls, "ab");
    EXPECT_TRUE(RegularGarbageCollector::IsRunning());
    RegularGarbageCollector::unloadResources().subscribe([&](engine::Unit) { calls += "d"; });
    for (int i = 0; i < 20 && calls.size() < 4; i++) world.frame();
    EXPECT_EQ(calls, "abcd");
    world.frame();
    EXPECT_FALSE(RegularGarbageCollector::IsRunning());
}
