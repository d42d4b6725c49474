/*
 * Checks what stands between a player and a quest: room for rewards, the weight of her equipment,
 * the messages for a failed join and the tables behind each type of quest. The checks of room and
 * weight read the player loaded through World, and the one for room also reads the options about
 * warnings, so both have to be in place before evaluate() is called.
 */
#include "app/OptionParameters.h"
#include "net/webapi/records/CommonPlayer.h"
#include "screens/quest/BattleReadyCheck.h"
#include "screens/quest/JoinStatus.h"
#include "screens/quest/QuestType.h"
#include "tests/tables/GameTables.h"
#include "tests/user/World.h"
#include "user/Unit.h"
#include <gmock/gmock.h>

using namespace Pages::Frame::QuestTop;
using base::Value;

TEST(BattleReadyCheck, SaysWhetherThereIsRoom) {
    struct Case {
        const char* what;
        // What the player has of gold and cubes, but for armament the capacity, which is compared
        // with the 5 pieces she owns.
        int64_t gold, cubes, armament; // of 5000, 30, and 5 pieces owned
        bool asksGold, asksCubes;
        // The names with an underscore are the error flags expected, next to isReady.
        bool isReady, gold_, cube_, arm_;
    };
    const Case cases[] = {
        {"room for all", 4999, 29, 5, true, true, true, false, false, false}, // as much gear as there is room for
        {"one piece too many", 0, 0, 4, true, true, false, false, false, true},
        {"gold is full", 5000, 0, 9, true, true, false, true, false, false},
        {"gold is full, and she doesn't want to be asked", 5000, 0, 9, false, true, true, true, false, false},
        {"cubes are full", 0, 30, 9, true, true, false, false, true, false},
        {"cubes are full, and she doesn't want to be asked", 0, 30, 9, true, false, true, false, true, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        World world;
        Value player = World::property();
        player = player.with("resource", player["resource"].with("gold", c.gold));
        player = player.with("items", list({item("item_id", "cube", c.cubes)}));
        player = player.with("capacities", player["capacities"].with("armament", c.armament));
        World::load(player);
        auto options = Singleton<Config::OptionParameters>::Instance();
        options->IsGoldAnimaOverflowWin = c.asksGold;
        options->IsShellOverflowWin = c.asksCubes;
        const auto result = BattleReadyCheck::evaluate();
        EXPECT_EQ(result.isReady, c.isReady);
        EXPECT_EQ(result.errorGECapOver, c.gold_);
        EXPECT_EQ(result.errorCubeCapOver, c.cube_);
        EXPECT_EQ(result.errorArmCapOver, c.arm_);
        // Skipping leaves the gear out, even in the case where evaluate() reports it.
        EXPECT_FALSE(BattleReadyCheck::evaluateHexSkip().errorArmCapOver);
    }
}

// Four pieces of 4 each; she can carry 20, and 3 more since she has become better.
TEST(BattleReadyCheck, SaysWhetherSheCanCarryIt) {
    World world;
    World::load(World::property());
    const auto unit =
        UserStatus::Instance()->partySetting.getParty(UserData::PlayerParty::Mode::Normal, 0)->getPlayerSetting(0);
    // 4 * 4 = 16, which is within the 23 she can carry.
    EXPECT_EQ(BattleReadyCheck::calcTotalCost(unit->Character().get()), 16);
    EXPECT_TRUE(BattleReadyCheck::isReadyUnitCost(unit));
    // An empty place among the units is passed over and doesn't make the party unready.
    EXPECT_TRUE(BattleReadyCheck::isReadyUnitCost(BattleReadyCheck::Units{unit, nullptr}));
}

// The same number means different things in different classes: LOBBY_VERSION is 5 for a join and 8
// for an invitation. So a number must be read with the class it came from, and numbers without
// words of their own fall back to COMMON_ERROR.
TEST(JoinStatus, HasWordsForEachNumber) {
    using testing::EndsWith;
    EXPECT_TRUE(JoinStatus::isSucress(0));
    EXPECT_THAT(JoinStatus::messageOf(JoinStatus::State(5)), EndsWith("LOBBY_VERSION"));
    EXPECT_THAT(InviteJoinStatus::messageOf(InviteJoinStatus::State(7)), EndsWith("COMMON_ERROR"));
    EXPECT_THAT(InviteJoinStatus::messageOf(InviteJoinStatus::State(8)), EndsWith("LOBBY_VERSION"));
    EXPECT_THAT(ReJoinStatus::messageOf(ReJoinStatus::State(1)), EndsWith("COMMON_ERROR")); // its own begin at 11
    EXPECT_THAT(ReJoinStatus::messageOf(ReJoinStatus::State(11)), EndsWith("LOBBY_NOT_EXIST"));
    EXPECT_THAT(RandomJoinStatus::messageOf(RandomJoinStatus::State(-1)), EndsWith("COMMON_ERROR"));
}

TEST(QuestType, OpensOneTableOfAKindAtATime) {
    GameTables tables;
    const QuestType *story = QuestType::SingleQuest(), *event = QuestType::SingleEvent();
    // A weak pointer, because a shared one would itself keep the table alive and hide that it was
    // let go.
    std::weak_ptr first = event->ChapTbl();
    EXPECT_EQ(first.lock(), event->ChapTbl());
    // Opening the story's chapters replaces those of the event, which is why the first table has
    // expired on the next line.
    EXPECT_TRUE(story->ChapTbl());
    EXPECT_TRUE(first.expired());
    // A frontier has no chapters, so callers have to be ready for null here.
    EXPECT_FALSE(QuestType::FrontierQuest()->ChapTbl());
    EXPECT_NE(story->StgTbl(), QuestType::SingleTutorial()->StgTbl());
    EXPECT_EQ(story->StgTbl(), story->StgTbl());

    EXPECT_EQ(QuestType::getFromIndex(int64_t(120)), event);
    EXPECT_EQ(QuestType::getFromIndex(std::nullopt), nullptr);
    // Both a missing index and one that no type has give nullptr.
    EXPECT_EQ(QuestType::getFromIndex(int64_t(999)), nullptr);
}
