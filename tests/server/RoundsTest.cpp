/*
 * Moves the server's clock through rounds of 28 days and checks what one account can win again in
 * a new round and what it can't. Most tests play a battle through isFirst(), which starts and ends
 * it and tells from the rewards whether it counted as the first one. Since that call itself wins
 * the battle, a second one in the same round has to say no. Waiting and coming home are separate
 * steps: wait() only moves the clock, and comeHome() is the visit on which the server can notice
 * that a new round has begun. Whether a test comes home between two battles is therefore part of
 * what it tests.
 */
#include "tests/server/Battles.h"
#include "tests/server/Device.h"

using base::Value;

namespace {

// Events, festas and cards come again every four weeks: the market and its parade on the first day, the festival on the
// 15th.
class Rounds : public testing::Test {
protected:
    Rounds() : server(LocalServer::beside()), device(server) {
        device.create();
        comeHome();
    }
    // Runs after each test of this fixture, so an error noted by the server fails a test whose own
    // checks have all passed.
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }

    // Every call made through here has to succeed. A failure is reported with its path but doesn't
    // stop the test, which goes on with whatever result there is.
    Value call(const std::string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    Value comeHome() { return call("home/top"); }
    // Days add up over several calls, and the account doesn't visit by this.
    void wait(int days) { server.command("clock +" + std::to_string(days) + "d"); }

    // Start and end have to name the same quest, so both build on this.
    static Value quest(const std::string& section) {
        return Value::map({{"quest_type", 120}, {"section_id", section}, {"level", 1}});
    }
    Value start(const std::string& section) {
        const Value party = quest(section).with("party_number", 0).with("supporter_user_id", -7);
        return call("singlequest/start_stage", party)["detail"]["game_id"];
    }
    // As well as one can: all missions are done.
    Value end(const std::string& section, const Value& game) {
        const Value fallen = Value::map({{"enemyId", "enemy_001"}, {"value", 50}}),
                    finish = Value::map({{"slot", 0}, {"value", true}});
        // The score of 700 turns up again as the high score in the second round of the market.
        return call("singlequest/end_stage",
                    quest(section)
                        .with("game_id", game)
                        .with("is_win", true)
                        .with("score", 700)
                        .with("defeats", Value::list({}))
                        .with("logs", logsOf({100, 100, 100})
                                          .with("defeat_enemy", Value::list({fallen}))
                                          .with("sp_skill_finish", Value::list({finish}))))["detail"];
    }
    // Whether it has brought what only the first time brings.
    bool isFirst(const std::string& section) {
        // Plays a whole battle, so asking changes the answer of the next time. The first victory
        // brings three missions and the rewards for completing them, a later one neither; anything
        // in between, such as two missions, is reported as an error.
        const Value detail = end(section, start(section)), &missions = detail["stage_missions"];
        const bool isFirst = missions.size() == 3;
        EXPECT_TRUE(isFirst || missions.empty()) << section;
        EXPECT_EQ(detail["complete_rewards"].empty(), !isFirst) << section;
        return isFirst;
    }
    Value sections(const std::string& chapter) {
        const Value asked = Value::map({{"quest_type", 120}, {"part_id", "event_001"}, {"chapter_id", chapter}});
        return call("quest/get_sections", Value::map({{"conditions", Value::list({asked})}}))["sections"];
    }
    int64_t pointsOf(const std::string& festa) {
        return call("festa/get_info", Value::map({{"festa_id", festa}}))["user_festa"]["point"].asInt64();
    }

    // The server has to be declared before the device, which is constructed with it and destroyed
    // before it.
    LocalServer server;
    Device device;
};

constexpr const char* Market = "chapter_event_002";
const std::string Pier = "section_event_002"; // its first battle

TEST_F(Rounds, WhoHasWonAllWinsItAgainOnce) {
    enum { New, Complete = 3 };
    const Value festival = Value::map({{"festa_id", "festa_001"}}),
                hex = Value::map({{"frontier_id", "fro_evt_001"}, {"hex_id", 2}}),
                parade = Value::map({{"quest_type", 120}, {"section_id", "section_event_003"}});
    // Asking takes the rewards, so a second call right after the first finds none.
    const auto rewards = [&] { return call("festa/receive_rewards", festival)["reward_array"].size(); };
    // The waits of one pass are 7, 15 and 6 days, 28 together, so the second pass meets the same
    // days of the next round. A change to one of them must be made up for in another.
    for (int round = 0; round < 2; round++) {
        wait(7); // all of the market is on
        comeHome();
        const Value all = sections(Market);
        EXPECT_EQ(all.size(), 2u) << "the first one and the giant";
        EXPECT_EQ(all[0]["normal"]["status"].asInt(), New);
        // A new round resets the status but not the record: the 700 of the first pass is still
        // there when the second begins.
        EXPECT_EQ(all[0]["normal"]["high_score"].asInt(), round == 0 ? 0 : 700);
        // Each battle is won twice in a row, first for the rewards of the round and then for none.
        for (const char* number : {"002", "021", "022", "023", "024", "025"}) {
            EXPECT_TRUE(isFirst(std::string("section_event_") + number)) << number << " in round " << round;
            EXPECT_FALSE(isFirst(std::string("section_event_") + number)) << number << " in round " << round;
        }
        EXPECT_EQ(sections(Market)[0]["normal"]["status"].asInt(), Complete);
        // Scenarios have their own pair of calls and pay clear_rewards, but follow the same rule:
        // once a round.
        for (const bool isNew : {true, false}) {
            const Value game = call("singlequest/start_scenario", parade)["detail"]["game_id"];
            const Value seen = call("singlequest/end_scenario", parade.with("game_id", game))["detail"];
            EXPECT_EQ(seen["clear_rewards"].empty(), !isNew) << "the parade in round " << round;
        }
        // Status 0 for taking the hex, 1 for trying it again in the same round.
        EXPECT_EQ(call("frontier/occupy_hex", hex)["status"].asInt(), 0) << "round " << round;
        EXPECT_EQ(call("frontier/occupy_hex", hex)["status"].asInt(), 1) << "round " << round;
        // Comes before the bingo in both rounds. The first look at the bingo brings its rewards,
        // the second finds them taken.
        call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}}));
        EXPECT_GT(call("home/bingo")["detail"]["mission_rewards"].size(), 0u) << "round " << round;
        EXPECT_EQ(call("home/bingo")["detail"]["mission_rewards"].size(), 0u);

        wait(15); // the festival's last battle has begun
        comeHome();
        // Asked before the festival's battles are played. In the second pass it shows that the
        // points of the first are gone.
        EXPECT_EQ(pointsOf("festa_001"), 0);
        for (const char* number : {"001", "011", "012"}) {
            EXPECT_TRUE(isFirst(std::string("section_event_") + number)) << number << " in round " << round;
            EXPECT_FALSE(isFirst(std::string("section_event_") + number)) << number << " in round " << round;
        }
        EXPECT_GT(rewards(), 0u) << "round " << round;
        EXPECT_EQ(rewards(), 0u) << "round " << round;
        wait(6);
    }
}

