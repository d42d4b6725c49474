/*
 * Moves a local server's clock and looks, through the calls of a device, at what comes, ends,
 * starts anew or stays as it was. The fixture starts a server with its own dated files and one
 * player. The tests change server state by text commands such as "clock +1d" or "owns {...}", then
 * read the answers to ordinary game calls. The clock only moves by differences, so a test's
 * commands add up and their order matters. Later tests spoil or swap data files under a running
 * server, and check that the damage stays small and is logged. The last test runs on the sample
 * world without these dated files.
 */
#include "base/File.h"
#include "tests/server/Device.h"
#include "tests/server/Packing.h"
#include <functional>

using base::Value;

namespace {

// What has a date in these tests, whatever the sample world's dates are.
std::map<std::string, std::string> datedFiles() {
    // The path is relative, so the tests have to run from the directory above tests;
    // directory_iterator throws if the folder isn't there. Keys are bare file names, and
    // subfolders aren't entered.
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator("tests/server/days"))
        files[entry.path().filename()] = base::readFile(entry.path()).value();
    return files;
}

// What comes with time: the daily login, and side jobs.
class Days : public testing::Test {
protected:
    // The player is made in the constructor, so a test body starts on day 0 with somebody who
    // already exists.
    Days() : server(LocalServer::beside(datedFiles())), device(server) { device.create(); }
    // A code other than 0 marks the test as failed but doesn't stop it: the result is still
    // returned, and later checks run on whatever it holds. The path in the message tells which
    // call it was.
    Value call(const std::string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    // The names of all that a player finds today that has a date.
    std::set<std::string> found() {
        // Gathers ids from home, the login sheets, the exchange, the gacha and the quests into one
        // set, so a name that two answers mention counts once. The bingo card goes in under a
        // fixed word instead of an id. The call of home/top isn't a mere look: it is a visit, and
        // the first visit of a day brings the greeting.
        std::set<std::string> names;
        const auto add = [&](const Value& record, const char* key) { names.emplace(record[key].asText()); };
        const Value top = call("home/top"), now = call("eventlogin/get_progress");
        if (top.contains("festa")) add(top["festa"], "festa_id");
        if (top.contains("count_down")) add(top["count_down"], "count_down_id");
        if (top.contains("bingo_info")) names.insert("bingo");
        for (const Value& banner : top["banners"].asList()) add(banner, "banner_id");
        for (const Value& event : now["event_progresses"].asList())
            add(event["event_progress"]["detail"], "event_login_id");
        for (const Value& group : call("item/get_exchange_list")["groups"].asList()) add(group, "group_id");
        for (const Value& gacha : call("gacha3/get_list")["headers"].asList()) add(gacha, "gacha_group_id");
        // Narrows the chapters to one kind and one part, that of the events; without this the set
        // would depend on other quests too.
        const Value events = Value::map({{"quest_type", 120}, {"part_id", "event_001"}});
        const Value quests = call("quest/get_chapters", Value::map({{"conditions", Value::list({events})}}));
        // A frontier or chapter with the status Announced is listed before it can be played. It is
        // passed over, so the first day in a test's table is the day it opens and not the day it
        // is first shown.
        for (const Value& frontier : quests["frontieres"].asList())
            if (frontier["status"].asInt() != Announced) add(frontier, "frontier_id");
        for (const Value& chapter : quests["chapters"].asList())
            if (chapter["status"].asInt() != Announced) add(chapter, "chapter_id");
        return names;
    }
    static constexpr int Announced = 4;

    // The server has to stand before the device: members are built in the order of their
    // declaration, and the device is given the server. They are taken down the other way round, so
    // the device goes first.
    LocalServer server;
    Device device;
};

TEST_F(Days, WhatHasADateComesAndEndsOnItsDay) {
    const struct {
        const char* name;
        // The first day counts and the last doesn't, both taken within a round of so many days.
        // With 14, 28, 28 festa_001 is there on days 14 to 27 and away on day 28, where festa_002
        // with 0, 14, 28 starts its second round. A round longer than the tested days, such as
        // 999, means that it comes once here.
        int from, until, every; // in days since the server's first one
    } dates[] = {{"festa_002", 0, 14, 28},
                 {"festa_001", 14, 28, 28},
                 {"chapter_event_002", 0, 13, 28},
                 {"chapter_event_003", 3, 13, 28},
                 {"chapter_event_001", 14, 27, 28},
                 {"countdown_parade", 0, 3, 28},
                 {"login_daily", 0, 3640, 3640},
                 {"login_winter", 0, 10, 28},
                 {"bingo", 0, 20, 28},
                 {"banner_stalls", 0, 10, 28},
                 {"banner_parade", 3, 7, 28},
                 {"banner_tram", 10, 21, 28},
                 {"banner_story", 7, 14, 999},
                 {"banner_event", 14, 27, 28},
                 {"banner_gacha", 14, 28, 28},
                 {"exg_ribbon", 0, 14, 28},
                 {"gch_star", 14, 28, 28},
                 {"gch_autumn", 0, 21, 28},
                 {"gch_summer", 14, 28, 28},
                 {"gch_box", 0, 30, 30},
                 {"fro_evt_001", 0, 10, 28},
                 {"fro_evt_002", 10, 21, 28}};
    // The names are dropped; the visit is made so that day 1 is her second day, when the greeting
    // and what comes with it can be seen.
    found(); // nobody is greeted on her first day
    int today = 0;
    // Most of these stand on both sides of an edge: 2 and 3, 9 and 10, 13 and 14, 19 and 20, 27
    // and 28. The days from 28 on repeat some edges in the second round, as 30 and 31 are places 2
    // and 3, and 37 and 38 are places 9 and 10. They must rise, since the clock is moved forward
    // by their differences.
    for (const int day : {1, 2, 3, 9, 10, 13, 14, 19, 20, 27, 28, 29, 30, 31, 37, 38, 40}) {
        // The command wants a step, not a day. std::exchange hands back the day before and stores
        // the new one, so going from 3 to 9 sends "clock +6d".
        server.command("clock +" + std::to_string(day - std::exchange(today, day)) + "d");
        // Asked once for each day and kept, because the countdown comes with the greeting, and a
        // second visit on the same day wouldn't show it.
        const std::set<std::string> names = found();
        for (const auto& [name, from, until, every] : dates) {
            // The place within the round. On day 30 it is 2 for a round of 28, so countdown_parade
            // with 0 to 3 is expected again; on day 31 it is 3, and it must be gone. The check
            // works both ways: a name that is there too long fails like one that is missing.
            const int place = day % every;
            EXPECT_EQ(names.contains(name), from <= place && place < until) << name << " on day " << day;
        }
    }
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, AWrongClockAtTheFirstStartIsForgiven) {
    // One year ahead, then eleven times 365 days back. The second shift comes on top of the first,
    // as the server stays the same.
    for (const char* wrong : {"+365d", "-4015d"}) {
        server.command(std::string("began ") + wrong);
        // Down and up again, because what is tested is how a start deals with a first day that
        // doesn't fit the clock.
        server.down();
        server.up();
        const std::set<std::string> names = found();
        // Either one will do: festa_002 has places 0 to 13 and festa_001 has 14 to 27, so together
        // they fill the round of 28, and one of them must run whatever day the server counts from.
        EXPECT_TRUE(names.contains("festa_001") || names.contains("festa_002")) << wrong;
        EXPECT_TRUE(names.contains("gch_first")) << "newcomers can't go on without it, " << wrong;
    }
    EXPECT_TRUE(server.errors().empty());
}

// One start with a clock that is behind, and the next one is right again.
TEST_F(Days, AWrongClockAtALaterStartChangesNoDates) {
    // The two shifts cancel each other out. After the first the recorded beginning lies 100 days
    // ahead of where it was, after the second it is back, and there is a start after each of them.
    for (const char* shift : {"+100d", "-100d"}) {
        server.command(std::string("began ") + shift);
        server.down();
        server.up();
    }
    EXPECT_TRUE(found().contains("festa_002")) << "it is still the first day";
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, NobodyWorksOnWhatIsOver) {
    // Requests for an event stage and for a hex of an event frontier, and the party fields that
    // both kinds of start need. They are kept apart so that hex can also serve the calls that walk
    // and skip.
    const Value quest = Value::map({{"quest_type", 120}, {"section_id", "section_event_002"}, {"level", 1}}),
                hex = Value::map({{"frontier_id", "fro_evt_001"}, {"hex_id", 4}}),
                party = Value::map({{"party_number", 0}, {"supporter_user_id", -7}});
    // Adds the party to a request and gives back the status, where 0 means that the stage has
    // begun and 1 that it was refused. The request is taken by value and replaced by what with()
    // returns, so quest and hex stay as they are for the next use.
    const auto start = [&](const char* path, Value request) {
        for (auto [name, value] : party.asMap()) request = request.with(name.string(), value);
        return call(path, request)["status"].asInt();
    };
    // Puts her in the middle of the frontier with hexes 1 and 2 cleared, so the test can ask for
    // hexes 3 and 4 without fighting its way there.
    server.command(R"(owns {"frontiers": {"fro_evt_001": {"map": "fro_map_101", "cleared": [1, 2], "released": [], )"
                   R"("keys": [0, 0, 0, 0, 0, 0], "hours": {}}}})");
    EXPECT_EQ(start("singlequest/start_stage", quest), 0);
    EXPECT_EQ(start("frontier/start_stage", hex), 0);
    const auto walk = [&](int to) { return call("frontier/occupy_hex", hex.with("hex_id", to))["status"].asInt(); };
    // Day 14 is past the end of fro_evt_001, which runs on days 0 to 9. A refusal must come as a
    // status, not as an error: call() still expects code 0.
    server.command("clock +14d");
    EXPECT_EQ(start("singlequest/start_stage", quest), 1);
    EXPECT_EQ(start("frontier/start_stage", hex), 1);
    EXPECT_EQ(walk(3), 1);
    // The same hex 4, but paid for with gold instead of fought for. This way in has to be closed
    // as well.
    const Value skip = hex.with("cost_case", "gold").with("party_number", 0);
    EXPECT_EQ(call("frontier/subcontract_hex", skip)["status"].asInt(), 1);
    // Back on day 0 the same two requests are accepted. So it was the date that refused them and
    // nothing else, and the refusals have spoilt nothing.
    server.command("clock -14d");
    EXPECT_EQ(walk(3), 0);
    EXPECT_EQ(call("frontier/subcontract_hex", skip)["status"].asInt(), 0);
    EXPECT_TRUE(server.errors().empty());
}

// The days without a card don't count for the next one.
TEST_F(Days, ACardBeginsWithNothing) {
    // The card runs on places 0 to 19 of 28, so day 21 has none. Eight days later it is day 29,
    // place 1, and the next card is there.
    server.command("clock +21d");
    Device late(server);
    // Set before create(), so that the server meets a second player and not the one of the
    // fixture. She makes her first visit in the time without a card.
    late.device = "device-2";
    late.create();
    // The sum over all cells, so the test needn't know which cell counts what: a single deed
    // counted anywhere makes it more than 0.
    const auto done = [&] {
        int64_t all = 0;
        for (const Value& cell :
             late.call("api/v2/home/bingo", Value::map()).result["detail"]["bingo_card"]["missions"].asList())
            all += cell["progression_value"].asInt64();
        return all;
    };
    const auto raise = [&] {
        late.call("api/v2/unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}}));
    };
    late.call("api/v2/home/top", Value::map());
    raise();
    server.command("clock +8d");
    // What she did on day 21 must not show. The same deed done again below has to count, or this 0
    // would prove nothing about the gap between the cards.
    EXPECT_EQ(done(), 0);
    raise();
    EXPECT_GT(done(), 0);
    EXPECT_TRUE(server.errors().empty());
}

// Who was there the first time begins with nothing, but has read what she has read.
TEST_F(Days, AFestaThatComesBackBeginsAnew) {
    // Points of the festa are a resource that she owns, and festa/get_info shows them as "point".
    // The command saves the test from earning them.
    server.command(R"(owns {"festa_resources": [{"festa_resource_id": "fep_lantern", "amount": 900}]})");
    const Value street = Value::map({{"festa_id", "festa_002"}});
    EXPECT_TRUE(call("festa/get_info", street)["is_first"].asBool());
    call("festa/read_scenario", street.with("scenario_id", "fes2_ep1"));
    call("home/top");
    // The steps lead to day 13, the last one of festa_002, and to day 28, the first one of its
    // second round. The 900 points are checked before each step, on day 0 and on day 13, so they
    // last as long as the festa does. She makes no visit between day 13 and day 28, so the server
    // has to notice the new round when she returns.
    for (const char* days : {"clock +13d", "clock +15d"}) {
        const Value before = call("festa/get_info", street);
        EXPECT_EQ(before["user_festa"]["point"].asInt(), 900);
        server.command(days);
        call("home/top");
    }
    const Value now = call("festa/get_info", street);
    EXPECT_EQ(now["user_festa"]["point"].asInt(), 0);
    EXPECT_TRUE(now["is_first"].asBool());
    // The points and the first visit start anew, but the scenario read on day 0 keeps its status
    // 2. A reset must not simply throw away all that belongs to the festa.
    EXPECT_EQ(now["festa_scenarios"][0]["status"].asInt(), 2) << "read";
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, TheGirlsSpeakOfTheFestaThatIsOn) {
    // Gives the values of the badge of category 101, in the order of the visits. Two numbers are
    // expected, so a visit without that badge, or with two of them, fails as well.
    const auto spokenOf = [this] { // on the first two visits of a day
        std::vector<int> festas;
        for (int visit = 0; visit < 2; visit++) {
            const Value top = call("home/top");
            for (const Value& badge : top["badges"].asList())
                if (badge["category"].asInt() == 101) festas.push_back(badge["value"].asInt());
        }
        return festas;
    };
    EXPECT_EQ(spokenOf(), std::vector({0, 1})) << "first she greets";
    server.command("clock +14d");
    // The value isn't the number in the festa's id: on day 0 festa_002 runs and the badge says 1,
    // on day 14 festa_001 runs and it says 2.
    EXPECT_EQ(spokenOf(), std::vector({0, 2}));
    // Day 15 still belongs to festa_001, so the 0 on the second visit comes from the tutorial she
    // is put back into, and not from the date. The new day is needed because the pair of visits
    // begins with a greeting.
    server.command("clock +1d");
    server.command(R"(owns {"tutorial_progress": {"main_id": "main_finish", "main_step": 2000, "flags": [16]}})");
    EXPECT_EQ(spokenOf(), std::vector({0, 0})) << "the way to it isn't open yet";
}

// Each festa is announced, also to who has been at the one before; a button's news without a date is told once.
TEST_F(Days, WhatComesBackIsAnnouncedAnew) {
    // Asks home for the announcements as they stand now. They are collected as a set, so their
    // order doesn't matter.
    const auto announced = [this] {
        std::set<int> targets;
        for (const Value& one : call("home/top")["event_announce"].asList()) targets.insert(one["target_id"].asInt());
        return targets;
    };
    // Tells the server that she has seen the news of this target, as the device does after she has
    // pressed its button.
    const auto press = [this](int target) {
        call("user/set_event_announce_older", Value::map({{"target_ids", Value::list({target})}}));
    };
    const int gacha = 4, festa = 150;
    EXPECT_EQ(announced(), std::set({gacha, festa}));
    press(gacha);
    EXPECT_EQ(announced(), std::set({festa}));
    // The clock goes to days 13, 14 and 28. On day 13 the same festa is still on, so its news
    // stays away; on 14 the other one has begun, and on 28 the first one is back, and both are
    // news again. The empty set before each step also shows that the news of the gacha doesn't
    // return with a new festa.
    for (const char* days : {"clock +13d", "clock +1d", "clock +14d"}) {
        press(festa);
        EXPECT_EQ(announced(), std::set<int>()) << "before " << days;
        server.command(days);
        EXPECT_EQ(announced().contains(festa), std::string(days) != "clock +13d") << days;
    }
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, PresentsThatWaitForADayCanBeHadThen) {
    // The first badge of home is the number of presents. It has to agree with the list of the
    // inbox, so both are asked for side by side.
    const auto badge = [this] { return call("home/top")["badges"][0]["value"].asInt(); };
    const auto list = [this] { return call("inbox/get_receivables")["receivables"]; };
    EXPECT_EQ(badge(), 4) << "the ribbon can't be had yet";
    EXPECT_EQ(list().size(), 4) << "the mark is as high as the list is long";
    // She asks for five numbers though the list shows four. The fifth is the ribbon, which is
    // refused as "locked" while the other four are handed out in the same call.
    const Value all = Value::map({{"numbers", Value::list({1, 2, 3, 4, 5})}});
    EXPECT_EQ(call("inbox/receive", all)["faileds"][0]["failed_reason"].asText(), "locked");
    EXPECT_EQ(badge(), 0);
    EXPECT_EQ(list().size(), 0);
    // The refused present wasn't lost. The same request works on day 6, and the ribbon is the
    // first in the answer because the others have already been taken.
    server.command("clock +6d");
    EXPECT_EQ(list().size(), badge());
    EXPECT_EQ(call("inbox/receive", all)["receiveds"][0]["catalog_id"].asText(), "ribbon_gold");
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, AMarkCountsNoPresentThatHasRunOut) {
    call("home/top");
    // On day 8 the ribbon can be had, but the ticket has run out: five presents less one make the
    // 4 below.
    server.command("clock +8d"); // a ticket was for the first week
    const Value all = Value::map({{"numbers", Value::list({1, 2, 3, 4, 5})}});
    // First the four that are left, then none, as the last line of the round takes them. The mark
    // and the list are compared with the same number, so neither may still count the ticket.
    for (const size_t left : {4, 0}) {
        EXPECT_EQ(call("home/top")["badges"][0]["value"].asInt64(), int64_t(left));
        EXPECT_EQ(call("inbox/get_receivables")["receivables"].size(), left);
        call("inbox/receive", all);
    }
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, AClockThatIsTurnedBackBringsNoMissionsAgain) {
    // The number of the day, as the server keeps it with her deeds: seconds since 1970 moved by
    // nine hours and divided by 86400, so a day changes at 15:00 UTC, midnight in a zone nine
    // hours ahead. It has to be today's number, or the deeds given here would belong to another
    // day and not count.
    server.command(R"(owns {"deeds": {"day": )" + std::to_string((std::time(nullptr) + 9 * 3600) / 86400) +
                   R"(, "ever": {}, "today": {"daily_clear": 1, "daily_enhance": 1}}})");
    // Asks for the reward of each listed mission, done or not, and counts those that were given.
    // Claiming is part of the count, so a second call without new deeds gives 0.
    const auto rewards = [&] {
        std::vector<Value> numbers;
        const Value open = call("dailymission/get_missions");
        for (const Value& mission : open["missions"].asList()) numbers.push_back(mission["mission_number"]);
        return call("dailymission/end_missions", Value::map({{"mission_numbers", numbers}}))["received_rewards"].size();
    };
    const auto raise = [&] { call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}})); };
    // One victory is enough for its mission, while one enhancement is only half of what the other
    // asks for, as the loop at the end shows. So the deeds given above bring one reward.
    EXPECT_EQ(rewards(), 1u);
    server.command("clock -1d");
    EXPECT_EQ(rewards(), 0u);
    // The second enhancement completes the one that was counted before the clock went back. Had
    // the earlier day begun anew, this would be the first of two and bring nothing.
    raise();
    EXPECT_EQ(rewards(), 1u) << "what she had begun goes on";
    // This is only the day the test began with, whose missions are paid. The step after it reaches
    // a day that she hasn't seen.
    server.command("clock +1d");
    EXPECT_EQ(rewards(), 0u);
    server.command("clock +1d");
    // On a new day the count starts at nothing: the first enhancement brings 0 rewards and the
    // second brings 1.
    for (const size_t more : {0, 1}) {
        raise();
        EXPECT_EQ(rewards(), more) << "the next day begins anew";
    }
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, GreetsOnceADayFromTheSecondOneOn) {
    EXPECT_FALSE(call("home/top").contains("event_progresses")) << "a newcomer has nothing to close";
    server.command("clock +1d");
    const Value second = call("home/top");
    ASSERT_TRUE(second.contains("event_progresses"));
    const Value& event = second["event_progresses"][0];
    EXPECT_EQ(event["event_progress"]["detail"]["user_progress"].asInt(), 1);
    // She begins with 5000 gold. The reward is read from the answer and not written here, so the
    // sheet may change its amount; what is checked is that the gold shown in the same answer
    // already includes it.
    EXPECT_EQ(second["resource"]["gold"].asInt64(), 5000 + event["event_rewards"][0]["amount"].asInt64());
    EXPECT_FALSE(call("home/top").contains("event_progresses")) << "the same day";
    // This skips a day: she was greeted on day 1 and comes again on day 3. Her progress is 2, so a
    // sheet counts the days she came and not those that have passed.
    server.command("clock +2d");
    EXPECT_EQ(call("home/top")["event_progresses"][0]["event_progress"]["detail"]["user_progress"].asInt(), 2);
    // The first step leads to day 2, on which she never was, and still there is no greeting,
    // because she has already been greeted on a later day. The second leads back to day 3.
    for (const char* clock : {"clock -1d", "clock +1d"}) {
        server.command(clock);
        EXPECT_FALSE(call("home/top").contains("event_progresses")) << "a clock that is turned back makes no new day";
    }
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, PaysSideJobsWhenTheyAreDone) {
    Value progress = call("arbeit/start_project", Value::map({{"arbeit_project_id", "prj_market"}}))["arbeit_progress"];
    // The ids of the task are put into the request before progress is assigned anew below. Don't
    // use task after that.
    const Value& task = progress["tasks"][0];
    const Value element = Value::map({{"task_work_id", task["task_work_id"]},
                                      {"arbeit_task_id", task["arbeit_task_id"]},
                                      {"unit_ids", Value::list({"cbase_007_01"})}});
    const Value request = Value::map({{"arbeit_task_elements", Value::list({element})}});
    progress = call("arbeit/start_task", request)["arbeit_progress"];
    EXPECT_EQ(progress["tasks"][0]["status_code"].asInt(), 1);
    EXPECT_TRUE(call("arbeit/end_task")["rewards"].size() == 0) << "it isn't over";

    // Long enough for the task to end. The call above, made before its time, gave nothing but also
    // didn't end the task, or there would be nothing to pay now.
    server.command("clock +2h");
    const Value done = call("arbeit/end_task");
    EXPECT_EQ(done["arbeit_progress"]["tasks"][0]["result_code"].asInt(), 1);
    EXPECT_EQ(done["rewards"][0]["amount"].asInt(), 400);
    // Ending is repeated on purpose: a device may ask again, and the 400 must not come twice.
    EXPECT_TRUE(call("arbeit/end_task")["rewards"].size() == 0) << "it is paid once";
    EXPECT_TRUE(call("arbeit/end_project")["rewards"].size() == 0) << "two tasks are left";
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, PairsWhoGetOnWellDoBetter) {
    // Runs the first task of a fresh project with the given girls and gives its score. The project
    // is aborted at the end, after the score has been read, so the next call can start the same
    // one and the scores can be compared.
    const auto scoreOf = [&](const std::vector<Value>& units) {
        const Value begun = call("arbeit/start_project", Value::map({{"arbeit_project_id", "prj_parade"}})),
                    &task = begun["arbeit_progress"]["tasks"][0]; // it asks for strength and craft
        const Value element = Value::map(
            {{"task_work_id", task["task_work_id"]}, {"arbeit_task_id", task["arbeit_task_id"]}, {"unit_ids", units}});
        call("arbeit/start_task", Value::map({{"arbeit_task_elements", Value::list({element})}}));
        server.command("clock +2h");
        const Value ended = call("arbeit/end_task")["arbeit_progress"]["tasks"][0];
        call("arbeit/abort_project");
        return ended["score"].asInt();
    };
    const char *ako = "cbase_005_01", *mio = "cbase_006_01", *sena = "cbase_007_01", *lila = "cbase_004_01";
    // The numbers are exact: sena in the place of lila lifts the score from 10 to 30, and ako as a
    // third girl lifts it to 50.
    EXPECT_EQ(scoreOf({mio, lila}), 10);
    EXPECT_EQ(scoreOf({mio, sena}), 30);
    EXPECT_EQ(scoreOf({mio, sena, ako}), 50) << "each of them gets on with each";
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, TheFirstQuizOfADayPaysMost) {
    // Plays one quiz with so many right answers and gives the gold it brought. It also checks that
    // this is the price the server named at the start times the right answers.
    const auto earned = [&](int right) {
        const Value section = Value::map({{"section_id", "section_dayoff_quiz"}, {"quest_type", 120}});
        const Value quiz = Value::map({{"game_id", call("singlequest/start_scenario", section)["detail"]["game_id"]},
                                       {"quest_quiz_recipe_id", "quiz_roof"}});
        // get_property is told by flags which blocks to send. The names are taken from the schema,
        // so each block it knows is asked for, and the gold is among the answer.
        Value::Map needs;
        for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) needs.set(block, true);
        const auto gold = [&] { return call("user/get_property", needs)["resource"]["gold"].asInt64(); };
        // The order matters: the gold is read first, then the quiz begins. Declarations in one
        // statement are carried out from left to right.
        const int64_t before = gold(), each = call("questquiz/start_quiz", quiz)["gold_per_question"].asInt64();
        call("questquiz/end_quiz", quiz.with("correct_answers_count", right));
        EXPECT_EQ(gold() - before, right * each);
        return gold() - before;
    };
    // A quiz without a right answer doesn't use up the good price. The next one still pays 200 for
    // each, so 5 bring 1000; after that it is 20 each, and 5 bring 100. On the next day 4 right
    // answers bring 800.
    EXPECT_EQ(earned(0), 0);
    EXPECT_EQ(earned(5), 1000);
    EXPECT_EQ(earned(5), 100);
    server.command("clock +1d");
    EXPECT_EQ(earned(4), 800);
    for (const char* clock : {"clock -1d", "clock +1d"}) {
        server.command(clock);
        EXPECT_EQ(earned(5), 100) << "a clock that is turned back makes no new day";
    }
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, ADaysOffersAreSoldOutUntilTheNextOne) {
    server.command(R"(owns {"resource": {"gold": 20000}})");
    // Buys one at a time until the answer holds no reward, and gives the number that were sold.
    // The limit of 9 ends the loop if the offer never sells out.
    const auto bought = [this](int day) {
        // The server's clock is moved by the test, but std::time here isn't. The time that goes
        // with the request is therefore shifted by the same number of days, so each caller passes
        // the day the server is on.
        const Value ticket = Value::map({{"group_id", "exg_supply"},
                                         {"exchange_id", "exg_supply_ticket"},
                                         {"amount", 1},
                                         {"prev_exchange_called_at", int64_t(std::time(nullptr)) + day * 86400}});
        int count = 0;
        while (count < 9 && call("item/exchange", ticket)["rewards"].size() > 0) ++count;
        return count;
    };
    EXPECT_EQ(bought(0), 2);
    server.command("clock -1d");
    EXPECT_EQ(bought(-1), 0) << "a clock that is turned back makes no new day";
    server.command("clock +1d");
    EXPECT_EQ(bought(0), 0);
    // The step before only led back to the day that was sold out. This is the first new one, and
    // the two tickets are there again.
    server.command("clock +1d");
    EXPECT_EQ(bought(1), 2);
    EXPECT_TRUE(server.errors().empty());
}

