/*
 * Does what the missions, achievements, bingo cells and stage missions of the sample world ask
 * for, and checks that each of them can be fulfilled and rewarded. The tests read the world's own
 * tables, turn a row into a category and a number of times, and let act() carry that out with
 * ordinary device calls. Battles are reported as logs that the test makes up, so their outcome is
 * chosen and not played. The requests start from recorded samples in which only the fields that
 * matter are replaced.
 */
#include "base/File.h"
#include "base/Json.h"
#include "tests/net/webapi/Samples.h"
#include "tests/server/Battles.h"
#include "tests/server/Device.h"
#include <filesystem>
#include <fstream>

using base::Value;

namespace {

// Whatever the world asks a player to do: here she does it, through the calls of her device, and gets what it brings.
class Deeds : public testing::Test {
protected:
    // The means are given before the player is created, and in such amounts that buying, drawing
    // and enhancing many times don't fail for lack of them.
    Deeds() : server(LocalServer::beside()), device(server) {
        server.command(R"(owns {"resource": {"gold": 1000000, "gem": 100000, "energy": 1000000}})");
        server.command(R"(owns {"items": [{"item_id": "cube_001_01", "amount": 90}]})");
        device.create();
    }
    // Runs after each test of this fixture, so an error in the log fails even a test whose own
    // checks have passed. Comparing with an empty list prints the messages.
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }

    // Reads the table from the world's files and not from the server, so the expectations follow
    // when a row is added or changed.
    static Value rows(const std::string& table) {
        return base::readJson(base::readFile(LocalServer::world() / ("tables/" + table + ".json")).value());
    }
    Value call(const std::string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    // Starts a stage, reports it as won with the given logs, and gives the detail of the end. The
    // end must carry the game_id that the start has handed out.
    Value win(int type, const std::string& section, int level, const Value& logs) {
        const auto with = [&](const char* path) {
            return calls[path].with("quest_type", type).with("section_id", section).with("level", level);
        };
        const auto start = [&] {
            return call("singlequest/start_stage", with("api/v2/singlequest/start_stage").with("party_number", 0));
        };
        Value begun = start();
        // Status 1 means that the stage isn't open now. The clock then goes on by three days, at
        // most ten times, which is 30 days in all. It isn't turned back, so later calls of the
        // test happen on the later day.
        for (int day = 0; begun["status"].asInt() == 1 && day < 28;
             day += 3) { // events take turns, and parts open later
            server.command("clock +3d");
            begun = start();
        }
        return call("singlequest/end_stage", with("api/v2/singlequest/end_stage")
                                                 .with("game_id", begun["detail"]["game_id"])
                                                 .with("is_win", true)
                                                 .with("defeats", Value::list({}))
                                                 .with("logs", logs))["detail"];
    }
    void playTogether() {
        // One player is enough: she opens a lobby, enters the game alone and reports its end
        // herself. The lobby's id leads to the game, and the game's id goes into the calls that
        // follow.
        const Value room =
            call("matching/create_lobby", Value::map({{"quest_type", 230},
                                                      {"section_id", "section_multi_001"},
                                                      {"level_range", 0},
                                                      {"multi_level_range", 0},
                                                      {"access_level", 0},
                                                      {"party_number", 0},
                                                      {"comment", ""},
                                                      {"tags", Value::map({{"rank", 1}, {"round", 0}})}}));
        const Value user = Value::map({{"user_id", device.user}});
        const Value game =
            call("multiquest/prepare_start_stage",
                 Value::map({{"lobby_id", room["lobby"]["lobby_id"]}, {"entry_users", Value::list({user})}}));
        // Sends one step of the game from its sample. Only the samples that have logs are reports
        // of a result, and these are made a victory in which the enemies' log is the test's own.
        const auto tell = [&](const char* name) {
            const Value map = calls[std::string("api/v2/multiquest/") + name];
            const Value request = map.with("game_id", game["detail"]["game_id"]);
            call(std::string("multiquest/") + name,
                 !map.contains("logs")
                     ? request
                     : request.with("is_win", true).with("defeats", Value::list({})).with("logs", logsOf({100})));
        };
        // The order is that of a real game, and each step relies on the one before.
        for (const char* name : {"start_stage", "prepare_end_stage", "end_stage"}) tell(name);
    }
    // As often as an achievement, a mission of the day or a cell of the bingo card asks for.
    void act(int64_t category, int64_t times) {
        // The numbers under which the tables name what is to be done. They must agree with the
        // column "category" and with the deeds in bingo.json.
        enum {
            Sword = 10,
            Sell = 20,
            Analyze = 30,
            Enhance = 40,
            Together = 50,
            Win = 60,
            Draw = 110,
            Exchange = 120,
            Spend = 130
        };
        const auto exchange = [&](const char* group, const char* offer, int64_t amount) {
            return call("item/exchange", calls["api/v2/item/exchange"]
                                             .with("group_id", group)
                                             .with("exchange_id", offer)
                                             .with("amount", amount))["rewards"][0];
        };
        // Here the number is an amount of gold and not a count, so one purchase takes the place of
        // the loop. It is rounded up at 800 for a sword: 5000 gold make (5000 + 799) / 800 = 7
        // swords, which cost 5600.
        if (category == Spend) return void(exchange("exg_member", "exg_member_sword", (times + 799) / 800));
        for (int64_t i = 0; i < times; i++) switch (category) {
            case Sword:
            // One victory serves both categories, as Sword has no body of its own and falls
            // through to this line.
            case Win: win(110, "section_001", 1, logsOf({100, 100, 100})); break;
            case Sell: {
                // Buys the sword it is going to sell, so the ones she fights with stay hers. The
                // number of the new sword comes from the reward.
                const Value sword = exchange("exg_member", "exg_member_sword", 1);
                call("armament/sell", Value::map({{"weapon_numbers", Value::list({sword["number"]})},
                                                  {"equipment_numbers", Value::list({})},
                                                  {"catalog_ids", Value::list({})}}));
                break;
            }
            case Analyze:
                call("analyze/request_order",
                     Value::map(
                         {{"orders", Value::list({Value::map({{"order_index", 0}, {"catalog_id", "cube_001_01"}})})}}));
                // Finishes the order at once for gems, which leaves place 0 free for the next turn
                // of the loop.
                call("analyze/force_ready", Value::map({{"order_index", 0}, {"cost_case", "gem"}}));
                break;
            case Enhance: call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}})); break;
            case Together: playTogether(); break;
            case Draw:
                call("gacha3/lot",
                     Value::map({{"gacha_group_id", "gch_member"}, {"lot_case", "single"}, {"cost_case", "gem"}}));
                break;
            case Exchange: exchange("exg_supply", "exg_supply_gold", 1); break;
            // A category that is new in a table ends here with its number, and has to be added
            // above. FAIL() returns from the function, which is why act() must be void.
            default: FAIL() << "nobody knows how to do " << category;
            }
    }

    // A battle like any other, but for what is told here.
    struct Battle {
        // The values of an ordinary battle. A test names only the fields in which its battle
        // differs, such as {.hurt = 0}.
        const char* section = "section_001";
        int hurt = 5, balls = 0;
        int64_t helper = -7;
        int party = 0;
    };
    void fight(const Battle& battle) {
        Value logs = logsOf({100, 100, 100});
        logs = logs.with("taken_damage", Value::list({Value::map({{"slot", 0}, {"value", battle.hurt}})}));
        // With 0 balls the log of fallen enemies stays as logsOf() has made it; it isn't replaced
        // by an entry with the value 0.
        if (battle.balls)
            logs = logs.with(
                "defeat_enemy",
                Value::list({Value::map({{"enemyId", "enemy_011"}, {"value", battle.balls}})})); // named by its base
        const Value quest = Value::map({{"quest_type", 110}, {"section_id", battle.section}, {"level", 1}});
        const Value begun = call("singlequest/start_stage",
                                 quest.with("party_number", battle.party).with("supporter_user_id", battle.helper));
        call("singlequest/end_stage", quest.with("game_id", begun["detail"]["game_id"])
                                          .with("is_win", true)
                                          .with("defeats", Value::list({}))
                                          .with("logs", logs));
    }
    void fightInFrontier(int place) {
        const Value hex = Value::map({{"frontier_id", "fro_std_001"}, {"hex_id", place}});
        const Value begun = call("frontier/start_stage", hex.with("party_number", 0).with("supporter_user_id", -7));
        // Leaves only this function when the hex can't be started. The test itself goes on, but
        // counts as failed.
        ASSERT_EQ(begun["status"].asInt(), 0);
        call("frontier/end_stage", Value::map({{"game_id", begun["detail"]["game_id"]},
                                               {"is_win", true},
                                               {"defeats", Value::list({})},
                                               {"logs", logsOf({100, 100, 100})}}));
    }
    // How far the cell of that category is.
    int64_t cell(const std::string& category) {
        // The answer of the server knows a cell by its position, the table also knows its
        // category. So the row is searched by category first, and its key, read as a number, then
        // gives the position to look for. Asking for the card also brings its rewards.
        const Value detail = call("home/bingo")["detail"];
        for (auto [position, row] : rows("bingo_001_missions").asMap())
            if (row["categoryId"].asText() == category)
                for (const Value& mission : detail["bingo_card"]["missions"].asList())
                    if (mission["position"].asInt() == std::stoi(position.string()))
                        return mission["progression_value"].asInt64();
        ADD_FAILURE() << "no cell of " << category;
        // No cell can be at -1, so the comparisons of the callers fail visibly too.
        return -1;
    }

    LocalServer server;
    Device device;
    // Requests by path. Looking up a path that isn't there with [] adds an empty value instead of
    // failing, so a misspelt path shows only in the answer of the server.
    std::map<std::string, Value> calls = sampleCalls();
};

