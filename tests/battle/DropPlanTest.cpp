/*
 * Asks a drop plan about one fallen enemy after another, to show that area, group and member must
 * all match.
 */
#include "base/Value.h"
#include "battle/areas/DropItemPlan.h"
#include "net/webapi/records/CommonStage.h"
#include <gtest/gtest.h>

using base::Value;

// A treasure for the second member, and one for the whole group of three.
TEST(DropPlan, HandsEachThingOutOnce) {
    const auto treasure = [](const char* id, int type) {
        return Value::list({Value::map({{"catalog_id", id}, {"amount", 1}, {"treasure_type", type}})});
    };
    DropItemPlan plan;
    plan.setDropPlan(WebApi::Records<WebApi::Decoder::CommonDropElementType>(Value::list(
        {Value::map({{"area", 1},
                     {"wave_id", 101},
                     {"defeats", Value::list({Value::map({{"target", 2}, {"treasures", treasure("silver", 2)}})})},
                     {"wipeout_treasures", treasure("gold", 3)}})})));
    // Joins the ids of what falls, each with a space behind it; nothing at all gives an empty
    // string.
    const auto drops = [&](int area, const char* group, int member, bool isLast) {
        std::string all;
        for (const auto& drop : plan.getDropItems(area, group, member, isLast)) all += drop.catalogId + " ";
        return all;
    };
    // A wrong area or a wrong group gets nothing, and uses nothing up: silver and gold are still
    // there below.
    EXPECT_EQ(drops(2, "101", 2, true), "");
    EXPECT_EQ(drops(1, "102", 2, true), "");
    EXPECT_EQ(drops(1, "101", 1, false), "");
    EXPECT_EQ(drops(1, "101", 2, false), "silver ");
    EXPECT_EQ(drops(1, "101", 3, true), "gold ");
    // The second member, falling last, would earn both, but both are gone by now.
    EXPECT_EQ(drops(1, "101", 2, true), "");
}
