// What somebody has earned before the world changed is hers, once.
#include "base/Json.h"
#include "tests/server/Changes.h"
#include <ctime>

using base::Value;

namespace {

// Adds to the changes of the world what these tests share: emptying the present box by message,
// and sending girls to side jobs.
class Dues : public Changes {
protected:
    // Her presents with this message, taken out of the box: "gold 400".
    std::multiset<std::string> presents(std::string_view message) {
        // A multiset, as the order of the presents doesn't matter but the same one coming twice
        // does.
        std::multiset<std::string> all;
        std::vector<Value> numbers;
        for (const Value& present : call("inbox/get_receivables")["receivables"].asList())
            if (present["message"].asText() == message) {
                all.insert(std::string(present["catalog_id"].asText()) + " " + present["amount"].describe());
                numbers.push_back(present["number"]);
            }
        // Takes what was found, so a second call returns only what has come since. The tests rely
        // on that when they ask twice and expect nothing the second time. Presents with another
        // message stay in the box.
        call("inbox/receive", Value::map({{"numbers", numbers}}));
        return all;
    }

    // Compared whole in presents(), so it has to be the server's text to the letter.
    static constexpr const char* PaidForJobs = "お手伝いの報酬です";
    Value beginJob(const char* project) {
        return call("arbeit/start_project", Value::map({{"arbeit_project_id", project}}));
    }
    // Who does which task.
    void work(const Value& progress, const std::vector<std::pair<size_t, const char*>>& who, bool isOver = true) {
        // "place" is the position of a task in the progress, and both ids are read from there. The
        // progress must therefore be that of the job now begun, not of one before it.
        std::vector<Value> elements;
        for (const auto& [place, unit] : who)
            elements.push_back(Value::map({{"task_work_id", progress["tasks"][place]["task_work_id"]},
                                           {"arbeit_task_id", progress["tasks"][place]["arbeit_task_id"]},
                                           {"unit_ids", Value::list({unit})}}));
        call("arbeit/start_task", Value::map({{"arbeit_task_elements", elements}}));
        // Three hours are enough for the tasks used here. With isOver false the clock stays, and
        // the girls are still at work when the test goes on.
        if (isOver) server.command("clock +3h");
    }
};

using Things = std::multiset<std::string>;

// The box holds three. One draw leaves 2, the later end changes nothing, a second draw leaves 1,
// and putting the old file back still leaves 1. Thirty days on, a new round has all 3 again.
TEST_F(Dues, ABoxThatEndsLaterStaysAsEmptyAsItIs) {
    // -1 tells a box that isn't offered at all from an empty one, which gives 0.
    const auto left = [this] {
        const Value list = call("gacha3/get_list");
        for (const Value& header : list["headers"].asList())
            if (header["gacha_group_id"].asText() == "gch_box") return header["remain_count_in_gacha"].asInt();
        return -1;
    };
    const auto draw = [this] {
        call("gacha3/lot", Value::map({{"gacha_group_id", "gch_box"}, {"lot_case", "single"}, {"cost_case", "gem"}}));
    };
    // Changes this one header and hands the others on as they are, since the whole list has to be
    // written anew.
    const auto endAt = [this](const char* end) {
        pack("gacha.json", [&](const Value& all) {
            std::vector<Value> headers;
            for (const Value& header : all["headers"].asList())
                headers.push_back(header["gacha_group_id"].asText() == "gch_box"
                                      ? header.with("end_at", end).with("every", "+40d")
                                      : header);
            return all.with("headers", headers);
        });
    };
    draw();
    EXPECT_EQ(left(), 2);
    endAt("+40d");
    EXPECT_EQ(left(), 2);
    draw();
    putBack();
    EXPECT_EQ(left(), 1);
    server.command("clock +30d");
    EXPECT_EQ(left(), 3) << "it has come back";

    // As the version before has noted it: with the end of its round alone.
    server.command("clock clear");
    // Midnight of the real day at UTC+9. It fits the server's day only because the clock has been
    // cleared just before.
    const int64_t today = (time(nullptr) + 9 * 3600) / 86400 * 86400 - 9 * 3600;
    // Two old records with one draw taken. If the round ends in 30 days the draw counts and 2 are
    // left; if it ended today the draw belongs to the past and all 3 are there. A later end in the
    // file must not change either answer.
    for (const auto& [end, count] : {std::pair(today + 30 * 86400, 2), {today, 3}}) {
        server.command(R"(owns {"gacha_boxes": {"gch_box": {"end_at": )" + std::to_string(end) +
                       R"(, "taken": [1]}}})");
        EXPECT_EQ(left(), count);
        endAt("+40d");
        EXPECT_EQ(left(), count);
        putBack();
    }
}

// Only the table changes and her account isn't touched, so the skills have to come from the
// table's row at each login, not from a copy made when she got the weapon.
TEST_F(Dues, GearHasTheSkillsOfToday) {
    const auto skills = [this] { return logIn()["weapons"][0]["passive_skills"]; };
    EXPECT_EQ(skills(), Value::list({"gear_near_1"}));
    pack("tables/weapon_base.json", [](const Value& rows) {
        return rows.with("fiw2_calm", rows["fiw2_calm"].with("passiveSkills", Value::list({"gear_ice_1"})));
    });
    EXPECT_EQ(skills(), Value::list({"gear_ice_1"}));
    putBack();
    EXPECT_EQ(skills(), Value::list({"gear_near_1"}));
}

TEST_F(Dues, ABingoCardIsPaidAlsoWhenItsRowsAreGone) {
    constexpr const char* Message = "ビンゴの報酬です";
    // The next card gets the same cells under another name, so it is the change of card that is
    // tested and not a difference in its contents.
    const std::string cells = base::readFile(LocalServer::world() / "tables/bingo_001_missions.json").value();
    server.replace("tables/bingo_next_missions.json", cells);
    const int64_t today = (time(nullptr) + 9 * 3600) / 86400 * 86400 - 9 * 3600;
    // The first pass leaves the record as the server has just made it, the second writes the older
    // form over it. Both must pay the same.
    for (const bool isOld : {false, true}) {
        begin();
        call("home/bingo");
        // The deed that fills a cell, with 10 energy. The cake below is what is owed for it.
        call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}}));
        if (isOld) { // as the version before has noted it; that one goes by the tables
            // Emptied before the older form is written, so that nothing noted by the calls above
            // remains beside it.
            server.command(R"(owns {"bingo": null})");
            server.command(R"(owns {"bingo": {"card": "bingo_001", "since": )" + std::to_string(today) +
                           R"(, "seen": [], "before": {"40": 0}, "deeds": {"bingo_enhance": 40}}})");
        }
        pack("tables/bingo_card.json", [&](const Value& rows) {
            const Value next = rows["bingo_001"].with("cardMission", "bingo_next_missions");
            // In the first pass the old card's row goes too, and its cells below, so the reward
            // can come only from what the account has noted. The older record holds no rewards, so
            // its tables stay.
            return (isOld ? rows : Value::map()).with("bingo_next", next);
        });
        if (!isOld) pack("tables/bingo_001_missions.json", [](const Value&) { return Value::map(); });
        pack("bingo.json", [](const Value& all) { return all.with("card", "bingo_next"); });
        // Paid at the first visit after the change and not again at the second.
        for (const Things& due : {Things{"prs_cake 1"}, Things()}) {
            call("home/bingo");
            EXPECT_EQ(presents(Message), due) << isOld;
        }
        putBack();
    }
}

