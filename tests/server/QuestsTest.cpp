/*
 * Plays quests over the web API as one player and checks what the server then lists, announces and
 * pays. The constructor creates her account; a test moves her on with win, with story calls or at
 * once with the owns command, and the clock command brings a later day. A start gives the game_id
 * that its end must name. What has changed is read from the end of a battle, from the lists of
 * parts, chapters and sections, and from the badges of home/top. A visit to home can use up what
 * it tells, so the order of the checks counts.
 */
#include "base/Json.h"
#include "tests/net/webapi/Samples.h"
#include "tests/server/Battles.h"
#include "tests/server/Device.h"
#include "tests/server/Packing.h"
#include <set>

using base::Value;

namespace {

// A player's way through the sections of the first chapter.
class Quests : public testing::Test {
protected:
    Quests() : server(LocalServer::beside()), device(server) { device.create(); }

    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }
    // Checks the code alone. A refusal, such as for a section that isn't open, comes with code 0
    // and status 1 in the result, which the test has to look at.
    Value call(const std::string& path, const Value& request) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    // Level 1 is the one that the answers list under "normal": a score won there is found in
    // section["normal"]["high_score"].
    static Value play(const char* section, int level) {
        return Value::map({{"quest_type", 110}, {"section_id", section}, {"level", level}});
    }
    static Value story(const char* section) { return Value::map({{"quest_type", 110}, {"section_id", section}}); }
    // Sorts the sections of the first chapter by id. One that the answer leaves out is missing
    // here too, so count() tells whether it is listed; [] would give a null Value for it.
    std::map<std::string, Value> sections() {
        const Value chapter =
            Value::map({{"quest_type", 110}, {"part_id", "part_01"}, {"chapter_id", "chapter_01_01"}});
        std::map<std::string, Value> all;
        const Value answer = call("quest/get_sections", Value::map({{"conditions", Value::list({chapter})}}));
        for (const Value& section : answer["sections"].asList()) all.emplace(section["section_id"].asText(), section);
        return all;
    }
    // Visits home and gives the number for this category, or -1 if there is no such badge, so 0
    // means that it is there and tells nothing. The visit itself can use up a talk.
    int64_t badge(int category) {
        for (const Value& badge : call("home/top", Value::map())["badges"].asList())
            if (badge["category"].asInt64() == category) return badge["value"].asInt64();
        return -1;
    }
    int64_t newStories() { return badge(43); }
    int64_t newRooms() { return badge(44); }
    // Fills the sample call with this section and level. quest_type is set last because play has
    // just written 110 into it; the event quests need 120.
    Value request(const std::string& path, const char* section, int level, int type = 110) {
        Value sample = calls["api/v2/" + path];
        for (auto [name, value] : play(section, level).asMap()) sample = sample.with(name.string(), value);
        return sample.with("quest_type", type);
    }
    // Starts a battle and ends it as won, with the game_id that ties the two calls together, and
    // gives the "detail" of the end. Each use is a whole battle of its own. Without a supporter
    // the sample's field stays as it is.
    Value win(const char* section, int level, int64_t score, const Value& supporter = {}, int type = 110) {
        Value start = request("singlequest/start_stage", section, level, type).with("party_number", 0);
        if (!supporter.isNull()) start = start.with("supporter_user_id", supporter);
        const Value game = call("singlequest/start_stage", start)["detail"]["game_id"];
        return call("singlequest/end_stage", request("singlequest/end_stage", section, level, type)
                                                 .with("game_id", game)
                                                 .with("is_win", true)
                                                 .with("score", score)
                                                 .with("defeats", Value::list({}))
                                                 .with("logs", logsOf({100, 100, 100})))["detail"];
    }
    // Marks sections 000 to 005 and 007 to 009 as done: battles with status 2 under "normal",
    // scenes with status 3 under "scenario". Sections 006, 010 and 011 are left for the tests.
    void comeToTheLastChapter() {
        Value::Map done;
        for (const char* battle : {"001", "003", "004", "005"})
            done.set(std::string("section_") + battle, Value::map({{"normal", Value::map({{"status", 2}})}}));
        for (const char* scene : {"000", "002", "007", "008", "009"})
            done.set(std::string("section_") + scene, Value::map({{"scenario", Value::map({{"status", 3}})}}));
        server.command("owns " + base::writeJson(Value::map({{"quests", done}})));
    }
    // Keeps the order of the answer and any duplicates, so a comparison with the result checks
    // both.
    static std::vector<std::string> ids(const Value& records, const char* key) {
        std::vector<std::string> all;
        for (const Value& record : records.asList()) all.emplace_back(record[key].asText());
        return all;
    }