TEST_F(Deeds, EveryMissionOfTheDayCanBeDone) {
    // The deeds of one mission may also count for another. That does no harm, since doing more
    // than is asked for still fulfils it.
    for (auto [id, mission] : rows("daily_mission").asMap())
        act(mission["category"].asInt64(), mission["value2"].asInt64());
    const Value open = call("dailymission/get_missions");
    std::vector<Value> numbers;
    for (const Value& mission : open["missions"].asList()) {
        // Status 1 means done and not yet rewarded.
        EXPECT_EQ(mission["reward_status"].asInt(), 1) << mission["mission_id"].asText();
        numbers.push_back(mission["mission_number"]);
    }
    // There may be more rewards than missions, so this is a lower bound.
    EXPECT_GE(call("dailymission/end_missions", Value::map({{"mission_numbers", numbers}}))["received_rewards"].size(),
              numbers.size());
}

TEST_F(Deeds, EveryAchievementAndEachCellOfTheCardCanBeDone) {
    const Value achievements = rows("achievement_mission"), card = rows("bingo_001_missions");
    const Value running = base::readJson(base::readFile(LocalServer::world() / "bingo.json").value());
    // For each category only the greatest number is kept. If one row asks for 3 victories and
    // another for 10, ten are enough for both, and nothing is done thirteen times.
    std::map<int64_t, int64_t> most;
    for (auto [id, row] : achievements.asMap())
        most[row["category"].asInt64()] = std::max(most[row["category"].asInt64()], row["value1"].asInt64());
    for (auto [id, cell] : card.asMap()) {
        // A cell with more than one value asks for something particular besides a number. act()
        // can't do that; the battles after the loop are made for these.
        if (cell["values"].size() > 1) continue; // below
        // A cell names its category by a word, and bingo.json turns the word into the number that
        // act() and the achievements use. The entry is shared with them, so the greater demand
        // wins.
        int64_t& times = most[running["deeds"][std::string(cell["categoryId"].asText()).c_str()].asInt64()];
        times = std::max<int64_t>(times, std::stoll(std::string(cell["values"][0].asText())));
    }
    for (auto [category, times] : most) act(category, times);
    // Three victories in one section and two in the other, all without a hit and with five fallen
    // enemies each, so that one battle serves several cells.
    for (int i = 0; i < 5; ++i) fight({.section = i < 3 ? "section_003" : "section_005", .hurt = 0, .balls = 5});
    // Hex 2 is taken first, then the fights at 3 and 10 follow in this order.
    call("frontier/occupy_hex", Value::map({{"frontier_id", "fro_std_001"}, {"hex_id", 2}}));
    for (const int place : {3, 10}) fightInFrontier(place);
    for (int i = 0; i < 2; ++i)
        call("armament/enhance", Value::map({{"weapon_number", 6}, {"equipment_number", 0}, {"gold", 10}}));

    std::set<std::string> received;
    // The list is read anew until a whole pass finds nothing to collect, because a reward can open
    // a further mission. It ends because a mission that has been collected no longer has status 1.
    for (bool isMore = true; isMore;) { // one may open the next
        isMore = false;
        const Value open = call("achievement/get_missions");
        for (const Value& mission : open["missions"].asList()) {
            if (mission["reward_status"].asInt() != 1) continue;
            isMore = true;
            const Value ids = Value::list({mission["mission_id"]});
            EXPECT_FALSE(
                call("achievement/end_missions", Value::map({{"mission_ids", ids}}))["received_rewards"].empty());
            received.emplace(mission["mission_id"].asText());
        }
    }
    // Compared with the table and not with the server's list, so an achievement that never became
    // visible is found as well.
    for (auto [id, row] : achievements.asMap()) EXPECT_TRUE(received.contains(id.string())) << id.string();

    const Value detail = call("home/bingo")["detail"];
    EXPECT_EQ(detail["mission_rewards"].size(), card.size());
    EXPECT_EQ(detail["line_rewards"].size(), 12u);
}