// The packer refuses each of these. Where one gets past it, the game stays open, and the log names it.
TEST_F(Days, AWrongRowClosesOnlyWhatNeedsIt) {
    // Three ways to spoil a file: leave nothing in it, put a word where the first cell of the card
    // has its value, or take out the one map that a frontier needs.
    const auto gone = [](const Value&) { return Value::map(); };
    const auto often = [](const Value& cells) {
        return cells.with("1", cells["1"].with("values", Value::list({"often"})));
    };
    const auto uncharted = [](const Value& maps) { return maps.without("fro_map_101"); };
    const struct {
        const char* file;
        std::function<Value(const Value&)> spoil;
        const char* lost; // alone
    } slips[] = {{"tables/gch_member.json", gone, "gch_member"},
                 {"tables/bingo_001_missions.json", often, "bingo"},
                 {"tables/bingo_001_missions.json", gone, "bingo"},
                 {"tables/frontier_map.json", uncharted, "fro_evt_001"},
                 {"bingo.json", gone, "bingo"}};
    // Makes her first visit on day 0, so there is a greeting on each day of the loop.
    found();
    for (const auto& [file, spoil, lost] : slips) {
        // The loop reaches day 5 at most, well within the days of the bingo card and of
        // fro_evt_001. So whatever is missing is missing because of the spoilt file and not
        // because of the date.
        server.command("clock +1d"); // home also greets
        const std::string right = base::readFile(LocalServer::world() / file).value();
        repack(server, file, spoil);
        std::set<std::string> names = found();
        EXPECT_FALSE(names.contains(lost)) << file;
        // The lost name is added to what was found with the spoilt file, and the sum must equal
        // what is found once the file is mended. That proves two things: nothing else was lost,
        // and the lost one comes back without a restart.
        names.insert(lost);
        // Only the first visit of a day shows the countdown, and the second found() is on the same
        // day. On days without it the erase does nothing.
        names.erase("countdown_parade"); // the greeting tells of it
        server.replace(file, right);
        EXPECT_EQ(names, found()) << file;
    }
    // The log may hold only messages of this one kind, and it must hold at least one, so a wrong
    // row is neither passed over in silence nor the cause of other errors.
    for (const std::string& error : server.errors()) EXPECT_NE(error.find("is left out"), error.npos) << error;
    EXPECT_FALSE(server.errors().empty());
}

