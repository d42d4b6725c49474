/*
 * Runs the gacha simulator on tables written in each test, and checks how the machine's row is
 * chosen, how many prizes of each rarity come and in which order.
 */
#include "screens/gacha/Simulator.h"
#include "tests/tables/GameTables.h"
#include <gtest/gtest.h>
#include <set>

using base::hashName;
using Pages::Frame::GachaTop::Simulator;

namespace {

struct GachaSimulator : testing::Test {
    GameTables tables;
    // The tables are set before the accessors are made, which find them by the names used here.
    std::vector<base::Hash> draw(const std::string& prizes, const std::string& machine, int rank, int count) {
        tables.set("Gacha3_Prize/prizes", prizes);
        tables.set("Gacha3_Machine/machine", machine);
        return Simulator::simulatePureGacha(Gacha3_PrizeTableAccessor("prizes"), Gacha3_MachineTableAccessor("machine"),
                                            rank, count, true);
    }
};

TEST_F(GachaSimulator, BringsAsManyOfEachRarityAsTheMachineSays) {
    // With isSpecifyCount the weights are numbers of prizes: 1 + 2 + 1 makes the 4 that are drawn.
    // Both prizes of rarity 3 must come, not one of them twice.
    const auto drawn = draw(R"({"1": {"rarity": 2}, "2": {"rarity": 4}, "3": {"rarity": 3}, "4": {"rarity": 3}})",
                            R"({"m": {"rank": 1, "rarity2Weight": 1, "rarity3Weight": 2, "rarity4Weight": 1,
                                "isSpecifyCount": true}})",
                            1, 4);
    ASSERT_EQ(drawn.size(), 4u);
    EXPECT_EQ(drawn.front(), hashName("2")) << "the rarest first";
    EXPECT_EQ(drawn.back(), hashName("1"));
    EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), 4u) << "each of them once";
}

TEST_F(GachaSimulator, ReadsTheRowOfTheRank) {
    const char *prizes = R"({"1": {"rarity": 2}, "2": {"rarity": 4}})",
               *machine = R"({"first": {"rank": 2, "rarity2Weight": 1}, "third": {"rank": 4, "rarity4Weight": 1}})";
    // The row with the highest rank that isn't above the given one counts, so 3 still reads the
    // row of 2. Below the first row the first is used. Each row gives weight to one rarity with
    // one prize, so the result doesn't depend on chance.
    for (const auto& [rank, won] : {std::pair(1, "1"), {2, "1"}, {3, "1"}, {4, "2"}, {9, "2"}})
        EXPECT_EQ(draw(prizes, machine, rank, 1), std::vector{hashName(won)}) << rank;
}

TEST_F(GachaSimulator, DrawsNothingFromNothing) {
    EXPECT_TRUE(draw("{}", R"({"m": {"rank": 1, "rarity2Weight": 1}})", 1, 10).empty());
}

}