    LocalServer server;
    Device device;
    std::map<std::string, Value> calls = sampleCalls();
};

TEST_F(Quests, HomeTellsOfTheStoryUntilSheGoesOn) {
    EXPECT_EQ(newStories(), 1);
    Value start = calls["api/v2/singlequest/start_stage"].with("party_number", 0);
    for (auto [name, value] : play("section_001", 1).asMap()) start = start.with(name.string(), value);
    call("singlequest/start_stage", start);
    EXPECT_EQ(newStories(), 0) << "she has tried it";
    win("section_001", 1, 700);
    EXPECT_EQ(newStories(), 1) << "the next one has opened";
    sections();
    EXPECT_EQ(newStories(), 1) << "she has only looked at the list";
}

TEST_F(Quests, HomeTellsOfRoomsUntilSheHasSeenTheList) {
    EXPECT_GT(newRooms(), 0);
    // Both lists together take the mark to 0. Stories are different: looking at their list leaves
    // the mark.
    for (int type : {220, 230})
        call("quest/get_parts", Value::map({{"conditions", Value::list({Value::map({{"quest_type", type}})})}}));
    EXPECT_EQ(newRooms(), 0);
}

TEST_F(Quests, HardOpensOnceNormalIsWon) {
    // In the order of the numbers that the server sends: New is 0 and Announced is 4. Hard goes
    // from 4 to 0 with the first win on normal.
    enum { New, Played, Clear, Complete, Announced };
    const auto statusOfHard = [&] { return sections()["section_001"]["hard"]["status"].asInt(); };
    EXPECT_EQ(statusOfHard(), Announced);
    call("singlequest/start_stage", request("singlequest/start_stage", "section_001", 1).with("party_number", 0));
    EXPECT_EQ(statusOfHard(), Announced) << "she has only tried";
    // The section that was played comes first in the list; the one it opens follows.
    EXPECT_EQ(win("section_001", 1, 700)["modified_sections"][0]["hard"]["status"].asInt(), New);
    EXPECT_EQ(statusOfHard(), New);
}

TEST_F(Quests, HomeSpeaksOnceOfTheFallenGiant) {
    constexpr int talk = 100;
    win("section_001", 1, 700);
    EXPECT_EQ(badge(talk), 0) << "nobody speaks of that one";
    win("section_005", 1, 700);
    // Reading takes it: the first visit gets 2, the second 0. So the value must be checked in the
    // same call that fetches it.
    EXPECT_EQ(badge(talk), 2);
    EXPECT_EQ(badge(talk), 0);
    win("section_005", 1, 900);
    EXPECT_EQ(badge(talk), 0) << "he has fallen before";
}

TEST_F(Quests, SectionsOpenOneAfterTheOther) {
    using Ids = std::vector<std::string>;
    EXPECT_EQ(sections().count("section_002"), 0u);
    EXPECT_EQ(call("singlequest/start_scenario", story("section_002"))["status"].asInt(), 1);

    const Value won = win("section_001", 1, 700);
    EXPECT_EQ(ids(won["modified_sections"], "section_id"), (Ids{"section_001", "section_002"}));
    const Value normal = sections()["section_001"]["normal"], hard = sections()["section_001"]["hard"];
    EXPECT_EQ(normal["high_score"].asInt(), 700);
    EXPECT_TRUE(normal["missions"][0].asBool());
    EXPECT_FALSE(hard["missions"][0].asBool()) << "each level has its own";

    const Value begun = call("singlequest/start_scenario", story("section_002"));
    ASSERT_EQ(begun["status"].asInt(), 0);
    EXPECT_EQ(sections().count("section_003"), 0u) << "she has only begun it";
    const Value end = story("section_002").with("game_id", begun["detail"]["game_id"]);
    const Value seen = call("singlequest/end_scenario", end)["detail"];
    EXPECT_EQ(ids(seen["modified_sections"], "section_id"), (Ids{"section_002", "section_003"}));
    EXPECT_EQ(sections().count("section_003"), 1u);
}