// What came before the wrong reward is undone, also for the device, and she has that day once it is mended.
TEST_F(Days, ASheetWithAWrongRewardKeepsItsDay) {
    const std::string right = base::readFile(LocalServer::world() / "login.json").value();
    call("home/top");
    server.command("clock +1d");
    repack(server, "login.json", [](const Value& all) {
        std::vector<Value> events(all["events"].asList().begin(), all["events"].asList().end());
        // The good reward stands before the one that doesn't exist, so the ribbon has been handed
        // out by the time the sheet fails. With the other order there would be nothing to undo.
        const Value nobody = Value::map({{"catalog_id", "nobody"}, {"amount", 1}}),
                    ribbon = Value::map({{"catalog_id", "ribbon_gold"}, {"amount", 1}}),
                    day = Value::map({{"rewards", Value::list({ribbon, nobody})}});
        events[0] = events[0].with("days", Value::list({day}));
        return all.with("events", events);
    });
    // Which sheets the greeting has brought, with her day on each. A sheet that failed has no
    // entry at all.
    const auto sheets = [](const Value& top) {
        std::map<std::string, int> days;
        for (const Value& event : top["event_progresses"].asList()) {
            const Value& detail = event["event_progress"]["detail"];
            days[std::string(detail["event_login_id"].asText())] = detail["user_progress"].asInt();
        }
        return days;
    };
    const Value spoilt = call("home/top");
    // The other sheet goes on as usual, while the spoilt one is missing. The inventory in the same
    // answer has no ribbon_gold, so the device isn't told of a gift that was taken back.
    EXPECT_EQ(sheets(spoilt), (std::map<std::string, int>{{"login_winter", 1}}));
    EXPECT_EQ(spoilt["inventory"]["accessories"], Value::list({"ribbon_night"}));
    server.replace("login.json", right);
    server.command("clock +1d");
    // login_winter is on its second day, login_daily on its first: the day that failed wasn't
    // counted, and she gets it now.
    EXPECT_EQ(sheets(call("home/top")), (std::map<std::string, int>{{"login_daily", 1}, {"login_winter", 2}}));
    EXPECT_EQ(server.errors().size(), 1u);
}