// An author has put another one in its place by mistake, or lets it end later.
TEST_F(Dues, ABingoCardThatIsBackIsAsSheHasLeftIt) {
    const auto look = [this] { return call("home/bingo"); };
    look();
    call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}}));
    EXPECT_EQ(look()["detail"]["mission_rewards"].size(), 1u);
    // Asked once more after the answer that told of the reward, so that "before" is the card at
    // rest and can be compared whole when it comes back.
    const Value before = look();
    server.replace("tables/bingo_next_missions.json",
                   base::readFile(LocalServer::world() / "tables/bingo_001_missions.json").value());
    pack("tables/bingo_card.json", [](const Value& rows) {
        return rows.with("bingo_next", rows["bingo_001"].with("cardMission", "bingo_next_missions"));
    });
    pack("bingo.json", [](const Value& all) { return all.with("card", "bingo_next"); });
    // Makes sure that the other card was really shown in between. Without that the comparison
    // after putBack() would prove little.
    EXPECT_EQ(look()["detail"]["bingo_card"]["card_id"], Value("bingo_next"));
    putBack();
    EXPECT_EQ(look(), before);

    // On day 21 the card is over and the answer has no detail. With the end moved to day 25 it
    // runs again, and the cells must be as she left them.
    server.command("clock +21d");
    logIn();
    call("home/top");
    EXPECT_FALSE(look().contains("detail")) << "it is over";
    pack("bingo.json", [](const Value& all) { return all.with("end_at", "+25d"); });
    EXPECT_EQ(look()["detail"]["bingo_card"]["missions"], before["detail"]["bingo_card"]["missions"]);
    // Day 28 is past the moved end of day 25, so this card belongs to a new round and her deeds
    // are no longer on it.
    server.command("clock +7d");
    EXPECT_NE(look()["detail"]["bingo_card"]["missions"], before["detail"]["bingo_card"]["missions"]) << "a new round";
}

