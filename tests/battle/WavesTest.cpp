/*
 * Plays wave tables given as JSON and follows the state of their groups. A test hands its rows to
 * begin(), puts units into groups with addTo(), starts an area and lets time pass; all() then
 * gives one letter for each group asked about. A group without units falls as soon as its turn
 * comes, which lets most tables do without enemies. For a guest, the test writes the host's flags
 * into the shared area status and the wave manager takes them over in the next frames.
 */
#include "base/Value.h"
#include "battle/BattleLogManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyBaseTypes.h"
#include "battle/sync/AreaStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "tests/Errors.h"
#include "tests/battle/BattleField.h"

using Status = WaveManager::GroupStatus;

class Waves : public BattleField {
protected:
    Status of(const char* group) { return waves->getGroupStatus(base::hashName(group)); }
    std::string all(std::initializer_list<const char*> groups) {
        std::string text;
        // The status is used as an index: 0 gives "-" for not come, 1 "w" for being made, 2 "a"
        // for there, 3 "d" for fallen. The letters must keep the order of GroupStatus, and a fifth
        // status would run past them.
        for (const char* group : groups) text += "-wad"[int(of(group))];
        return text;
    }
};

TEST_F(Waves, GroupsComeWhenThoseBeforeThemHaveFallen) {
    begin({R"({
        "1": {"condition": "waitStartSignal", "upperLevel": -1},
        "2": {"condition": "destroyGroup", "triggerGroup": [1.0], "upperLevel": -1},
        "3": {"condition": "destroyAll", "triggerGroup": [2.0], "upperLevel": -1},
        "4": {"condition": "waitScriptSignal", "triggerGroup": [9.0], "upperLevel": -1},
        "5": {"condition": "startCreate", "triggerGroup": [0.0], "upperLevel": -1}
    })"});
    UnitBase* first = addTo("1", 1);
    // While the second argument is false, the battle isn't cleared even with its groups fallen; it
    // is set to true further down.
    rules->setEnemyAllDestroy(true, false);
    beginArea(1);
    // Groups 1 and 5 both start at once, but 5 has nobody in it and has already ended.
    EXPECT_EQ(all({"1", "2", "3", "4", "5"}), "a---d");
    UnitBase* second = addTo("2", 1);
    remove(first);
    // The fall of group 1 calls group 2 straight away, without a frame in between.
    EXPECT_EQ(all({"1", "2", "3", "4", "5"}), "da--d");
    remove(second);
    // Group 3 was called by the end of group 2 and, being empty, ended at once. Group 4 still
    // waits, as no fallen group can call it.
    EXPECT_EQ(all({"2", "3", "4"}), "dd-");
    waves->ScriptEnemyGroup("9");
    // The signal is taken up while frames run, not within the call.
    frames(0.2f);
    EXPECT_EQ(all({"4"}), "d");
    EXPECT_FALSE(waves->IsClearedBattle());
    rules->setEnemyAllDestroy(true, true);
    frames(0.1f);
    EXPECT_TRUE(waves->IsClearedBattle());

    beginArea(1); // after a retry nobody has called yet
    frames(0.5f);
    // Group 4 waits again: the signal "9" from the first run isn't carried over into the new one.
    EXPECT_EQ(all({"1", "2", "3", "4"}), "ddd-");
}

TEST_F(Waves, OnlyRowsOfItsLevelTakePart) {
    begin({R"({
        "1": {"condition": "waitStartSignal", "enemy": "enemy_001", "underLevel": 4, "upperLevel": -1},
        "2": {"condition": "waitStartSignal", "underLevel": 9, "upperLevel": 9},
        "3": {"condition": "setStartMapFx"}
    })"});
    beginArea(1); // its enemies have level 3
    // Row 1 begins at level 4, so level 3 keeps it out. Row 2 takes part in spite of its range of
    // 9 to 9; unlike row 1 it names no enemy. Row 3 is an effect of the map and gets no status as
    // a group.
    EXPECT_EQ(all({"1", "2", "3"}), "-d-");
}

