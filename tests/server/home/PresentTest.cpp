/*
 * Gives presents to characters on a local server and checks the reaction, the points and the
 * rewards that come back. Points add up over the calls of one test, so the order of the gifts
 * matters there. The fixture makes a fresh server and player for each test, which puts points and
 * stock back.
 */
#include "tests/server/Device.h"

using base::Value;

namespace {

class Presents : public testing::Test {
protected:
    Presents() : server(LocalServer::beside()), device(server) { device.create(); }
    Device::Reply give(const char* unit, const char* item, int amount) {
        return device.call("api/v2/unit/present",
                           Value::map({{"unit_id", unit}, {"item_id", item}, {"amount", amount}}));
    }
    LocalServer server;
    Device device;
};

TEST_F(Presents, ShowHowMuchSheLikesThem) {
    const struct {
        const char *unit, *item;
        int reaction, points;
    } cases[] = {{"cbase_005_01", "prs_flowers", 2, 20},
                 {"cbase_005_01", "prs_cake", 1, 10},
                 {"cbase_007_01", "prs_drill", 0, 10},
                 {"cbase_006_01", "prs_drill", 2, 40}};
    for (const auto& [unit, item, reaction, points] : cases) {
        const Value result = give(unit, item, 1).result;
        EXPECT_EQ(result["reaction"].asInt(), reaction) << unit << " gets " << item;
        EXPECT_EQ(result["additional_point"].asInt(), points) << unit << " gets " << item;
    }
}

TEST_F(Presents, BringRewardsOnceWhenSheTrustsEnough) {
    // Four cakes at 10 points make 40, short of the reward at 50. The fifth reaches it exactly.
    EXPECT_TRUE(give("cbase_005_01", "prs_cake", 4).result["love_point_reward_ids"].asList().empty());
    const Value result = give("cbase_005_01", "prs_cake", 1).result;
    ASSERT_EQ(result["love_point_reward_ids"].size(), 1u);
    EXPECT_EQ(result["love_point_reward_ids"][0]["id"].asText(), "trust_ako_50");
    EXPECT_EQ(result["actress"]["love_point"].asInt(), 50);
    // Another card of the same girl shares her points, so the reward must not come a second time.
    EXPECT_TRUE(give("cbase_005_02", "prs_record", 1).result["love_point_reward_ids"].asList().empty())
        << "all her cards are one girl";
}

TEST_F(Presents, MustBeThere) {
    EXPECT_EQ(give("cbase_005_01", "prs_cake", 5).code, 0);
    for (const auto& [item, amount] : {std::pair("prs_cake", 1), {"prs_record", 4}, {"prs_record", -1}, {"gold", 1}})
        EXPECT_NE(give("cbase_005_01", item, amount).code, 0) << amount << " " << item;
    EXPECT_NE(give("cbase_999_01", "prs_record", 1).code, 0);
    // Five cakes made 50 points and three records add 10 each. The refused gift of four records
    // must have taken none of the three.
    EXPECT_EQ(give("cbase_005_01", "prs_record", 3).result["actress"]["love_point"].asInt(), 80) << "none was lost";
}

}