TEST_F(Dues, ASideJobThatIsTakenOutPaysWhatIsDone) {
    constexpr const char* Message = PaidForJobs;
    const auto begun = [this] { return beginJob("prj_market")["arbeit_progress"]; };
    // Takes out the job's row, all tasks and all projects, so nothing about the job can be looked
    // up any more. The login at its end checks that it is gone, and it is also her first visit
    // since the change.
    const auto takeOutJob = [this] {
        takeOut("arbeit_project", "prj_market"); // with all that it had
        pack("tables/arbeit_task.json", [](const Value&) { return Value::map(); });
        pack("arbeit.json", [](const Value&) { return Value::map({{"projects", Value::map()}}); });
        EXPECT_FALSE(logIn().contains("arbeit_progress"));
    };
    // The ids of the jobs that she can begin, joined by spaces, so that one comparison covers both
    // which they are and their order.
    const auto owned = [this] { return text(logIn()["arbeit_projects"], "arbeit_project_id"); };

    // One of three tasks is done. It is paid, but the job as a whole isn't, and so it isn't used
    // up either.
    work(begun(), {{0, "cbase_007_01"}});
    takeOutJob();
    EXPECT_EQ(presents(Message).size(), 1u) << "one task, and nothing for the whole";
    putBack();
    EXPECT_EQ(owned(), "prj_market prj_parade") << "it can begin again";

    // Only one task's row goes while the job stays. Two of three tasks are left, and the missing
    // one is paid once, whether its time was over or not.
    for (const bool isOver : {true, false}) {
        work(begun(), {{0, "cbase_007_01"}}, isOver);
        pack("tables/arbeit_task.json", [](const Value& rows) { return rows.without("task_carry"); });
        for (const size_t due : {1u, 0u}) {
            EXPECT_EQ(logIn()["arbeit_progress"]["tasks"].size(), 2u);
            EXPECT_EQ(presents(Message).size(), due) << "a task that she has begun";
        }
        putBack();
        // Ends the job that is still running, so that the next pass can begin it anew.
        call("arbeit/abort_project");
    }

    // With all three tasks done the reward of the whole job is due as well. Each of these three
    // must be there exactly once; what the single tasks pay may lie beside them.
    work(begun(), {{0, "cbase_007_01"}, {1, "cbase_006_01"}, {2, "cbase_005_01"}});
    takeOutJob();
    const Things all = presents(Message);
    for (const char* one : {"gold 500", "gem 10", "prj_parade 1"}) EXPECT_EQ(all.count(one), 1u) << one;
    // Another visit without the job must not pay a second time.
    logIn();
    EXPECT_EQ(presents(Message), Things());
    putBack();
    EXPECT_EQ(owned(), "prj_parade") << "it is used up";
}

TEST_F(Dues, WhoChangesHerSideJobIsPaidForWhatIsDone) {
    // The old job has to be given up before the new one can start, and what it owes is paid on the
    // way. The answer is that of the new job, with its inventory.
    const auto change = [this](const char* to) {
        call("arbeit/abort_project");
        return beginJob(to);
    };
    const Value market = beginJob("prj_market")["arbeit_progress"];
    // The clock moves three hours after the first task and not after the second, so when she
    // changes only the first is done.
    work(market, {{0, "cbase_007_01"}});
    work(market, {{1, "cbase_006_01"}}, false);
    const Value parade = change("prj_parade")["arbeit_progress"];
    EXPECT_EQ(presents(PaidForJobs).size(), 1u) << "the other one is still at work";

    // Here the whole job is finished before she changes, so giving it up pays everything and uses
    // it up, as if she had ended it herself.
    work(parade, {{0, "cbase_007_01"}, {1, "cbase_006_01"}, {2, "cbase_005_01"}});
    const Value told = change("prj_market")["inventory"]["arbeit_projects"];
    const Things all = presents(PaidForJobs);
    for (const char* one : {"gold 800", "gem 15", "prj_market 1"}) EXPECT_EQ(all.count(one), 1u) << one;
    EXPECT_EQ(text(logIn()["arbeit_projects"], "arbeit_project_id"), "prj_market") << "the other one is used up";
    // The device must be told that the job is gone: it appears with amount 0 instead of being left
    // out.
    EXPECT_TRUE(contains(told, Value::map({{"arbeit_project_id", "prj_parade"}, {"amount", 0}})));
}