// The second row takes no part, and the boss comes in the place of the last one.
TEST_F(Waves, AGuestGetsTheGroupsOfItsHost) {
    begin({R"({
        "1": {"condition": "waitStartSignal", "upperLevel": -1},
        "2": {"condition": "waitStartSignal", "enemy": "enemy_001", "underLevel": 50, "upperLevel": -1},
        "3": {"condition": "setRandomBoss", "triggerGroup": [0.0], "upperLevel": -1},
        "4": {"condition": "setRandomBoss", "triggerGroup": [0.0], "upperLevel": -1},
        "5": {"condition": "destroyAll", "triggerGroup": [1.0], "decideFunc": "randomBoss",
              "decideArg": ["0", "10"], "upperLevel": -1}
    })"});
    UnitBase* first = addTo("1", 1);
    beginArea(1);
    // The bosses wait for the draw in row 5, which in turn waits for the fall of group 1.
    EXPECT_EQ(all({"1", "2", "3", "4", "5"}), "a----");

    auto& status = *Synchronizer2::Instance()->AreaStatus();
    status.CommonStatus().area = 1;
    auto& flags = *status.CommonStatus().flag;
    // Slots count the rows of the table from 0, including row 2, which takes no part: slot 3 is
    // row 4, and slot 4 is the row that draws.
    for (auto [slot, state] : {std::pair(0, Status::Dead), {3, Status::Active}, {4, Status::Dead}})
        flags.setStatus(slot, int(state));
    // Raised after the flags are written, so that the coming frames take over the finished state.
    waves->IsUpdate(true);
    frames(0.2f);
    // Group 1 has fallen by the host's word, although its unit still stands here until the line
    // below.
    EXPECT_EQ(all({"1", "2", "3", "4"}), "d--d"); // nobody is in the boss's group, so it ends at once
    remove(first);
}

// The units take leave of one group a frame.
TEST_F(Waves, AGuestLosesOneBeatenGroupAfterTheOther) {
    begin({R"({
        "1": {"condition": "waitStartSignal", "upperLevel": -1},
        "2": {"condition": "waitStartSignal", "upperLevel": -1},
        "3": {"condition": "waitStartSignal", "upperLevel": -1}
    })"});
    for (const char* group : {"1", "2", "3"}) addTo(group, 1);
    beginArea(1);
    auto& status = *Synchronizer2::Instance()->AreaStatus();
    status.CommonStatus().area = 1;
    for (int slot : {0, 1, 2}) status.CommonStatus().flag->setStatus(slot, int(Status::Dead));
    waves->IsUpdate(true);
    // Begins with the state before any frame. Only changes are added, so the length of a pause
    // doesn't matter, but two groups falling in the same frame would leave a step out.
    std::vector<std::string> seen{all({"1", "2", "3"})};
    for (int i = 0; i < 10; i++) {
        world.frame();
        if (const std::string now = all({"1", "2", "3"}); now != seen.back()) seen.push_back(now);
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"aaa", "daa", "dda", "ddd"}));
}

TEST_F(Waves, TheRandomBossComesByItsWeight) {
    begin({R"({
        "1": {"condition": "setRandomBoss", "triggerGroup": [0.0], "upperLevel": -1},
        "2": {"condition": "setRandomBoss", "triggerGroup": [0.0], "upperLevel": -1},
        "3": {"condition": "setRandomBoss", "triggerGroup": [0.0], "upperLevel": -1},
        "4": {"condition": "waitStartSignal", "decideFunc": "randomBoss", "decideArg": ["10", "", "30"],
              "upperLevel": -1}
    })"});
    struct Case {
        // Weights of 10, nothing and 30 make 40, so row 1 owns the range up to 10 / 40 = 0.25:
        // 0.24 still picks it, 0.26 picks row 3. The empty weight keeps row 2 out, and a draw of
        // exactly 1 must still find the last row.
        float drawn;
        const char* statuses;
    };
    for (const auto& [drawn, statuses] : {Case{0, "d--d"}, {0.24f, "d--d"}, {0.26f, "--dd"}, {1, "--dd"}}) {
        areaRandom = drawn;
        beginArea(1);
        frames(0.2f);
        EXPECT_EQ(all({"1", "2", "3", "4"}), statuses) << drawn;
    }
}

// Who isn't drawn doesn't have to fall.
TEST_F(Waves, TheBarCountsTheBossWhoIsDrawn) {
    begin({R"({
        "1": {"condition": "setRandomBoss", "triggerGroup": [0.0], "enemy": "enemy_001",
              "formation": "form_enemy_pair", "upperLevel": -1},
        "2": {"condition": "setRandomBoss", "triggerGroup": [0.0], "enemy": "enemy_001", "upperLevel": -1},
        "3": {"condition": "setRandomBoss", "triggerGroup": [0.0], "enemy": "enemy_001",
              "formation": "form_enemy_row", "upperLevel": -1},
        "4": {"condition": "waitStartSignal", "decideFunc": "randomBoss", "decideArg": ["1", "1", "1"],
              "enemy": "enemy_001", "upperLevel": -1}
    })"});
    // Each weight is a third: 0 picks the pair, 0.5 the single enemy, 0.9 the row of three. The
    // name all is a number here and hides the fixture's method.
    for (const auto& [drawn, all] : {std::pair(0.f, 2), {0.5f, 1}, {0.9f, 3}}) {
        // Set before the area begins, because the total is checked right after it, with no frame
        // in between.
        areaRandom = drawn;
        beginArea(1);
        EXPECT_EQ(rules->EnemyProgress().TotalNum(), all) << drawn;
        // One error for each enemy that was counted, so the total and the enemies really asked for
        // have to agree.
        for (int i = 0; i < all; i++) expectError("enemy enemy_001: there is no model"); // they only would come
    }
}