// A girl without a row of her own, among other rewards.
TEST_F(Days, AWrongRewardLeavesAllOthers) {
    const std::string lost = "cbase_006_02";
    repack(server, "tables/chara_base.json", [&](const Value& girls) { return girls.without(lost); });
    // Writes one present for the inbox as JSON. The id goes in as it is, so it mustn't contain
    // quotes.
    const auto present = [](int number, const std::string& id) {
        return R"({"category": "present", "reason": "present", "message": "", "created_at": 1, "amount": 1, "number": )" +
               std::to_string(number) + R"(, "catalog_id": ")" + id + "\"}";
    };
    // The wrong present comes first, so the good one is reached only if the server goes on after a
    // failure.
    server.command("owns {\"inbox\": [" + present(1, lost) + ", " + present(2, "gold") + "]}");
    const Value presents = call("inbox/receive", Value::map({{"numbers", Value::list({1, 2})}}))["receiveds"];
    ASSERT_EQ(presents.size(), 1u);
    EXPECT_EQ(presents[0]["number"].asInt(), 2);

    repack(server, "tables/daily_mission.json", [&](const Value& missions) { // nothing is to be done for them
        // With 0 to do, the missions are done at once. The first row gets the missing girl as its
        // reward, and the check on numbers[0] below relies on the server listing the missions in
        // the order of the table.
        Value all = missions;
        for (auto [id, row] : missions.asMap()) all = all.with(id.string(), row.with("value2", 0));
        const std::string first = (*missions.asMap().begin()).key.string();
        return all.with(first, all[first].with("rewardCatalogIds", Value::list({lost})));
    });
    std::vector<Value> numbers;
    const Value missions = call("dailymission/get_missions")["missions"];
    for (const Value& mission : missions.asList()) numbers.push_back(mission["mission_number"]);
    const Value ended = call("dailymission/end_missions", Value::map({{"mission_numbers", numbers}}));
    ASSERT_EQ(ended["failed_rewards"].size(), 1u);
    EXPECT_EQ(ended["failed_rewards"][0]["mission_number"], numbers[0]);
    // At least, because more rewards may come than missions were done. The log has two lines: one
    // for the present, one for the mission.
    EXPECT_GE(ended["received_rewards"].size(), numbers.size() - 1);
    EXPECT_EQ(server.errors().size(), 2u) << testing::PrintToString(server.errors());
}