// Three tasks, and one girl for all of them.
TEST_F(Dues, WhoComesHomeIsFreeForTheNextTask) {
    const auto progressIn = [](const Value& answer) { return answer["arbeit_progress"]; };
    for (const bool isOld : {false, true}) {
        Value progress = progressIn(call("arbeit/start_project", Value::map({{"arbeit_project_id", "prj_market"}})));
        // The same girl does each task in turn. Starting the second works only if ending the first
        // has set her free.
        for (size_t place = 0; place < 3; ++place) {
            const Value task = progress["tasks"][place];
            const Value element = Value::map({{"task_work_id", task["task_work_id"]},
                                              {"arbeit_task_id", task["arbeit_task_id"]},
                                              {"unit_ids", Value::list({"cbase_007_01"})}});
            call("arbeit/start_task", Value::map({{"arbeit_task_elements", Value::list({element})}}));
            server.command("clock +3h");
            progress = progressIn(call("arbeit/end_task"));
            EXPECT_EQ(progress["tasks"][place]["status_code"].asInt(), 2) << place;
            if (!isOld) continue;
            // Writes the progress as older accounts have it, with the girl still named in each
            // finished task. The login after it reads that record, and the next start must not
            // take her for busy.
            std::vector<Value> tasks; // whoever had been at work stayed there
            for (const Value& one : progress["tasks"].asList())
                tasks.push_back(one["status_code"].asInt() == 2 ? one.with("assigned_unit_ids", element["unit_ids"])
                                                                : one);
            server.command("owns " + base::writeJson(Value::map({{"arbeit_progress", progress.with("tasks", tasks)}})));
            progress = progressIn(logIn());
        }
        EXPECT_EQ(call("arbeit/end_project")["rewards"].size(), 2u);
        // The job was used up by its end, so the second pass needs it again.
        server.command(R"(owns {"arbeit_projects": [{"arbeit_project_id": "prj_market", "amount": 1}]})");
    }
}

TEST_F(Dues, WhatAFestaOwesComesAlsoWhenItIsTakenOut) {
    // "points" is a piece of JSON that own() puts into a list, so it may also hold several
    // entries. "rest" is everything that the points have earned and she hasn't fetched.
    const struct {
        const char *festa, *points;
        Things rest;
    } festas[] = {{"festa_002",
                   R"({"festa_resource_id": "fep_lantern", "amount": 950})",
                   {"gem 10", "shw2_meteor 1", "gold 3000", "prs_cake 2", "gem 20", "mat_core 1"}},
                  {"festa_001",
                   R"({"festa_resource_id": "fep_light", "amount": 350})",
                   {"gold 3000", "mat_ember 2", "gem 20", "shw2_meteor 1"}}};
    // Which column of each table names the festa. A row goes if that column or its own id is the
    // festa's.
    const std::pair<const char*, const char*> rows[] = {{"festa", "festaId"}, {"festa_product", "festaId"}};
    const auto own = [this](const std::string& points) {
        server.command(R"(owns {"festa_resources": [)" + points + "]}");
    };
    for (const auto& [festa, points, rest] : festas) {
        const Value named = Value::map({{"festa_id", festa}});
        call("home/top");
        const std::string begun = call("festa/get_info", named)["festa"]["start_at"].describe();
        own(points);
        // As the version before has noted it.
        server.command(std::string(R"(owns {"festas": {")") + festa + R"(": {"visited": true, "since": )" + begun +
                       "}}}");
        server.command("clock +1d");
        call("home/top");
        pack("festas.json", [&](const Value& all) { return all.without(festa); });
        // "column" is copied by name into the inner lambda, as a structured binding couldn't be
        // captured plainly before C++20.
        for (const auto& [table, column] : rows)
            pack(std::string("tables/") + table + ".json", [&, column = column](Value all) {
                for (auto [id, row] : Value(all).asMap())
                    if (id.text() == festa || (row.contains(column) && row[column].asText() == festa))
                        all = all.without(id.string());
                return all;
            });
        // The points themselves leave the catalog too, so the debt has to be paid without looking
        // them up.
        pack("tables/catalog.json", [](const Value& all) { return all.without("fep_lantern").without("fep_light"); });
        // The first visit pays everything. Then she gets 9000 of the same points, and the second
        // must bring nothing, as they weren't earned in this festa.
        for (const Things& due : {rest, Things()}) {
            server.command("clock +1d");
            call("home/top");
            EXPECT_EQ(presents("まつりの報酬です"), due) << festa;
            own(R"({"festa_resource_id": "fep_lantern", "amount": 9000}, )"
                R"({"festa_resource_id": "fep_light", "amount": 9000})"); // in another festa with the same ones
        }
        // Sets her points back to what she had, so that the festa finds them as it was left.
        own(points);
        putBack(); // it was a mistake
        server.command("clock +1d");
        call("home/top");
        const Value info = call("festa/get_info", named);
        // What came as presents counts as fetched. A festa with a product stands at a later step
        // now, and one with a list has nothing more to give.
        EXPECT_GT(info["user_festa"]["point"].asInt(), 300);
        EXPECT_TRUE(presents("まつりの報酬です").empty());
        if (info.contains("product"))
            EXPECT_EQ(info["product"]["product_id"].asText(), "fes2_town_4");
        else
            EXPECT_EQ(call("festa/receive_rewards", named)["reward_array"].size(), 0u);
        // The pass has used 1 + 2 + 1 days, so ten more make day 14, when the other festa runs.
        // begin() then starts with a new account.
        server.command("clock +10d"); // the other one
        begin();
    }
}

// What festas bring once their days or names are others, for the same points.
class ChangedFestas : public Dues {
protected:
    // Today's only one.
    void packFesta(const char* name, const char* like, const char* points, int begin = 0) {
        // Days are counted from "begin": with 5, day(8) gives "+13d".
        const auto day = [begin](int later) { return "+" + std::to_string(begin + later) + "d"; };
        pack("festas.json", [&](const Value&) {
            // Reads the file as it was at first and not the one handed in, since an earlier call
            // may have left only another festa there and "like" would be missing.
            const Value all = base::readJson(base::readFile(LocalServer::world() / "festas.json").value());
            // Without "every" it runs a single time, so no round of its own comes back and
            // disturbs the count.
            return Value::map({{name, all[like]
                                          .without("every")
                                          .with("points", points)
                                          .with("start_at", day(0))
                                          .with("distribution_end_at", day(8))
                                          .with("end_at", day(9))}});
        });
        // She visits at once, so the account meets each change before the next one is made.
        call("home/top");
    }
    // Gems lie under another key than the points of festas. The amount is set and not added: 350
    // after 350 is still 350.
    void own(const std::string& points, int amount) {
        server.command(points == "gem" ? R"(owns {"resource": {"gem": )" + std::to_string(amount) + "}}"
                                       : R"(owns {"festa_resources": [{"festa_resource_id": ")" + points +
                                             R"(", "amount": )" + std::to_string(amount) + "}]}");
    }
    // For 200 points, between those that it has.
    void addReward() {
        pack("festas.json", [](const Value& all) {
            const Value festa = all["festa_001"], energy = Value::list({Value::list({"energy", 70})});
            // The list is copied so that the new reward can go to the second place, between those
            // for 100 and 300 points, which keeps it in rising order.
            std::vector<Value> rewards(festa["rewards"].asList().begin(), festa["rewards"].asList().end());
            rewards.insert(rewards.begin() + 1, Value::map({{"point", 200}, {"goods", energy}}));
            return all.with("festa_001", festa.with("rewards", rewards));
        });
    }
    int points(const char* festa) {
        return call("festa/get_info", Value::map({{"festa_id", festa}}))["user_festa"]["point"].asInt();
    }
    // Counts by fetching: it empties the box of all three festa messages and takes whatever the
    // festa still offers. A second call therefore counts only what has become due since.
    size_t rewards(const char* festa) {
        const Value named = Value::map({{"festa_id", festa}});
        const size_t waiting = presents("まつりの報酬です").size() + presents("残り火まつりの報酬です").size() +
                               presents("さんばしの夜市の報酬です").size();
        if (!call("festa/get_info", named).contains("product"))
            return waiting + call("festa/receive_rewards", named)["reward_array"].size();
        // A festa with a product is built step by step, and each call that brings rewards is one
        // step. The first empty answer ends the count.
        size_t steps = 0;
        while (!call("buildfesta/invest_product", named)["rewards"].empty()) ++steps;
        return waiting + steps;
    }
};

