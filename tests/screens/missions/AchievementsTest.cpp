/*
 * Checks which achievements are claimed together when their gold has to fit into a purse that is
 * already partly full.
 */
#include "screens/missions/AchieveTab.h"
#include "tests/tables/GameTables.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

using namespace Common::MissionWin;

// The purse holds 200, and 120 are in it.
TEST(Achievements, RewardsThatFitAreTakenTheLargestFirst) {
    useTestParameters();
    GameTables tables;
    tables.set("achievement_mission", R"({
        "a": {"category": 60, "value1": 1, "rewardCatalogIds": ["gold"], "rewardAmounts": [20]},
        "b": {"category": 60, "value1": 1, "rewardCatalogIds": ["gold"], "rewardAmounts": [50]},
        "c": {"category": 60, "value1": 1, "rewardCatalogIds": ["gold"], "rewardAmounts": [40]},
        "d": {"category": 60, "value1": 1, "rewardCatalogIds": ["gold"], "rewardAmounts": [30]}})");
    std::vector<AchieveTab::Achievement> all;
    for (const char* id : {"a", "b", "c", "d"})
        all.push_back(std::make_shared<AchvHolder::ElemInfo>(AchieveTab::Mission{id, 100, 1}, false));
    std::string taken;
    // There is room for 80. 50 makes 170, 40 would make 210 and is passed over, 30 makes exactly
    // 200, and 20 no longer fits. So a full purse is allowed, and one reward that is too big
    // doesn't end the search.
    for (const auto& each : AchieveTab::selectElemInfoList(120, 200, all)) taken += each->id();
    EXPECT_EQ(taken, "bd") << "50, then not 40, but 30";
    EXPECT_TRUE(AchieveTab::selectElemInfoList(201, 200, all).empty()) << "she has too much already";
}
