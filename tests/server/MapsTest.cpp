// An author changes the frontier's maps while somebody stands on them.
#include "tests/server/Changes.h"

using base::Value;

namespace {

// Sets a player on a map, edits the tables under her and looks at what the server makes of both.
// stand writes her saved state, order and change rewrite tables, and putBack takes the edits back.
// Asking for top is more than a look: what she is owed is sent by then, so tests call it before an
// edit where the server is to have seen the old tables.
class Maps : public Changes {
protected:
    Value ask(const char* path, const Value& more = Value::map()) {
        return call(std::string("frontier/") + path, more.with("frontier_id", "fro_std_001"));
    }
    Value occupy(int64_t hex) { return ask("occupy_hex", Value::map({{"hex_id", hex}})); }
    Value top() { return ask("top"); }
    std::string map() { return std::string(top()["frontier"]["map_id"].asText()); }
    // The colour is an index into her list of keys.
    int64_t keys(int colour) { return top()["frontier"]["map_items"][colour].asInt64(); }
    // What lies in her box from this place, once it is in her hands.
    std::string presents() {
        // Comes first, so that what is due has reached the inbox before it is read.
        top();
        std::string all;
        std::vector<Value> numbers;
        for (const Value& present : call("inbox/get_receivables")["receivables"].asList())
            if (present["message"].asText() == "フロンティアの報酬です") {
                // A space follows each entry, so the expected strings end with one.
                all += std::string(present["catalog_id"].asText()) + " " + present["amount"].describe() + " ";
                numbers.push_back(present["number"]);
            }
        // Takes the presents out of the box; a second call therefore gives an empty string unless
        // something new has come.
        call("inbox/receive", Value::map({{"numbers", numbers}}));
        return all;
    }

    // As the version before has noted it.
    void stand(const std::string& map, const std::string& cleared, const std::string& more = "") {
        // The place is the last digit of the map's name, 2 for "fro_map_002", so this holds for
        // places of one digit. Whatever is passed as more has to begin with a comma.
        server.command(R"(owns {"frontiers": {"fro_std_001": {"map": ")" + map + R"(", "place": )" + map.back() +
                       R"(, "cleared": )" + cleared + R"(, "released": [], "keys": [0, 0, 0, 0, 0, 0], "hours": {})" +
                       more + "}}}");
    }
    // Writes the whole table anew: the maps named here get the places 1, 2 and so on, and a map
    // not named is gone. One that has no row yet borrows that of fro_map_002.
    void order(const std::vector<const char*>& maps) {
        pack("tables/frontier_map.json", [&](const Value& rows) {
            Value all = Value::map();
            int64_t place = 0;
            for (const char* map : maps)
                all = all.with(map, rows[rows.contains(map) ? map : "fro_map_002"].with("titleIndex", ++place));
            return all;
        });
    }
    // The edit receives the row of this hex, or an empty map for a hex that is new, such as "25".
    template <class Edit>
    void change(const char* hex, const Edit& edit) {
        pack("tables/fro_map_001_hex.json",
             [&](const Value& rows) { return rows.with(hex, edit(rows.contains(hex) ? rows[hex] : Value::map())); });
    }
};

// Where she has been, if that was everywhere.
std::string allBut(int without) {
    // Hex 1 is always in it. allBut(2) leaves out 2, while allBut(0) leaves out nothing and gives
    // all 24.
    std::string all = "[1";
    for (int hex = 2; hex <= 24; ++hex)
        if (hex != without) all += ", " + std::to_string(hex);
    return all + "]";
}

TEST_F(Maps, TheSuccessorOfHerMapIsNew) {
    stand("fro_map_002", "[1, 3, 4]", R"(, "perfect": 2, "perfect_chain": 2)");
    const Value before = top();
    // The new map needs hexes of its own before the table of maps names it; it gets a copy of
    // those of fro_map_002.
    server.replace("tables/fro_map_003_hex.json",
                   base::readFile(LocalServer::world() / "tables/fro_map_002_hex.json").value());
    // fro_map_003 now has place 2, where her map was.
    order({"fro_map_001", "fro_map_003"});
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_EQ(map(), "fro_map_003");
        EXPECT_EQ(top()["frontier"]["status"].asInt(), 1);
    }
    putBack();
    // Looking at the successor hasn't overwritten her old state: it comes back whole, with its
    // chain of perfect maps.
    EXPECT_EQ(top(), before) << "its row was missing by mistake";
    order({"fro_map_001", "fro_map_003"});
    // Her first step on the new map settles it. From here on the return of fro_map_002 no longer
    // takes her back.
    EXPECT_EQ(occupy(3)["detail"]["clear_rewards"].size(), 1u);
    putBack();
    order({"fro_map_001", "fro_map_002", "fro_map_003"});
    EXPECT_EQ(map(), "fro_map_003") << "she has gone on";
    EXPECT_EQ(ask("achieve_map")["status"].asInt(), 1);
}