// The points are gems here, which she keeps when a festa is over. The next round must neither take
// them away nor pay for them again.
TEST_F(ChangedFestas, TakeNothingThatIsHersForGood) {
    for (const char* festa : {"festa_001", "festa_002"}) {
        begin();
        packFesta(festa, festa, "gem");
        points(festa);
        own("gem", 950);
        EXPECT_GT(rewards(festa), 1u) << festa;
        // Read after fetching, as rewards may contain gems themselves. So it can be more than the
        // 950 given.
        const int gems = points(festa);
        EXPECT_GE(gems, 950) << festa;
        // The first round ended on day 9. On day 11 the festa packed from day 10 is running, and
        // all her gems count as points from the start.
        server.command("clock +11d");
        packFesta(festa, festa, "gem", 10);
        EXPECT_EQ(points(festa), gems) << festa;
        EXPECT_EQ(logIn()["resource"]["gem"].asInt(), gems) << festa;
        EXPECT_EQ(rewards(festa), 0u) << festa;
        server.command("clock clear");
    }
}

TEST_F(ChangedFestas, DontPayForThePointsOfThoseWhosePlaceTheyTake) {
    for (const char* thing : {"fep_light", "gem"}) {
        // Compared through a string, as two char pointers would compare addresses and not letters.
        const bool isKept = thing == std::string("gem");
        begin();
        packFesta("festa_001", "festa_001", thing);
        points("festa_001");
        own(thing, 350);
        // 350 points reach the rewards for 100 and 300.
        EXPECT_EQ(rewards("festa_001"), 2u) << thing;
        const int before = points("festa_001");

        // The other festa begins on day 5 only, so for now it has taken nobody's place, and the
        // first one must find its points unchanged when it returns.
        packFesta("festa_003", "festa_001", thing, 5);
        packFesta("festa_001", "festa_001", thing);
        EXPECT_EQ(points("festa_001"), before) << "the other one hasn't begun";

        packFesta("festa_003", "festa_001", thing);
        // Points made for festas start again at 0 with the new one, while gems stay. In both cases
        // nothing is paid for what was there before.
        EXPECT_EQ(points("festa_003"), isKept ? before : 0) << thing;
        EXPECT_EQ(rewards("festa_003"), 0u) << thing;
        own(thing, 350);
        call("home/top");
        EXPECT_EQ(points("festa_003"), 350) << "these are its own";
        // The 350 lanterns' lights are new and reach two rewards. The gems are set to an amount
        // that she already had when this festa began, so they earn nothing.
        EXPECT_EQ(rewards("festa_003"), isKept ? 0u : 2u) << thing;
    }
}

