/*
 * Plays through a row of defeats and checks which of them leave something behind. elected draws
 * the lots from a seeded generator and counts two defeats beyond the known enemies. It works on
 * its own copy of the data, so calls don't influence each other.
 */
#include "battle/skills/BuffDistributor.h"
#include <gtest/gtest.h>
#include <set>

using Data = BuffDistributor::DistributeData;

// Which defeats leave something behind.
static std::vector<int> elected(Data data, int enemies, uint32_t seed) {
    PMath::Xorshift random(seed);
    data.preRandomLot(enemies, random);
    std::vector<int> defeats;
    for (int count = 1; count <= enemies + 2; ++count) {
        // Without a lot, counts before the next DefeatNum are skipped: with 3, the counts 3 and
        // then 6 get through.
        if (!data.IsDefeatLot() && count < data.DefeatCheckNum + data.DefeatNum) continue;
        data.DefeatCheckNum = count;
        if (data.checkElectedNumber(count)) defeats.push_back(count);
    }
    return defeats;
}

TEST(BuffDistributor, ElectsDefeats) {
    Data everyThird, chance, oneOfFour;
    everyThird.DefeatNum = 3;
    EXPECT_EQ(elected(everyThird, 5, 1), (std::vector{3, 6}));
    chance.DefeatNum = 2;
    chance.Probability = 1;
    EXPECT_EQ(elected(chance, 8, 1), (std::vector{2, 4, 6, 8})); // never one that wasn't there as the area began
    EXPECT_EQ(elected(chance, 1, 1), (std::vector<int>{}));      // nor where there were too few to draw for
    oneOfFour.DefeatNum = 4;
    oneOfFour.IncidenceNum = 1;
    std::set<std::vector<int>> seen;
    for (uint32_t seed = 1; seed <= 40; ++seed) {
        const std::vector<int> defeats = elected(oneOfFour, 8, seed);
        ASSERT_EQ(defeats.size(), 2u) << seed;
        EXPECT_LE(defeats[0], 4);
        EXPECT_GT(defeats[1], 4);
        EXPECT_EQ(elected(oneOfFour, 8, seed), defeats); // on every device
        seen.insert(defeats);
    }
    EXPECT_GT(seen.size(), 8u);
    // Three enemies can't fill a group of four, yet one defeat is elected.
    EXPECT_EQ(elected(oneOfFour, 3, 7).size(), 1u);
}