TEST_F(Days, ACardWhoseFileIsAwayWaitsForIt) {
    constexpr int Received = 2;
    const std::string right = base::readFile(LocalServer::world() / "bingo.json").value();
    // The status of the third cell, which counts the enhancement below. The function asks the
    // server anew each time.
    const auto raised = [&] { return call("home/bingo")["detail"]["bingo_card"]["missions"][2]["mission_status"]; };
    call("home/top");
    call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}}));
    call("home/bingo"); // gives what she has earned
    EXPECT_EQ(raised().asInt(), Received);
    // An empty file closes the card for the day, but her cells aren't part of that file and must
    // outlast it.
    server.replace("bingo.json", "{}");
    server.command("clock +1d");
    EXPECT_FALSE(call("home/top").contains("bingo_info"));
    server.replace("bingo.json", right);
    EXPECT_EQ(raised().asInt(), Received) << "it goes on";
    EXPECT_TRUE(server.errors().empty());
}

// Also where nobody counts any more what it has asked for.
TEST_F(Days, TheNextCardPaysWhatTheLastOneHasEarned) {
    call("home/top");
    call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}}));
    // The new card has to be in its table before bingo.json names it. It is a copy of the old row
    // under another name, so only the change of cards is tested.
    repack(server, "tables/bingo_card.json", [](const Value& cards) { return cards.with("next", cards["bingo_001"]); });
    repack(server, "bingo.json", [](const Value& running) {
        return running.with("card", "next").with("deeds", running["deeds"].without("bingo_enhance"));
    });
    // There was no call of home/bingo since the deed, so its reward is still owed when the card
    // changes. This visit has to find that out and put it into the inbox, as the last present.
    call("home/top");
    const Value presents = call("inbox/get_receivables")["receivables"];
    EXPECT_EQ(presents[presents.size() - 1]["catalog_id"].asText(), "prs_cake");
    EXPECT_TRUE(server.errors().empty());
}

}

TEST(SampleWorld, HasNoDayWithoutAFesta) {
    LocalServer server = LocalServer::beside();
    Device device(server);
    device.create();
    // Asks before it moves the clock, so the days 0 to 59 are looked at, without a gap.
    for (int day = 0; day < 60; day++) {
        EXPECT_TRUE(device.call("api/v2/home/top", Value::map()).result.contains("festa")) << "on day " << day;
        server.command("clock +1d");
    }
}