// A request can name what it likes.
TEST_F(Quests, TheSectionThatHasBegunEnds) {
    using Ids = std::vector<std::string>;
    // Begins section_001 and ends with section_005 in the request. The game_id decides: 001 is won
    // and 002 opens. The scene below does the same with 002 and 007.
    const Value first = call("singlequest/start_stage",
                             request("singlequest/start_stage", "section_001", 1).with("party_number", 0))["detail"];
    const Value won = call("singlequest/end_stage", request("singlequest/end_stage", "section_005", 1)
                                                        .with("game_id", first["game_id"])
                                                        .with("is_win", true)
                                                        .with("defeats", Value::list({}))
                                                        .with("logs", logsOf({100, 100, 100})))["detail"];
    EXPECT_EQ(ids(won["modified_sections"], "section_id"), (Ids{"section_001", "section_002"}));
    const Value begun = call("singlequest/start_scenario", story("section_002"))["detail"],
                seen = call("singlequest/end_scenario", story("section_007").with("game_id", begun["game_id"]));
    EXPECT_EQ(ids(seen["detail"]["modified_sections"], "section_id"), (Ids{"section_002", "section_003"}));
}

TEST_F(Quests, PartAndChapterAreNewWhileSomethingInThemIs) {
    enum { New, Played, Clear };
    // Asks for parts and for chapters with one condition each and checks the first entry of both;
    // the name of the list is also the key in the answer.
    const auto expect = [&](int status, const char* why) {
        const Value story = Value::map({{"quest_type", 110}});
        for (const auto& [list, asked] : {std::pair("parts", story), {"chapters", story.with("part_id", "part_01")}}) {
            const Value answer =
                call(std::string("quest/get_") + list, Value::map({{"conditions", Value::list({asked})}}));
            EXPECT_EQ(answer[list][0]["status"].asInt(), status) << list << ": " << why;
        }
    };
    expect(New, "she has played nothing");
    // One untried section is enough for New. After this start nothing open is untried, so both
    // lists say Played; the win opens section_002 and both say New again.
    call("singlequest/start_stage", request("singlequest/start_stage", "section_001", 1).with("party_number", 0));
    expect(Played, "she has tried the only one that is open");
    win("section_001", 1, 700);
    expect(New, "the next one has opened");
}

TEST_F(Quests, AWonBattleTellsOnceWhichChapterItOpens) {
    // With these done, only the win in section_006 is wanting to open chapter_02_02.
    Value::Map done;
    for (const char* battle : {"001", "003", "004", "005"})
        done.set(std::string("section_") + battle, Value::map({{"normal", Value::map({{"status", 2}})}}));
    for (const char* scene : {"000", "002", "007", "008"})
        done.set(std::string("section_") + scene, Value::map({{"scenario", Value::map({{"status", 3}})}}));
    server.command("owns " + base::writeJson(Value::map({{"quests", done}})));
    EXPECT_EQ(base::writeJson(win("section_006", 1, 700)["open_chapter_ids"]), R"(["chapter_02_02"])");
    EXPECT_TRUE(win("section_006", 1, 700)["open_chapter_ids"].empty());
}