TEST_F(Maps, EachIsPlayedOnceInWhateverOrder) {
    // Gives the map she arrives on, or an empty string where the server doesn't let her go on.
    const auto goOn = [this] { return ask("achieve_map")["status"].asInt() == 0 ? map() : ""; };
    stand("fro_map_002", "[1, 6]"); // behind the first one
    top();
    order({"fro_map_002", "fro_map_001"});
    EXPECT_EQ(map(), "fro_map_002");
    // Taken before she reaches the finished map, to show further down that the visits there have
    // paid nothing.
    const Value before = logIn()["resource"];
    EXPECT_EQ(goOn(), "fro_map_001") << "the last one, where she has been";
    for (int visit = 0; visit < 2; ++visit) {
        const Value last = top();
        EXPECT_EQ(last["frontier"]["status"].asInt(), 3) << "all of it is cleared";
        EXPECT_EQ(last["frontier"]["map_id"].asText(), "fro_map_001");
        EXPECT_TRUE(last["time_release_hexes"].empty());
        EXPECT_EQ(presents(), "") << "it has paid";
    }
    EXPECT_EQ(logIn()["resource"], before);
    EXPECT_EQ(goOn(), "");
    putBack();
    EXPECT_EQ(map(), "fro_map_001");
    EXPECT_EQ(goOn(), "fro_map_002") << "which is the last one again";
    begin();
    stand("fro_map_001", "[1, 21]");
    EXPECT_EQ(map(), "fro_map_001");
    order({"fro_map_002", "fro_map_001"});
    EXPECT_EQ(goOn(), "fro_map_002");
    // This map is new to her, so its places can be taken, unlike those of a map she has finished.
    EXPECT_EQ(occupy(3)["status"].asInt(), 0);
    putBack();
    EXPECT_EQ(map(), "fro_map_002");
    EXPECT_EQ(goOn(), "");

    begin();
    // Here the save itself names fro_map_002 as a map she has behind her.
    stand("fro_map_001", "[1]", R"(, "past": ["fro_map_002"])");
    const Value purse = logIn()["resource"];
    EXPECT_EQ(ask("give_up", Value::map({{"cost_case", "gold"}}))["status"].asInt(), 1);
    EXPECT_EQ(logIn()["resource"], purse) << "she pays for nothing";
}

// The device shows no way on from there.
TEST_F(Maps, TheLastOneLeadsToWhatLiesBeforeIt) {
    stand("fro_map_001", allBut(2));
    top();
    order({"fro_map_002", "fro_map_001"});
    // The goal at 21 is among her places, yet she isn't moved on while 2 can still be taken.
    EXPECT_EQ(map(), "fro_map_001") << "a place is left";
    // The reply to the last step still speaks of the map it was made on; the next request shows
    // the new one.
    EXPECT_EQ(occupy(2)["detail"]["frontier"]["map_id"].asText(), "fro_map_001");
    EXPECT_EQ(map(), "fro_map_002");
    EXPECT_EQ(top()["frontier"]["status"].asInt(), 1);
}