TEST_F(Deeds, ACellCountsOnlyWhatItAsksFor) {
    // For each cell a battle that counts and one that doesn't. The two differ in exactly one
    // field, so that field alone must decide.
    const struct {
        const char* cell;
        Battle counts, doesNot;
    } cells[] = {
        // none is full before its turn
        {"bingo_with", {}, {.party = 2}},
        {"bingo_gear", {}, {.party = 2}},
        {"bingo_element", {}, {.party = 1}},
        {"bingo_manner", {.hurt = 0}, {.hurt = 1}},
        {"bingo_section", {.section = "section_003"}, {.section = "section_001"}},
        {"bingo_chapter", {.section = "section_005"}, {.section = "section_001"}},
        {"bingo_fell", {.balls = 1}, {.balls = 0}},
    };
    for (const auto& [name, counts, doesNot] : cells) {
        const int64_t before = cell(name);
        // The battle that doesn't count comes first and must leave the cell alone; the other must
        // then raise it by exactly one. If the order were turned, a cell that is full after the
        // first battle would hide a wrong count.
        fight(doesNot);
        EXPECT_EQ(cell(name), before) << name;
        fight(counts);
        EXPECT_EQ(cell(name), before + 1) << name;
    }
}

TEST_F(Deeds, AVictoryWithOthersIsAVictory) {
    // Both are read before the one game, which has to raise each of them by one: it is a victory
    // and also one with others.
    const int64_t before = cell("bingo_clear"), together = cell("bingo_multi");
    playTogether();
    EXPECT_EQ(cell("bingo_clear"), before + 1);
    EXPECT_EQ(cell("bingo_multi"), together + 1);
}

