// An author lets something begin later that runs already, or takes it out, while people take part.
#include "base/Json.h"
#include "tests/server/Changes.h"
#include <ctime>

using base::Value;

namespace {

// Keeps the day on which the server's clock stands and compares whole snapshots from look(): one
// before play(), one after it, and one after putOff() has moved the starts. stamps() is kept apart
// from them, since it grows with the visits themselves.
class Delays : public Changes {
protected:
    // The clock command takes steps, so the difference from today_ is sent: from day 3, goTo(5)
    // sends "+2d", and a second goTo(5) sends "+0d". Days must not go down, or the text would
    // become "+-1d".
    void goTo(int day) {
        server.command("clock +" + std::to_string(day - today_) + "d");
        today_ = day;
    }
    // The call of home/top is what makes it a visit. goTo() alone moves the clock without her
    // being there, which the tests use to change the world before she comes.
    void visit(int day) {
        goTo(day);
        call("home/top");
    }
    // From what its author has written, such as "+0d".
    static Value beginningLater(const Value& value) {
        // Goes down through lists and maps alike, as the entries with a start may lie at any depth
        // of a file.
        if (value.isList()) {
            std::vector<Value> all;
            for (const Value& one : value.asList()) all.push_back(beginningLater(one));
            return all;
        }
        if (!value.isMap()) return value;
        Value changed = value;
        for (auto [key, one] : value.asMap()) changed = changed.with(key.string(), beginningLater(one));
        // Only an entry that also has "every" is moved, and only from one of these two starts.
        // With "every", "+3d" becomes "+4d"; "+14d" stays, and so does "+0d" without "every".
        const Value* start = value.find("start_at");
        const bool hasBegun =
            start && value.contains("every") && (Value::alike(*start, "+0d") || Value::alike(*start, "+3d"));
        return hasBegun ? changed.with("start_at", "+4d") : changed;
    }
    void putOff() {
        for (const char* file : {"festas", "frontiers", "bingo", "exchange", "gacha", "quests", "login"})
            pack(std::string(file) + ".json", &Delays::beginningLater);
    }

    // How far she is, as the pages show it.
    Value look() {
        const Value street = call("festa/get_info", Value::map({{"festa_id", "festa_002"}})),
                    map = call("frontier/top", Value::map({{"frontier_id", "fro_evt_001"}})),
                    card = call("home/bingo")["detail"]["bingo_card"]["missions"];
        // Without a match it gives an empty Value. If both snapshots missed the group, the entry
        // would be the same before and after play(), and the first test would fail there.
        const auto find = [](const Value& list, const char* key, std::string_view id) {
            for (const Value& one : list.asList())
                if (one[key].asText() == id) return one;
            return Value();
        };
        const Value shelves = call("item/get_exchange_list")["groups"], offers = call("gacha3/get_list")["headers"];
        const Value chapter =
            Value::map({{"quest_type", 120}, {"part_id", "event_001"}, {"chapter_id", "chapter_event_003"}});
        // Named parts rather than one list, so that the first test can check each of them and name
        // the one that hasn't changed.
        return Value::map(
            {{"points", street["user_festa"]["point"]},
             {"houses", street["facilities"]},
             {"map", map["hexes"]},
             {"card", card},
             {"shelf", find(shelves, "group_id", "exg_ribbon")["items"][0]["remain_count"]},
             {"box", find(offers, "gacha_group_id", "gch_box")["remain_count_in_gacha"]},
             {"story",
              call("quest/get_sections",
                   Value::map({{"conditions", Value::list({chapter})}}))["sections"][0]["scenario"]["status"]}});
    }
    // On how many days she has come to the event.
    int stamps() {
        // An event that isn't in the answer counts as 0 days, the same as one to which she hasn't
        // come.
        for (const Value& one : call("eventlogin/get_progress")["event_progresses"].asList())
            if (const Value& detail = one["event_progress"]["detail"];
                detail["event_login_id"].asText() == "login_winter")
                return detail["user_progress"].asInt();
        return 0;
    }
    // Gives her what the steps cost, then takes one step for each part of look(). A new part there
    // needs a step here, or the check that everything has changed fails.
    void play() {
        server.command(R"(owns {"resource": {"gem": 50}, "items": [{"item_id": "ticket_010_01", "amount": 9}],)"
                       R"( "festa_resources": [{"festa_resource_id": "fep_lantern", "amount": 900},)"
                       R"( {"festa_resource_id": "fer_wood", "amount": 99},)"
                       R"( {"festa_resource_id": "fer_paper", "amount": 99}]})");
        const Value parade = Value::map({{"quest_type", 120}, {"section_id", "section_event_003"}});
        call("buildfesta/invest_facility", Value::map({{"festa_id", "festa_002"}, {"facility_id", "fes2_noodles_1"}}));
        call("frontier/occupy_hex", Value::map({{"frontier_id", "fro_evt_001"}, {"hex_id", 2}}));
        call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}}));
        call("item/exchange", Value::map({{"group_id", "exg_ribbon"},
                                          {"exchange_id", "exg_ribbon_red"},
                                          {"amount", 1},
                                          {"prev_exchange_called_at", int64_t(std::time(nullptr))}}));
        call("gacha3/lot", Value::map({{"gacha_group_id", "gch_box"}, {"lot_case", "single"}, {"cost_case", "gem"}}));
        // The game's number comes from this answer and has to go back with the end, so the two
        // calls can't change places.
        const Value game = call("singlequest/start_scenario", parade)["detail"]["game_id"];
        call("singlequest/end_scenario", parade.with("game_id", game));
        call("home/bingo");
    }

