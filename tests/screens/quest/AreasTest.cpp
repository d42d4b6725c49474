/*
 * Checks which bosses an area of a quest lists, under which name, and whether their weakness is
 * told. The tables describe four enemies, a wave script that calls them and a stage with one area
 * that uses the script. An ElemInfo is made from the play status and from whether it is shown on
 * the map, and its bossList is written out as one string.
 */
#include "screens/quest/briefing/AreaHolder.h"
#include "tests/tables/GameTables.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

using namespace Pages::Frame::QuestTop;
using SubPages::StoryBriefing::OpenParam;
using SubPages::StoryBriefing::AreaHolder::ElemInfo;

// A briefing tells every boss. The map of a frontier tells who fights there, and one monster.
TEST(QuestAreas, TellBossesAsFarAsThePlayerKnowsThem) {
    useTestParameters();
    GameTables tables;
    tables.setDefines();
    tables.set("enemyParameter", R"({
        "minion": {"icon": "minion", "weakAttr": 4},
        "fighter": {"type": 10, "icon": "fighter", "udIcon": "mask", "weakAttr": 4},
        "giant": {"type": 30, "icon": "giant", "udIcon": "shadow", "weakAttr": 4},
        "anybody": {"type": 30, "icon": "anybody", "weakAttr": 4}
    })");
    // The minion is no boss, 5 names no enemy, and 6 brings the fighter a second time: none of
    // them adds an entry.
    tables.set("Wave_Data/wave", R"({
        "1": {"enemy": "minion"},
        "2": {"enemy": "giant"},
        "3": {"enemy": "fighter"},
        "4": {"enemy": "anybody", "condition": "setRandomBoss"},
        "5": {"decideFunc": "randomBoss"},
        "6": {"enemy": "fighter", "condition": "setRandomBoss"}
    })");
    tables.set("stage_data_frontier", R"({"stage": {"areaNum": 1, "mode": [0], "scriptFiles": [""],
        "conditionArgNum1": [0.0], "conditionArgNum2": [0.0], "conditionArgStr1": [""], "zakoLevel": [1],
        "bossLevel": [1], "zakoRound": [0], "bossRound": [0], "map": [""], "wave": ["wave"], "weakAttr": [5],
        "bgm": [""]}})");
    // A "?" after the name means that the weakness is left empty.
    const auto told = [](OpenParam::PlayStatus status, bool isOnMap) {
        const ElemInfo area({.questType = QuestType::FrontierQuest(),
                             .playStatus = status,
                             .areaNo = 0,
                             .stageId = base::hashName("stage"),
                             .isOnMap = isOnMap});
        std::string all;
        for (const auto& boss : area.bossList) all += boss.spName + (boss.weakAttr.Empty() ? "? " : " ");
        return all;
    };
    // Until the area is cleared the udIcon stands in for the name. "anybody" has none and shows
    // its icon.
    EXPECT_EQ(told(OpenParam::PlayStatus::Played, false), "shadow? mask? anybody? ");
    // Clearing tells names and weaknesses, but not the weakness of "anybody", who comes only by
    // setRandomBoss.
    EXPECT_EQ(told(OpenParam::PlayStatus::Clear, false), "giant fighter anybody? ");
    // On the map the fighter comes first and is told in full even when the area is new. Only one
    // monster follows, still hidden until the area is cleared, and "anybody" is left out.
    EXPECT_EQ(told(OpenParam::PlayStatus::New, true), "fighter shadow? ");
    EXPECT_EQ(told(OpenParam::PlayStatus::Clear, true), "fighter giant ");
}
