/*
 * Checks which things getGimmick() puts beside a character, and in what order. Each test hands
 * besideAko() one row of lists that belong together by index, and gets the answers back as
 * "node/prefab". A row may leave a list empty, and its entries then stand without that limit.
 */
#include "screens/home/scene/Gimmick.h"
#include "core/time/ServerClock.h"
#include "tests/user/World.h"
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Things stand beside Ako, who wears the dress, a hat and a watch, and has Umi in her party.
std::vector<std::string> besideAko(const std::string& row) {
    World world;
    world.add("home_gimmick", R"({"ako":)" + row + "}");
    World::load(World::property());
    std::vector<std::string> things;
    for (const auto& [node, prefab] : Scenario::Home::Gimmick::getGimmick(id("ako"), id("ako_01")))
        things.push_back(node + "/" + prefab);
    return things;
}

TEST(Gimmick, StandsThereOnItsCondition) {
    EXPECT_THAT(besideAko(R"({"nodeId":["a","b","c","d","e","f","g"],
        "prefabName":["always","dress","uniform","hat","ribbon","umi","nobody"],"startDate":[],"endDate":[],
        "conditions":["","dress","uniform","hat","ribbon","umi","mio"],"removePrefabName":[]})"),
                ElementsAre("a/always", "b/dress", "d/hat", "f/umi"));
}

TEST(Gimmick, TakesAnotherOneAwayWhileItIsThere) {
    // The radio would take the flowers away, but its own condition fails, so they stay. The
    // flowers are there and remove the wheel.
    EXPECT_THAT(besideAko(R"({"nodeId":["a","a","a"],"prefabName":["wheel","flowers","radio"],"startDate":[],
        "endDate":[],"conditions":["","dress","uniform"],"removePrefabName":["","wheel","flowers"]})"),
                ElementsAre("a/flowers"));
}

TEST(Gimmick, OfTwoAlikeTheLaterPlaceCounts) {
    EXPECT_THAT(besideAko(R"({"nodeId":["a","b","c"],"prefabName":["wheel","radio","wheel"],"startDate":[],
        "endDate":[],"conditions":[],"removePrefabName":[]})"),
                ElementsAre("c/wheel", "b/radio"));
}

TEST(Gimmick, HasItsDays) {
    Timer::ServerClock::update(1'800'000'000); // 2027
    EXPECT_THAT(besideAko(R"({"nodeId":["a","b","c"],"prefabName":["old","now","half"],
        "startDate":["2001/01/01 00:00:00","2001/01/01 00:00:00","2001/01/01 00:00:00"],
        "endDate":["2001/02/01 00:00:00","2099/01/01 00:00:00",""],"conditions":[],"removePrefabName":[]})"),
                ElementsAre("b/now", "c/half"));
    // The clock is shared by the whole process, so later tests would otherwise still be in 2027.
    Timer::ServerClock::reset();
}

}