TEST_F(Waves, WhoComesByChanceMayStandBehindTheRowThatDraws) {
    begin({R"({
        "1": {"condition": "waitStartSignal", "decideFunc": "randomBoss", "decideArg": ["1", "1"], "upperLevel": -1},
        "2": {"condition": "setRandomBoss", "triggerGroup": [0.0], "upperLevel": -1},
        "3": {"condition": "setRandomBoss", "triggerGroup": [0.0], "upperLevel": -1}
    })"});
    beginArea(1);
    frames(0.2f);
    // The draw finds row 2 below itself in the table. Row 3 wasn't drawn, stays uncalled and
    // doesn't hold up the end.
    EXPECT_EQ(all({"1", "2", "3"}), "dd-");
    EXPECT_TRUE(waves->IsClearedBattle());
}

TEST_F(Waves, ATableThatIsTooLongCanStillBePlayed) {
    // The closing brace is left off until all rows have been added.
    std::string rows = R"({"1": {"condition": "waitStartSignal", "upperLevel": -1})";
    for (int i = 2; i <= 300; i++)
        rows +=
            ", \"" + std::to_string(i) + R"(": {"condition": "destroyAll", "triggerGroup": [1.0], "upperLevel": -1})";
    begin({rows + "}"});
    expectError("wave_test_1 has 300 rows");
    beginArea(1);
    frames(0.5f);
    // The first 256 rows are played: 256 has fallen, while 257 never came and yet doesn't keep the
    // battle from being cleared.
    EXPECT_EQ(all({"1", "256", "257"}), "dd-");
    EXPECT_TRUE(waves->IsClearedBattle());
}

TEST_F(Waves, AnAreaGoesOnWithoutWhatIsMissing) {
    begin({R"({
        "1": {"condition": "waitStartSignal", "formation": "form_nothing", "spline": "path_nothing", "upperLevel": -1},
        "2": {"condition": "setStartMapFx", "decideFunc": "autoVColony", "decideArg": ["core_nothing"]}
    })"});
    // One error for each missing template. The area must start all the same, with group 1 empty
    // and therefore fallen.
    for (const char* name : {"form_nothing", "path_nothing", "core_nothing"})
        expectError(std::string("no template ") + name);
    beginArea(1);
    EXPECT_EQ(all({"1"}), "d");
    EXPECT_TRUE(waves->IsClearedBattle());
}

TEST_F(Waves, TheServerHearsWhoFellInEachArea) {
    const std::string wave = R"({"1": {"condition": "waitStartSignal", "upperLevel": -1}})";
    begin({wave, wave});
    DefeatLog& log = battle->LogMan()->DefeatLog();
    // Makes a group "7" that isn't in the table. It goes to the log before its members are
    // removed, so that the log can follow how each of them ends.
    const auto fight = [&](std::initializer_list<EnemyDestroyMode> ends) {
        const auto group = std::make_shared<WaveGroup>("7", base::Hash());
        std::vector<UnitBase*> members;
        // Members are numbered from 1; these numbers return as the targets in the log.
        for (size_t i = 0; i < ends.size(); i++) group->add(members.emplace_back(addTo("7", int(i) + 1)));
        group->onCreatedAll();
        log.addWaveGroup(group);
        for (size_t i = 0; i < ends.size(); i++) group->remove(members[i], ends.begin()[i], false);
    };
    beginArea(1);
    fight({EnemyDestroyMode::Exit, EnemyDestroyMode::Normal});
    beginArea(2);
    fight({EnemyDestroyMode::Normal, EnemyDestroyMode::Normal});

    std::string told;
    for (const base::Value& group : log.toListForApi().asList()) {
        told += std::to_string(group["area"].asInt()) + ":" + std::string(group["wave_id"].asText());
        for (const base::Value& member : group["targets"].asList()) told += " " + std::to_string(member.asInt());
        told += group["is_wipeout"].asBool() ? " all, " : ", ";
    }
    // Group 1 of each area is the empty one from the table: wiped out, with no targets. In area 1
    // member 1 left by Exit, so only 2 is listed and the group isn't wiped out; in area 2 both
    // fell.
    EXPECT_EQ(told, "1:1 all, 1:7 2, 2:1 all, 2:7 1 2 all, ");
}