// Its author has added a kind of cell, and forgotten to say what it counts.
TEST_F(Deeds, ACellThatNobodyCountsLeavesTheOthers) {
    const Value running = base::readJson(base::readFile(LocalServer::world() / "bingo.json").value());
    // A server of its own, as the file has to be wrong from the start. The check in TearDown looks
    // only at the server of the fixture, so the log of this one is checked here.
    LocalServer other = LocalServer::beside(
        {{"bingo.json", base::writeJson(running.with("deeds", running["deeds"].without("bingo_clear")))}});
    Device player(other);
    player.create();
    const Value detail = player.call("api/v2/home/bingo", Value::map()).result["detail"];
    // The uncounted cell still has its place on the card; it only can't be filled.
    EXPECT_EQ(detail["bingo_card"]["missions"].size(), rows("bingo_001_missions").size());
    EXPECT_EQ(other.errors(), std::vector<std::string>());
}

TEST_F(Deeds, MissionsOfAStageAskForMoreThanAVictory) {
    // The story and the events keep their sections and levels in different tables of the same
    // shape, so one loop can go through both.
    const struct {
        int type;
        const char *sections, *levels;
    } families[] = {{110, "story_quest_section", "story_quest_level"},
                    {120, "update_ev_sgl_quest_section", "update_ev_sgl_quest_level"}};
    // Several sections or levels may lead to the same stage. Its missions are rewarded once for a
    // player, so a stage that has been played already must be passed over.
    std::set<std::string> stages;
    // The indexes of the missions that this one battle has fulfilled. Those rewarded in an earlier
    // battle aren't in the answer again.
    const auto fulfilled = [](const Value& detail) {
        std::vector<int64_t> indexes;
        for (const Value& mission : detail["stage_missions"].asList()) {
            indexes.push_back(mission["index"].asInt64());
            EXPECT_FALSE(mission["rewards"].empty());
        }
        return indexes;
    };
    using Indexes = std::vector<int64_t>;
    for (const auto& [type, sections, levels] : families) {
        const Value all = rows(levels);
        for (auto [id, section] : rows(sections).asMap())
            for (const auto& [level, name] : {std::pair(1, "normal"), {2, "hard"}}) {
                // A section names its level rows in the columns "normal" and "hard". It may lack
                // one of them, and a level without stage missions has nothing to test.
                const Value* row = section.contains(name) ? all.find(section[name].asText()) : nullptr;
                if (!row || !row->contains("stageMission1")) continue;
                if (!stages.emplace((*row)["questId"].asText()).second) continue;
                // Columns aren't enemies, however many of them somebody slow shoots down.
                const auto play = [&](const Value& logs) {
                    // One sign, the time of the first area, decides the rest of the report. A
                    // quick battle fells fifty real enemies and ends with the special attack; a
                    // slow one only shoots down fifty columns and must get nothing for them.
                    const bool isQuick = logs["area_clear_time"][0].asInt() < 20;
                    const Value fallen = Value::map({{"enemyId", isQuick ? "enemy_011" : "enemy_912"}, {"value", 50}});
                    const Value finish = Value::map({{"slot", 0}, {"value", isQuick}});
                    return fulfilled(win(type, id.string(), level,
                                         logs.with("defeat_enemy", Value::list({fallen}))
                                             .with("sp_skill_finish", Value::list({finish}))));
                };
                SCOPED_TRACE(id.string() + " " + name);
                // The four battles build on each other. The first is a bare victory with one girl
                // fallen and gives 0. In the second all three stand, which gives 1; in the third
                // one has fallen again but it is quick, which gives 2. The last would fulfil all
                // three and gives nothing more. In another order a battle would bring several
                // indexes at once.
                EXPECT_EQ(play(logsOf({100, 0, 100}, 600, 20)), Indexes{0})
                    << "one has fallen, and it took ten minutes and sixty hits";
                EXPECT_EQ(play(logsOf({100, 80, 100}, 600, 20)), Indexes{1});
                EXPECT_EQ(play(logsOf({100, 0, 100}, 20)), Indexes{2});
                EXPECT_EQ(play(logsOf({100, 80, 100}, 20)), Indexes{}) << "each is rewarded once";
            }
    }
    // Guards the loops above: if a table or column changed its name, they would pass over
    // everything and the test would succeed without a battle.
    EXPECT_GE(stages.size(), 7u);
}

}