// Their author makes them ready for the next time, when the points that she has would be enough for more.
TEST_F(ChangedFestas, PayForPointsByTheListOfTheirRound) {
    // Both steps need 500 points from now on, and the third one also gives something else. The 550
    // that she has left would be judged differently by the new list than by the old one.
    const auto addStep = [this] {
        pack("tables/festa_product.json", [](Value rows) {
            for (const char* step : {"fes2_town_2", "fes2_town_3"})
                rows = rows.with(step, rows[step].with("needPoint", 500));
            return rows.with("fes2_town_3", rows["fes2_town_3"].with("catalogIds", Value::list({"energy"})));
        });
    };
    // "fetched" are the points for which she takes one reward, "left" those that she has at the
    // end, and "rest" is what she is then owed by the old list.
    const struct {
        const char *festa, *thing, *message, *begin;
        int fetched, left;
        Things rest;
        std::function<void()> change;
    } festas[] = {{"festa_001",
                   "fep_light",
                   "残り火まつりの報酬です",
                   "+14d",
                   120,
                   350,
                   {"gem 20", "shw2_meteor 1"},
                   [this] { addReward(); }},
                  {"festa_002",
                   "fep_lantern",
                   "さんばしの夜市の報酬です",
                   "+0d",
                   250,
                   550,
                   {"gold 3000", "prs_cake 2"},
                   addStep}};
    for (const auto& [festa, thing, message, begin, fetched, left, rest, change] : festas)
        for (const bool comesBefore : {true, false}) {
            SCOPED_TRACE(std::string(festa) + (comesBefore ? "" : ", and she stays away until it comes back"));
            server.command("clock clear");
            server.command(std::string("clock ") + begin);
            // Through "this", as the day of the same name from the list above hides the method.
            this->begin();
            call("home/top");
            points(festa);
            // For the first festa 120 points bring the reward for 100. With 350 the one for 300 is
            // still owed, and that is the gems and the meteor.
            own(thing, fetched);
            EXPECT_EQ(rewards(festa), 1u);
            own(thing, left);
            server.command("clock +15d");
            // Changed only after the round has ended. The new reward for 200 points lies below her
            // 350, yet no energy may come with the presents.
            change();
            // Either way 15 + 1 + 1 + 12 days pass before the next round is looked at. Only the
            // order differs, so that her first visit falls before or after its beginning.
            if (!comesBefore) server.command("clock +12d");
            for (const Things& due : {rest, Things()}) {
                server.command("clock +1d");
                call("home/top");
                EXPECT_EQ(presents(message), due);
            }
            if (comesBefore) server.command("clock +12d");
            call("home/top");
            EXPECT_EQ(points(festa), 0);
            own(thing, left);
            // The new round goes by the new list: 350 points now reach 100, 200 and 300.
            EXPECT_EQ(rewards(festa), 3u);
            putBack();
        }
}

// The counterpart to the test above: this reward is added during the round and so belongs to it.
// 250 points reach 100 and 200, which gives gold and embers for the first and 70 energy for the
// second.
TEST_F(ChangedFestas, PayForWhatIsAddedWhileTheyRun) {
    server.command("clock +14d");
    call("home/top");
    points("festa_001");
    addReward();
    own("fep_light", 250);
    call("home/top");
    server.command("clock +15d");
    call("home/top");
    EXPECT_EQ(presents("残り火まつりの報酬です"), (Things{"gold 3000", "mat_ember 2", "energy 70"}));
}