// The second half of the last chapter comes a week later, and the list says when.
TEST_F(Quests, TheLastSceneIsAnnounced) {
    comeToTheLastChapter();
    // Gives -1 if section_011 isn't in the list at all, which is not the same as Announced: the
    // list must show it before it can be played.
    const auto statusOfLast = [&] {
        const auto chapter = Value::map({{"quest_type", 110}, {"part_id", "part_02"}, {"chapter_id", "chapter_02_02"}});
        const Value all = call("quest/get_sections", Value::map({{"conditions", Value::list({chapter})}}))["sections"];
        for (const Value& section : all.asList())
            if (section["section_id"].asText() == "section_011") return section["scenario"]["status"].asInt();
        return -1;
    };
    constexpr int Announced = 4, New = 0;
    win("section_006", 1, 700);
    EXPECT_EQ(statusOfLast(), Announced);
    win("section_010", 1, 700);
    EXPECT_EQ(badge(100), 6) << "the girls wait, too";
    // The battles before it are won, yet the start is refused until the week has passed.
    EXPECT_EQ(call("singlequest/start_scenario", story("section_011"))["status"].asInt(), 1);
    server.command("clock +7d");
    EXPECT_EQ(newStories(), 1) << "home tells of it";
    EXPECT_EQ(statusOfLast(), New);
    EXPECT_EQ(call("singlequest/start_scenario", story("section_011"))["status"].asInt(), 0);
}

TEST_F(Quests, HomeSpeaksOfWaitingWhileThereIsSomethingToWaitFor) {
    constexpr int talk = 100;
    comeToTheLastChapter();
    win("section_006", 1, 700);
    EXPECT_EQ(badge(talk), 4) << "the other talks stay";
    win("section_010", 1, 700);
    server.command("clock +8d");
    EXPECT_EQ(badge(talk), 0);
    // Puts the clock back to before the day that was waited for. The talk stays at 0 all the same.
    server.command("clock clear");
    EXPECT_EQ(badge(talk), 0) << "it is over, and doesn't come later";
}

TEST_F(Quests, WhatAnEventHasAnnouncedIsThereOnItsDay) {
    const Value chapter =
        Value::map({{"quest_type", 120}, {"part_id", "event_001"}, {"chapter_id", "chapter_event_002"}});
    // The last entry is taken as the giant. It is listed without a single win and changes from 4
    // to 0 by the clock alone.
    const auto statusOfGiant = [&] {
        const Value all = call("quest/get_sections", Value::map({{"conditions", Value::list({chapter})}}))["sections"];
        EXPECT_EQ(all.size(), 2u) << "the first one and the giant: she has won nothing";
        return all[all.size() - 1]["normal"]["status"].asInt();
    };
    constexpr int Announced = 4, New = 0;
    EXPECT_EQ(statusOfGiant(), Announced);
    server.command("clock +7d");
    EXPECT_EQ(statusOfGiant(), New);
}

TEST_F(Quests, TheFirstTimeIsRewardedOnce) {
    // The two battles run in the order they are written. The second scores 300, less than the
    // first, so it can show that the 700 isn't overwritten.
    const Value first = win("section_001", 1, 700), second = win("section_001", 1, 300);
    EXPECT_FALSE(first["clear_rewards"].empty());
    EXPECT_FALSE(first["complete_rewards"].empty());
    EXPECT_TRUE(second["clear_rewards"].empty());
    EXPECT_TRUE(second["complete_rewards"].empty());
    EXPECT_EQ(sections()["section_001"]["normal"]["high_score"].asInt(), 700) << "the best one stays";
}

// Who falls shows what the end gives, also in another try.
TEST_F(Quests, EveryTreasureHasItsEmber) {
    // A multiset, because the same thing can drop twice and the order doesn't matter. Amounts
    // aren't compared.
    const auto namesOf = [](const Value& treasures) {
        std::multiset<std::string> names;
        for (const Value& treasure : treasures.asList()) names.emplace(treasure["catalog_id"].asText());
        return names;
    };
    const auto planned = [&](const Value& answer) {
        std::multiset<std::string> names;
        // The plan has treasures in two places: those for a whole group and those for each member
        // who falls. Both are needed to match the single list of the result.
        for (const Value& group : answer["detail"]["drop_plan"].asList()) {
            names.merge(namesOf(group["wipeout_treasures"]));
            for (const Value& member : group["defeats"].asList()) names.merge(namesOf(member["treasures"]));
        }
        return names;
    };
    const Value begun =
        call("singlequest/start_stage", request("singlequest/start_stage", "section_001", 1).with("party_number", 0));
    const Value retry = calls["api/v2/singlequest/retry_stage"].with("game_id", begun["detail"]["game_id"]);
    EXPECT_EQ(planned(call("singlequest/retry_stage", retry)), planned(begun));
    // win starts another battle in the same section, and its treasures still match the plan of the
    // first.
    EXPECT_EQ(namesOf(win("section_001", 1, 700)["treasures"]), planned(begun));
    // Two empty sets would be equal, too.
    EXPECT_FALSE(planned(begun).empty());
}