TEST_F(Maps, TheirRewardsComeOnceWhateverPlacesTheyHave) {
    stand("fro_map_001", allBut(0));
    const Value before = top();
    EXPECT_EQ(before["frontier"]["status"].asInt(), 3);
    EXPECT_EQ(presents(), "") << "an old account has had what it shows";
    // A 25th hex, so a map that was complete now has a place she hasn't been to.
    change("25", [](const Value&) { return Value::map({{"x", 0}, {"y", 4}, {"hexType", 5}}); });
    EXPECT_TRUE(top()["frontier"]["map_complete_rewards"].empty()) << "nobody promises them again";
    // Tells whether taking this hex promises either of the map's rewards.
    const auto more = [&](int64_t hex) {
        const Value detail = occupy(hex)["detail"];
        return detail.contains("map_clear_rewards") || detail.contains("map_complete_rewards");
    };
    EXPECT_FALSE(more(25)) << "a new place";
    EXPECT_EQ(presents(), "");

    begin(); // the place that somebody lacks is taken out
    stand("fro_map_001", allBut(2));
    EXPECT_EQ(presents(), "");
    // 2 is the place she lacks and 25 the one added above. Without them her 23 places are the
    // whole map, and its reward falls due though she took no step.
    pack("tables/fro_map_001_hex.json", [](const Value& rows) { return rows.without("2").without("25"); });
    EXPECT_EQ(presents(), "gem 50 cube_003_01 1 ");
    EXPECT_EQ(presents(), "");
    putBack();
    // Hex 2 is back and she takes it, but the map has been paid for already.
    EXPECT_FALSE(more(2));
    EXPECT_EQ(presents(), "");
}

TEST_F(Maps, AGoalThatHasMovedOpensTheWay) {
    // Takes the mark of the goal from one hex and gives it to another, so there is one goal at a
    // time.
    const auto move = [this](const char* from, const char* to) {
        change(from, [](const Value& row) { return row.without("terminationHex"); });
        change(to, [](const Value& row) { return row.with("terminationHex", 130); });
    };
    stand("fro_map_001", "[1, 21]");
    top();
    move("21", "2");
    // She has been at the old goal, 21, but not at the new one, so the way is closed until she
    // takes 2.
    EXPECT_EQ(ask("achieve_map")["status"].asInt(), 1);
    EXPECT_FALSE(occupy(2)["detail"].contains("map_clear_rewards"));
    EXPECT_EQ(ask("achieve_map")["status"].asInt(), 0);
    putBack();
    begin(); // to a place where she has been
    stand("fro_map_001", "[1, 2]");
    top();
    move("21", "2");
    // She stood on 2 before it became the goal. No step is left that could bring the reward, so it
    // comes through the inbox.
    EXPECT_EQ(presents(), "gem 20 fiw2_star 1 ");
    EXPECT_EQ(presents(), "");
}

TEST_F(Maps, WhoStandsWhereNothingIsAnyMoreGoesOnFromTheStart) {
    top();
    // The row of the start moves from 1 to 25, while her save still knows her at 1.
    pack("tables/fro_map_001_hex.json", [](const Value& rows) { return rows.without("1").with("25", rows["1"]); });
    // 2 can be reached because the server counts her as standing on the moved start.
    EXPECT_EQ(occupy(2)["status"].asInt(), 0);
}

TEST_F(Maps, AKeyReachesWhoHasBeenThere) {
    occupy(2);
    EXPECT_EQ(keys(0), 1);
    // She has been on 1 already. The hex now holds a key of colour 0 and one of colour 1, and both
    // are handed to her: 1 + 1 = 2 and 0 + 1 = 1.
    change("1", [](const Value& row) { return row.with("itemHintIndexes", Value::list({0, 1})); });
    EXPECT_EQ(keys(0), 2);
    EXPECT_EQ(keys(1), 1);
    ask("subcontract_hex", Value::map({{"hex_id", 3}, {"cost_case", "gold"}, {"party_number", 0}}));
    occupy(8);
    EXPECT_EQ(keys(1), 2);
    EXPECT_EQ(ask("release_hex", Value::map({{"hex_id", 12}}))["status"].asInt(), 0);
    EXPECT_EQ(keys(0), 1) << "the gate has taken one";
    putBack();
    // By the old table she has found one key and spent one, which would leave 0. The key from the
    // edited row isn't taken back, so 1 remains.
    EXPECT_EQ(keys(0), 1) << "it stays hers";
}

}