// She has had all that there was. What she knows of it is another thing in each case.
TEST_F(ChangedFestas, BringNothingMoreForPointsOfLongAgo) {
    const char *festa = "festa_001", *thing = "fep_light";
    // What happens between the end of her round and the change of the list. Each story gets the
    // festa's record from the time when it ran, though only the first needs it.
    const std::pair<const char*, std::function<void(const Value&)>> stories[] = {
        {"as the version before has noted it",
         [&](const Value& record) {
             // The older form notes which rewards she has had by their points, with the days of
             // the round, but not what the list looked like.
             const Value state = Value::map({{"visited", true},
                                             {"since", record["start_at"]},
                                             {"until", record["end_at"]},
                                             {"received", Value::list({100, 300})}});
             server.command("owns " + base::writeJson(Value::map({{"festas", Value::map({{festa, state}})}})));
         }},
        {"it was gone for a while",
         [&](const Value&) { pack("festas.json", [&](const Value& all) { return all.without(festa); }); }},
        {"another one had its place", [&](const Value&) {
             // Day 29 is 14 + 15, where the clock stands by then, so the other festa has begun.
             // Its 600 points reach all three rewards, and they must not count for the first one
             // later.
             packFesta("festa_003", festa, thing, 29);
             points("festa_003");
             own(thing, 600);
             EXPECT_EQ(rewards("festa_003"), 3u);
         }}};
    for (const auto& [story, happens] : stories) {
        SCOPED_TRACE(story);
        server.command("clock clear");
        server.command("clock +14d");
        begin();
        call("home/top");
        const Value record = call("festa/get_info", Value::map({{"festa_id", festa}}))["festa"];
        own(thing, 350);
        // Takes both rewards within her reach, so nothing is owed when the round ends.
        EXPECT_EQ(rewards(festa), 2u);
        server.command("clock +15d");
        happens(record);
        call("home/top");
        putBack();
        // A reward for 200 points appears below the 350 that she had. It came too late for her
        // round, so neither visit may bring it.
        addReward();
        for (int visit = 0; visit < 2; ++visit) {
            call("home/top");
            EXPECT_EQ(presents("残り火まつりの報酬です"), Things()) << visit;
        }
        putBack();
    }
}

// The points are an ordinary item here and lie among her items, not with the resources of festas.
// The page must count them from there.
TEST_F(Dues, AFestasPointsCanBeAnythingInTheCatalog) {
    pack("festas.json",
         [](const Value& all) { return all.with("festa_002", all["festa_002"].with("points", "mat_core")); });
    server.command(R"(owns {"items": [{"item_id": "mat_core", "amount": 250}]})");
    const Value info = call("festa/get_info", Value::map({{"festa_id", "festa_002"}}));
    EXPECT_EQ(info["user_festa"]["point"].asInt(), 250);
}

// The device counts the places of the party.
TEST_F(Dues, TheThirdGirlsCubeCanBeHadWithoutASecondOne) {
    const auto slot = [](const char* id) { return Value::map({{"unit_id", id}}); };
    // The second place is left empty on purpose, so that the place of a girl and her number among
    // those present differ.
    call("party/modify",
         Value::map({{"party_type", "normal"},
                     {"party_number", 0},
                     {"slots", Value::list({slot("cbase_005_01"), slot("none"), slot("cbase_007_01")})}}));
    server.command(R"(owns {"frontier_bonus": {"current_point": 100, "need_point": 100, "pattern_code": 10}})");
    const Value party = Value::map({{"party_number", 0}});
    const Value cubes = call("frontier/get_accum_bonus", party)["detail"]["party_private_cubes"];
    EXPECT_EQ(text(cubes, "unit_id"), "cbase_005_01 cbase_007_01");
    // The index counts places: 1 is the empty one and is refused, 2 is the third girl. Her cube is
    // cubes[1] all the same, since that list leaves out the empty place.
    EXPECT_EQ(call("frontier/resolve_accum_bonus", party.with("reward_index", 1))["status"].asInt(), 1);
    const Value got = call("frontier/resolve_accum_bonus", party.with("reward_index", 2));
    EXPECT_EQ(got["detail"]["rewards"][0]["catalog_id"], cubes[1]["private_cube"]);
}

// The numbers tell them apart: 131 lapsed 61 days ago, 71 one day ago, and 69 lasts until
// tomorrow. Only the first is forgotten; one that lapsed yesterday is still listed.
TEST_F(Dues, TicketsThatLapsedLongAgoAreForgotten) {
    std::vector<Value> tickets;
    for (const int days : {61, 1, -1}) // ago
        tickets.push_back(Value::map({{"catalog_id", "ticket_001_01"},
                                      {"expire_at", int64_t(std::time(nullptr)) - days * 24 * 3600},
                                      {"number", 70 + days},
                                      {"status", 0}}));
    server.command("owns " + base::writeJson(Value::map({{"expiration_items", tickets}})));
    std::string left;
    for (const Value& one : logIn()["expiration_items"].asList()) left += one["number"].describe() + " ";
    EXPECT_EQ(left, "71 69 ");
}