TEST_F(Rounds, WhoCameOnTheFirstDayAloneBeginsAnew) {
    EXPECT_TRUE(isFirst(Pier));
    // There is no visit between the first day and the 28th after it, so the one comeHome() has to
    // begin the new round by itself.
    wait(28);
    comeHome();
    // Has to be asked before the next battle, which would bring points of its own.
    EXPECT_EQ(pointsOf("festa_002"), 0);
    EXPECT_TRUE(isFirst(Pier));
}

TEST_F(Rounds, WhoStaysPastMidnightWinsOnce) {
    EXPECT_TRUE(isFirst(Pier));
    // The visit on day 27 still belongs to the old round.
    wait(27);
    comeHome();
    // Day 28 without coming home: the battle is won in the new round before any visit has begun
    // it. The visit on day 29 must not take the new round for unplayed and give the rewards once
    // more.
    wait(1);
    EXPECT_TRUE(isFirst(Pier)) << "that night";
    wait(1);
    comeHome();
    EXPECT_FALSE(isFirst(Pier)) << "the next day";
}

TEST_F(Rounds, AClockThatIsTurnedBackBringsNothingTwice) {
    EXPECT_TRUE(isFirst(Pier));
    wait(28);
    // Both rounds are won now, so neither turning back into the first nor returning to the second
    // may pay again.
    EXPECT_TRUE(isFirst(Pier));
    const int64_t points = pointsOf("festa_002");
    for (const char* turn : {"clock -28d", "clock +28d"}) {
        server.command(turn);
        comeHome();
        EXPECT_FALSE(isFirst(Pier)) << turn;
    }
    // The two battles after the turns bring no first rewards but still add points to those she
    // had.
    EXPECT_GT(pointsOf("festa_002"), points) << "what she has stays, too";
}