// He waits for the end of the last enemy, whose fall is being shown.
TEST_F(Waves, WhoFallsWithTheLastEnemyHasWon) {
    begin({R"({"1": {"condition": "waitStartSignal", "upperLevel": -1}})"});
    UnitBase* boss = addTo("1", 1);
    beginArea(1);
    area->IsInAction(false);
    rules->IsPlayerAllDead(true);
    frames(0.5f);
    EXPECT_FALSE(waves->IsClearedBattle());
    EXPECT_FALSE(rules->IsGameOver());
    // The enemies must not be paused, or the last one could not finish its fall.
    EXPECT_FALSE(UnitManager::enemyPause_g);
    remove(boss);
    EXPECT_TRUE(waves->IsClearedBattle());
}

TEST_F(Waves, ABossBeyondTheAreasLevelKeepsNobodyWaiting) {
    begin({R"({
        "1": {"condition": "setRandomBoss", "triggerGroup": [0.0], "enemy": "enemy_001", "underLevel": 50,
              "upperLevel": -1},
        "2": {"condition": "setRandomBoss", "triggerGroup": [0.0], "upperLevel": -1},
        "3": {"condition": "waitStartSignal", "decideFunc": "randomBoss", "decideArg": ["10", "10"],
              "upperLevel": -1}
    })"});
    beginArea(1);
    frames(0.2f);
    // The draw falls on row 1, which its level keeps out. Row 2 doesn't step in for it, and the
    // drawing row ends without a boss, so that the battle can be cleared.
    EXPECT_EQ(all({"1", "2", "3"}), "--d");
    EXPECT_TRUE(waves->IsClearedBattle());
}

// A retry and the end of a battle wait for groups that are being made.
TEST_F(Waves, NobodyWaitsForWhoWouldComeAfterTheEnd) {
    begin({R"({
        "1": {"condition": "waitStartSignal", "upperLevel": -1},
        "2": {"condition": "destroyGroup", "triggerGroup": [1.0], "enemy": "enemy_001", "interval": 30.0,
              "upperLevel": -1}
    })"});
    // Two ways to end while group 2 is still waiting out its interval. They run one after the
    // other on the same field.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"won", [this] { waves->IsClearedBattle(true); }},
        {"begun anew", [this] { battle->end(BattleOutcome::Retried); }}};
    for (const auto& [how, end] : ends) {
        UnitBase* first = addTo("1", 1);
        UnitBase* other = addTo("9", 1); // while anybody is there, an interval counts
        beginArea(1);
        remove(first);
        frames(1);
        EXPECT_TRUE(waves->IsRunning()) << how;
        // One second of the interval of 30 has passed, so group 2 is called but not there.
        EXPECT_EQ(all({"1", "2"}), "dw") << how;
        end();
        frames(0.1f);
        // The waves have to stop within 0.1 s instead of sitting out the other 29.
        EXPECT_FALSE(waves->IsRunning()) << how;
        // Leaves the field empty for the next way to end.
        remove(other);
    }
}

// As a battle enters it: the state of what stands before the start outlives the clearing of what is sent to others.
TEST_F(Waves, SceneryCanBeWaitedFor) {
    begin({R"({
        "1": {"condition": "startCreate", "triggerGroup": [0.0], "upperLevel": -1},
        "2": {"condition": "destroyGroup", "triggerGroup": [1.0], "upperLevel": -1}
    })"});
    UnitBase* scenery = addTo("1", 1);
    areaInfo.areaNum = 1;
    expectError("there is no template "); // an area without a map
    area->setup(&areaInfo);
    // Setting up takes a number of frames; the limit of 600 turns an area that never gets ready
    // into a failure instead of an endless loop.
    for (int i = 0; i < 600 && !area->IsReady(); i++) world.frame();
    ASSERT_TRUE(area->IsReady());
    frames(1);
    EXPECT_EQ(all({"1", "2"}), "a-");
    waves->startWaveBattle();
    frames(0.2f);
    // The start must not touch the state of group 1. If it were lost, group 2 would have nothing
    // to wait for or would wait forever.
    EXPECT_EQ(all({"1", "2"}), "a-");
    remove(scenery);
    frames(0.2f);
    EXPECT_EQ(all({"1", "2"}), "dd");
}