private:
    // Counted from the clock's state at the start of the test. Only goTo() may move the clock, or
    // the next step would be reckoned from a wrong day.
    int today_ = 0;
};

TEST_F(Delays, WhatRunsAlreadyGoesOnAndComesBackAnew) {
    visit(0);
    visit(3);
    const Value fresh = look();
    play();
    const Value before = look();
    // A part that play() left as it was would make the later comparisons with "before" worthless,
    // as it would look right even if her progress were lost.
    for (auto [name, value] : fresh.asMap()) EXPECT_NE(before[name.string()], value) << name.string();
    EXPECT_EQ(stamps(), 1);

    // The clock moves first and the starts change before she comes, so the visit of day 5 is the
    // first to meet the new dates. Days 3, 5 and 6 then make three stamps.
    goTo(5);
    putOff();
    for (const int day : {5, 6}) {
        visit(day);
        EXPECT_EQ(look(), before) << day;
    }
    EXPECT_EQ(stamps(), 3);
    // By day 35 another round runs: all of look() is as before play(), and this visit is the first
    // stamp of the new count.
    visit(35);
    EXPECT_EQ(look(), fresh) << "the next time";
    EXPECT_EQ(stamps(), 1);
}

// They know when it has begun, and not when it ends.
TEST_F(Delays, AccountsOfTheVersionBeforeGoOn) {
    visit(0);
    visit(3);
    const Value fresh = look();
    play();
    const Value before = look();
    // Midnight of the real day at UTC+9: nine hours are added, the rest of the day is cut off, and
    // the nine hours are taken away again. At 20:00 UTC it is already 05:00 of the next day there,
    // so that next day is meant.
    const int64_t first = (std::time(nullptr) + 9 * 3600) / 86400 * 86400 - 9 * 3600;
    // "day" is a count of days since 1970 at UTC+9, three after the first, for the visit of day 3
    // on which she played.
    const std::string start = std::to_string(first), day = std::to_string((first + 9 * 3600) / 86400 + 3);
    server.command(R"(owns {"festas": {"festa_002": {"visited": true, "plots": {"1": 2}, "since": )" + start + "}}}");
    server.command(R"(owns {"frontiers": {"fro_evt_001": {"map": "fro_map_101", "place": 1, "cleared": [1, 2],)"
                   R"( "released": [], "keys": [0, 0, 0, 0, 0, 0], "hours": {}, "past": [], "had": [], "since": )" +
                   start + "}}}");
    server.command(R"(owns {"exchanges": {"exg_ribbon_red": {"count": 1, "start_at": )" + start + R"(, "day": )" + day +
                   "}}}");
    server.command(R"(owns {"quests_rounds": {"chapter_event_003": )" + std::to_string(first + 3 * 86400) + "}}");
    // One day is noted here, for day 3. The visits of days 4 and 5 bring it to the three that are
    // expected below.
    server.command(R"(owns {"login_bonus": {"events": {"login_winter": {"days": 1, "start_at": )" + start + "}}}}");
    visit(4);
    EXPECT_EQ(look(), before);
    putOff(); // by now they know it
    visit(5);
    EXPECT_EQ(look(), before);
    EXPECT_EQ(stamps(), 3);
    visit(35);
    EXPECT_EQ(look(), fresh);
}

// The version before has noted when the event began, but not its end.
TEST_F(Delays, AMapThatIsBackBelongsToTodaysRound) {
    const Value event = Value::map({{"frontier_id", "fro_evt_001"}});
    const auto map = [&] { return call("frontier/top", event)["hexes"]; };
    visit(3);
    call("frontier/occupy_hex", event.with("hex_id", 2));
    const Value before = map();
    const std::string start =
        call("festa/get_info", Value::map({{"festa_id", "festa_002"}}))["festa"]["start_at"].describe();
    // Whatever is in "more" goes in before the closing brace, so one record can hold another.
    // Below, the second map carries the first one under "left".
    const auto on = [&](const char* map, const std::string& more) {
        return std::string(R"({"map": ")") + map + R"(", "cleared": [1, 2], "released": [], "hours": {}, "had": [], )" +
               R"("keys": [0, 0, 0, 0, 0, 0], "since": )" + start + more + "}";
    };
    server.command(R"(owns {"frontiers": {"fro_evt_001": )" +
                   on("fro_map_002", R"(, "place": 2, "past": ["fro_map_101"], "left": )" +
                                         on("fro_map_101", R"(, "place": 1, "past": [])")) +
                   "}}");
    // Takes out the row of her first map and gives the event the other one, which agrees with the
    // record just written.
    pack("tables/frontier_map.json", [](const Value& rows) {
        return rows.without("fro_map_101").with("fro_map_002", rows["fro_map_002"].with("frontierId", "fro_evt_001"));
    });
    EXPECT_NE(map(), before);
    goTo(5);
    putOff();
    EXPECT_NE(map(), before);
    // Puts back this table alone. The later starts from putOff() stay, so the old map has to be
    // found again under changed dates.
    server.replace("tables/frontier_map.json",
                   base::readFile(LocalServer::world() / "tables/frontier_map.json").value());
    // Asked twice, as the first answer may also change what is noted, and the map must still be
    // the same after that.
    for (int visit = 0; visit < 2; ++visit) EXPECT_EQ(map(), before) << visit;
}

}