TEST_F(Quests, WhoFallsWhileTheGameClosesCanGoOn) {
    const Value begun =
        call("singlequest/start_stage", request("singlequest/start_stage", "section_001", 1).with("party_number", 0));
    server.command("closes 1");
    for (const char* way : {"singlequest/continue_stage", "singlequest/retry_stage"})
        call(way, calls[std::string("api/v2/") + way].with("game_id", begun["detail"]["game_id"]));
}

TEST_F(Quests, ASupporterBringsWhatTheListPromised) {
    const Value helper = call("singlequest/get_stage_info", play("section_001", 1))["supporters"][0];
    // What one battle brought, from the before and after of its own end, so earlier gold doesn't
    // matter.
    const auto gold = [](const Value& detail) {
        return detail["after"]["resource"]["gold"].asInt64() - detail["before"]["resource"]["gold"].asInt64();
    };
    win("section_001", 1, 0); // the first time brings more
    // The same battle without and with the helper, so that the difference is the support reward
    // alone: with 100 and 130 gold it would be 30.
    const int64_t alone = gold(win("section_001", 1, 0));
    const Value together = win("section_001", 1, 0, helper["profile"]["user_id"]);
    EXPECT_EQ(gold(together) - alone, helper["support_reward"]["amount"].asInt64());
    const Value& treasures = together["treasures"];
    EXPECT_TRUE(Value::alike(treasures[treasures.size() - 1]["amount"], helper["support_reward"]["amount"]))
        << "the result lists it";
}

TEST_F(Quests, AStageSaysWhoseGirlsHelp) {
    const auto helpers = [](const Value& info) {
        // A run of the same kind gives one letter: two NPCs and then three players give "sp".
        // Kinds that alternate would give "sps" and fail.
        std::string whose; // one letter for each kind, in their order
        for (const Value& one : info["supporters"].asList())
            if (const char kind = one["is_npc"].asBool() ? 's' : 'p'; whose.empty() || whose.back() != kind)
                whose += kind;
        return whose;
    };
    const Value hex = Value::map({{"frontier_id", "fro_std_001"}, {"map_id", "fro_map_001"}, {"hex_id", 2}});
    const auto change = [this](const char* table, const char* row, const Value& support) {
        repack(server, std::string("tables/") + table + ".json",
               [&](const Value& rows) { return rows.with(row, rows[row].with("supportType", support)); });
    };
    EXPECT_EQ(helpers(call("frontier/get_stage_info", hex)), "sp") << "its row says nothing";
    // By supportType: 0 is nobody, 1 NPCs, 2 players and 3 both, NPCs first.
    const char* const wanted[] = {"", "s", "p", "sp"};
    for (int support = 0; support < 4; support++) {
        change("story_quest_level", "section_001_normal", support);
        change("fro_map_001_hex", "2", support);
        EXPECT_EQ(helpers(call("singlequest/get_stage_info", play("section_001", 1))), wanted[support]);
        EXPECT_EQ(helpers(call("frontier/get_stage_info", hex)), wanted[support]);
        const Value battle = play("section_001", 1).with("party_number", 0).with("supporter_user_id", -7);
        EXPECT_EQ(call("singlequest/start_stage", battle)["detail"]["support_type"].asInt(), support);
    }
}

