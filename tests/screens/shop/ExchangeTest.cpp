/*
 * Checks how many times an exchange offer can be taken, given the player's gems, the room left for
 * the goods and the number of offers remaining.
 */
#include "screens/shop/exchange/ItemShop.h"
#include "tests/user/World.h"
#include <gtest/gtest.h>

using Common::ItemShop::Body;
using Common::ItemShop::Offer;

// A left of -1 sets no limit: the first gold offer still comes to 3.
static Offer offer(const char* item, int64_t amount, int64_t gems, int64_t left = -1) {
    Offer made;
    made.catalogId = item;
    made.materialId = "gem";
    made.amount = amount;
    made.costAmount = gems;
    made.remainCount = left;
    return made;
}

// 5,000 gold of 8,000, and ten gems.
TEST(Exchange, IsPossibleAsOftenAsSheCanPayAndHoldIt) {
    World world;
    using base::Value;
    World::load(World::property()
                    .with("resource", Value::map({{"energy", 0}, {"gacha_point", 0}, {"gem", 10}, {"gold", 5000}}))
                    .with("max_resource", Value::map({{"energy", 99}, {"gold", 8000}})));
    // The smallest limit wins. Gold has room for (8000 - 5000) / 1000 = 3, and ten gems pay 10 / 3
    // = 3 times. A free offer counts as one, and one that gives nothing is bound by the gems
    // alone.
    struct {
        Offer offer;
        int64_t most;
        const char* why;
    } const cases[] = {{offer("gold", 1000, 1), 3, "the purse is full then"},
                       {offer("gold", 100, 3), 3, "she has ten gems"},
                       {offer("ticket", 1, 1, 2), 2, "there are two"},
                       {offer("ticket", 1, 11), 0, "one gem is missing"},
                       {offer("ticket", 1, 0), 1, "a present"},
                       {offer("gold", 0, 1), 10, "it gives nothing"}};
    for (const auto& each : cases) EXPECT_EQ(Body::mostOf(each.offer), each.most) << each.why;
    EXPECT_FALSE(Body::isOverResource(offer("gold", 1000, 1), 3)) << "exactly full";
    // A fourth would make 5000 + 4 * 1000 = 9000, above 8000.
    EXPECT_TRUE(Body::isOverResource(offer("gold", 1000, 1), 4));
}