// Buys three at once of a girl and of an accessory, then takes four accessories as one present.
// What she can't have twice must turn into something else, piece by piece.
TEST_F(Dues, WhoPaysForSeveralGetsSeveral) {
    pack("exchange.json", [](const Value& all) {
        const auto offer = [](const char* id) {
            return Value::map({{"exchange_id", id},
                               {"catalog_id", id},
                               {"amount", 1},
                               {"material_id", "gem"},
                               {"cost_amount", 10},
                               {"remain_count", 5},
                               {"expire_at", 0},
                               {"sort_priority", 1}});
        };
        const Value shelf = Value::map({{"group_id", "exg_member"},
                                        {"expire_at", 0},
                                        {"items", Value::list({offer("cbase_006_02"), offer("ribbon_red")})}});
        return all.with("groups", Value::list({shelf}));
    });
    // 60 gems pay for exactly two purchases of three at 10 each. The medals are emptied so that
    // the 2 counted below come from this purchase alone.
    server.command(R"(owns {"resource": {"gem": 60}, "exchange_resources": []})");
    const auto buyThree = [this](const char* id) {
        return call("item/exchange", Value::map({{"group_id", "exg_member"},
                                                 {"exchange_id", id},
                                                 {"amount", 3},
                                                 {"prev_exchange_called_at", int64_t(time(nullptr))}}));
    };
    const Value girls = buyThree("cbase_006_02")["inventory"]["units"];
    // The first of three is the girl herself, and the other two raise her.
    EXPECT_EQ(girls[0]["gradeup_count"].asInt(), 2) << "the second one makes her better";
    const Value answer = buyThree("ribbon_red"), things = answer["inventory"];
    EXPECT_EQ(things["accessories"].size(), 1u);
    EXPECT_EQ(things["exchange_resources"][0]["amount"].asInt(), 2) << "medals for the others";
    EXPECT_FALSE(answer["rewards"][0].contains("convert_item"));
    // Each piece has its own entry in the rewards: the first is kept, and the second and third
    // name one medal each.
    for (size_t i : {1, 2}) EXPECT_EQ(answer["rewards"][i]["convert_item"]["amount"].asInt(), 1) << "each is told of";

    server.command(R"(owns {"inbox": [{"number": 1, "catalog_id": "ribbon_blue", "amount": 4, "created_at": 1, )"
                   R"("category": "present", "reason": "present", "message": ""}]})");
    // A present is one entry whatever its amount. Of the four one is kept, and the other three are
    // told of together.
    const Value present = call("inbox/receive", Value::map({{"numbers", Value::list({1})}}))["converteds"][0];
    EXPECT_EQ(present["convert_item"]["amount"].asInt(), 3);
}

// What is read on a ticket is true for each of them.
TEST_F(Dues, TicketsLastAsLongAsTheySay) {
    constexpr int64_t day = 86400;
    const int64_t now = time(nullptr);
    const auto owns = [this](const Value& ticket) {
        server.command("owns " + base::writeJson(Value::map({{"expiration_items", Value::list({ticket})}})));
    };
    const auto left = [&] { // in days
        const Value all = logIn()["expiration_items"];
        // Half a day is added before dividing, so that the seconds since "now" can't turn 285 into
        // 284. -1 means that she has no ticket.
        return all.empty() ? -1 : (all[0]["expire_at"].asInt64() - now + day / 2) / day;
    };
    const auto last = [this](int days) {
        // Changes how long this kind of ticket lasts, in days from when it is got.
        pack("tables/item_expiration.json", [days](const Value& rows) {
            return rows.with("ticket_003_01", rows["ticket_003_01"].with("dueDate", days));
        });
    };
    server.command(R"(owns {"lasting": null})"); // as an account from when they lasted 90 days
    owns(Value::map({{"catalog_id", "ticket_003_01"}, {"expire_at", now + 10 * day}, {"number", 1}, {"status", 0}}));
    // Ten days were left of 90, and tickets last 365 now, so she gets 275 more. The second login
    // must not add them again.
    for (int visit = 0; visit < 2; ++visit) EXPECT_EQ(left(), 285);
    last(400);
    // From 365 to 400 is 35 more days: 285 becomes 320. Going down to 30 after that leaves the 320
    // alone.
    EXPECT_EQ(left(), 320);
    last(30);
    EXPECT_EQ(left(), 320) << "nobody takes days away";
}

// With the whole table of constants empty the call must still succeed, so a value that isn't there
// may not count as a refusal.
TEST_F(Dues, AMissingConstantClosesNothing) {
    pack("tables/defines.json", [](const Value&) { return Value::map(); });
    EXPECT_EQ(call("user/set_parental_password", Value::map({{"password", "1234"}}))["status"].asInt(), 0);
}

// Her player hasn't been here since.
TEST_F(Dues, AFriendsTitleThatIsGoneIsNone) {
    call("user/set_title", Value::map({{"title_id", "ttl_first_fire"}}));
    // Her number is kept before begin() puts another account in its place, as it is the other
    // player who asks for the title.
    const int owner = device->user;
    begin();
    const auto title = [&] {
        return call("user/get_other_user",
                    Value::map({{"target_user_id", owner}}))["other_user"]["profile"]["title_id"];
    };
    EXPECT_EQ(title(), Value("ttl_first_fire"));
    takeOut("title_base", "ttl_first_fire");
    // She hasn't logged in since the title went, so nothing has mended her account. The check has
    // to happen when her page is made for somebody else.
    EXPECT_EQ(title(), Value("none"));
}

}