// They had no round noted. What they have won belongs to the one that runs, if they have been here since it began.
TEST_F(Rounds, AccountsFromBeforeKeepWhatTheyHaveWonInThisOne) {
    EXPECT_TRUE(isFirst(Pier));
    // Takes away the note of the rounds, which leaves the account as one from before they were
    // noted.
    server.command(R"(owns {"quests_rounds": null})");
    wait(1);
    comeHome();
    EXPECT_FALSE(isFirst(Pier)) << "the same round";
    server.command(R"(owns {"quests_rounds": null})");
    // Day 31, while the last visit was on day 1. The new round began on day 28, after that visit,
    // so her victory belongs to the one before.
    wait(30);
    comeHome();
    EXPECT_TRUE(isFirst(Pier)) << "it was an earlier one";
}

// What counts is what was on when it began.
TEST_F(Rounds, ABattleThatEndsAfterAFestasLastMidnightCounts) {
    wait(12);
    // The battle starts at 23:58 and ends at 00:03 of the next day.
    server.command("clock 23:58");
    const int64_t before = pointsOf("festa_002");
    const Value game = start(Pier);
    server.command("clock +5m");
    end(Pier, game);
    EXPECT_GT(pointsOf("festa_002"), before);
}

TEST_F(Rounds, AShelfIsFullWhenItComesBack) {
    // Buys one ribbon at a time until an answer brings no rewards, and counts them. The limit of
    // nine ends the loop if the shelf never runs out.
    const auto bought = [&] {
        const Value ribbon = Value::map({{"group_id", "exg_ribbon"},
                                         {"exchange_id", "exg_ribbon_red"},
                                         {"amount", 1},
                                         {"prev_exchange_called_at", int64_t(std::time(nullptr))}});
        int count = 0;
        while (count < 9 && call("item/exchange", ribbon)["rewards"].size() > 0) ++count;
        return count;
    };
    server.command(R"(owns {"items": [{"item_id": "ticket_010_01", "amount": 9}]})");
    EXPECT_EQ(bought(), 1);
    wait(28);
    EXPECT_EQ(bought(), 1);
    // The shelves of both rounds are bought empty by now, and turning the clock must fill neither.
    for (const char* turn : {"clock -28d", "clock +28d"}) {
        server.command(turn);
        EXPECT_EQ(bought(), 0) << turn;
    }
    // Counts from before know only their day.
    const int64_t today = (std::time(nullptr) + 9 * 3600) / 86400 + 28;
    // Days are counted from 1970 and change at midnight of UTC+9, hence the nine hours; the 28 are
    // what the server's clock is ahead by now. A ribbon bought today leaves the shelf empty. One
    // bought 20 days ago was bought on day 8 of the round before, so there is one to buy.
    for (const auto& [day, count] : {std::pair(today, 0), {today - 20, 1}}) {
        server.command(R"(owns {"exchanges": {"exg_ribbon_red": {"count": 1, "day": )" + std::to_string(day) + "}}}");
        EXPECT_EQ(bought(), count);
    }
}

TEST_F(Rounds, TheDailySheetGoesOnAfterAMonth) {
    // Each call is a visit and can earn the stamp of the day. It is 0 if the daily sheet isn't
    // among the events.
    const auto stamp = [&] {
        for (const Value& event : comeHome()["event_progresses"].asList())
            if (const Value& detail = event["event_progress"]["detail"];
                detail["event_login_id"].asText() == "login_daily")
                return detail["user_progress"].asInt();
        return 0;
    };
    for (int day = 1; day <= 6; day++) {
        wait(1);
        EXPECT_EQ(stamp(), day);
    }
    // 25 days away add a single stamp, from 6 to 7: visits count, not days. The seventh fills the
    // sheet, and the next visit starts another at 1.
    wait(25);
    EXPECT_EQ(stamp(), 7);
    wait(1);
    EXPECT_EQ(stamp(), 1) << "the next one";

    // From when there was a new sheet each month, however full the old one was.
    const int64_t later =
        call("eventlogin/get_progress")["event_progresses"][0]["event_progress"]["detail"]["start_at"].asInt64() +
        30 * 86400;
    // Sets a sheet with five stamps that starts 30 days after the present one. The next day has to
    // bring the sixth on it and not the first of a new one.
    server.command(R"(owns {"login_bonus": {"events": {"login_daily": {"start_at": )" + std::to_string(later) +
                   R"(, "days": 5}}}})");
    wait(1);
    EXPECT_EQ(stamp(), 6);
}

}