TEST_F(Quests, WhoLendsACharacterIsThankedOnce) {
    Device friendOfHers(server);
    friendOfHers.device = "device-2";
    friendOfHers.create();
    call("user/follow", Value::map({{"target_user_id", friendOfHers.user}}));
    for (int battle = 0; battle < 2; battle++) win("section_001", 1, 0, friendOfHers.user);
    const auto top = [&] { return friendOfHers.call("api/v2/home/top", Value::map()).result; };
    const Value home = top();
    // Counts battles, not people: the same player has borrowed twice. 300 gold for 2 makes 150
    // each. The first visit home pays it out, and the second has nothing left to tell.
    EXPECT_EQ(home["support_reward"]["headcount"].asInt(), 2);
    EXPECT_EQ(home["support_reward"]["amount"].asInt(), 300);
    EXPECT_EQ(home["resource"]["gold"].asInt(), 5000 + 300);
    EXPECT_TRUE(top()["support_reward"].isNull());
}

TEST_F(Quests, SomeCharactersBringMoreToAFesta) {
    const auto advantages = [&](const char* section, int type) {
        return call("singlequest/get_stage_info", play(section, 1).with("quest_type", type))["advantage_units"].size();
    };
    EXPECT_EQ(advantages("section_001", 110), 0u) << "it doesn't belong to the festa";
    EXPECT_GT(advantages("section_event_002", 120), 0u);
    // Sums the amounts by the character who brought them; treasures without an advantage_unit_id
    // are left out.
    std::map<std::string, int64_t> more;
    for (const Value& treasure : win("section_event_002", 1, 0, {}, 120)["treasures"].asList())
        if (const Value* unit = treasure.find("advantage_unit_id"))
            more[std::string(unit->asText())] += treasure["amount"].asInt64();
    EXPECT_EQ(more, (std::map<std::string, int64_t>{{"cbase_005_01", 20}, {"cbase_007_01", 10}}));
    const Value festa = call("festa/get_info", Value::map({{"festa_id", "festa_002"}}));
    EXPECT_EQ(festa["user_festa"]["point"].asInt(), 130);
}

// So there is a choice each evening: what she builds next decides where she goes.
TEST_F(Quests, EachBattleOfTheMarketPaysOtherThings) {
    using Goods = std::map<std::string, int64_t>;
    const auto owned = [&] {
        Value::Map asked;
        for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) asked.set(block, true);
        const Value answer = call("user/get_property", Value(asked));
        // Goods that the answer doesn't list are missing here; reading them with [] then gives 0,
        // so the differences below hold for them also.
        Goods all;
        for (const Value& one : answer["festa_resources"].asList())
            all[std::string(one["festa_resource_id"].asText())] = one["amount"].asInt64();
        return all;
    };
    win("section_event_002", 1, 0, {}, 120);
    Goods before = owned();
    EXPECT_EQ(before["fer_wood"], 5);
    win("section_event_023", 1, 0, {}, 120);
    Goods after = owned();
    EXPECT_EQ(after["fer_wood"] - before["fer_wood"], 15);
    EXPECT_EQ(after["fer_paper"], before["fer_paper"]);
    EXPECT_GT(after["fep_lantern"], before["fep_lantern"]);
}

TEST_F(Quests, FansOfACharacterGetHerTitlesInBattles) {
    int rewarded = 0;
    // Twelve battles are enough to reach the title at 100 points, and no later one may give it
    // again: the count has to be exactly 1.
    for (int battle = 1; battle <= 12; ++battle) {
        const Value detail = win("section_001", 1, 100);
        for (const Value& id : detail["actress_point_reward_ids"].asList()) {
            if (id["id"].asText() != "fan_ako_100") continue;
            rewarded++;
            for (const Value& actress : detail["after"]["actresses"].asList())
                if (actress["actress_id"].asText() == "actress_005_001") {
                    // At least, because a battle can carry the points past 100.
                    EXPECT_GE(actress["actress_point"].asInt(), 100);
                }
        }
    }
    EXPECT_EQ(rewarded, 1);
}

}
