/*
 * Plays the game through the server's calls as a new user and checks that each listed piece of
 * gear can be won. The helpers wrap the calls of one deed, such as a battle, a story or a hex, and
 * count asks the server how many of a piece the user owns. The test compares that number before
 * and after each deed. One account goes through the whole list, so later deeds build on earlier
 * ones.
 */
#include "tests/net/webapi/Samples.h"
#include "tests/server/Battles.h"
#include "tests/server/Device.h"
#include <functional>

using base::Value;

namespace {

// A stranger with the gear of her lessons, who plays everything once.
class Arsenal : public testing::Test {
protected:
    // The command comes before the user is created, so that it applies to her.
    Arsenal() : server(LocalServer::beside()), device(server) {
        server.command("newcomers");
        device.create();
    }
    // Errors that the server noted fail the test even when its replies looked right.
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }

    // The code says whether the call itself was accepted. Whether the game allowed the deed is in
    // the "status" of the result, which the callers check.
    Value call(const std::string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    // Asks for all blocks of the user's property by the names in the schema, then counts weapons
    // and equipment together, so a piece is found whichever of the two it is. Each copy counts.
    size_t count(std::string_view piece) {
        Value::Map asked;
        for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) asked.set(block, true);
        const Value all = call("user/get_property", asked);
        size_t found = 0;
        for (const Value& weapon : all["weapons"].asList()) found += weapon["weapon_id"].asText() == piece;
        for (const Value& gear : all["equipments"].asList()) found += gear["equipment_id"].asText() == piece;
        return found;
    }

    // A battle is two calls, and the end has to carry the game_id that the start gave out. A
    // refused start leaves this method early, so the failure shows here and then in the count.
    void win(int type, const char* section, int level = 1) {
        const Value quest = Value::map({{"quest_type", type}, {"section_id", section}, {"level", level}});
        const Value begun = call("singlequest/start_stage", quest.with("party_number", 0));
        ASSERT_EQ(begun["status"].asInt(), 0) << section;
        call("singlequest/end_stage", quest.with("game_id", begun["detail"]["game_id"])
                                          .with("is_win", true)
                                          .with("defeats", Value::list({}))
                                          .with("logs", logsOf({100, 100})));
    }
    void read(const char* section) {
        const Value story = Value::map({{"quest_type", 110}, {"section_id", section}});
        const Value begun = call("singlequest/start_scenario", story);
        ASSERT_EQ(begun["status"].asInt(), 0) << section;
        call("singlequest/end_scenario", story.with("game_id", begun["detail"]["game_id"]));
    }
    // Unlike the stories of a section, an episode has no game_id: both calls name it by the same
    // three fields.
    void readEpisode(const std::string& id) {
        const Value episode = Value::map({{"unit_id", "cbase_005_01"}, {"type", 1}, {"scenario_id", id}});
        call("scenario/start_scenario", episode);
        call("scenario/end_scenario", episode);
    }
    void winHex(int hex) {
        const Value place = Value::map({{"frontier_id", "fro_std_001"}, {"hex_id", hex}});
        const Value begun = call("frontier/start_stage", place.with("party_number", 0).with("supporter_user_id", -7));
        ASSERT_EQ(begun["status"].asInt(), 0) << hex;
        // Here the game_id alone tells which hex was fought for, so the place isn't sent again.
        call("frontier/end_stage", Value::map({{"game_id", begun["detail"]["game_id"]},
                                               {"is_win", true},
                                               {"defeats", Value::list({})},
                                               {"logs", logsOf({100, 100}, 60, 3)}}));
    }
    // Puts the user on a map with some hexes already cleared, which spares the battles before. The
    // second argument goes into the JSON as it is, so it has to be a list such as "[1, 3]".
    void stand(const std::string& map, const std::string& cleared) {
        server.command(R"(owns {"frontiers": {"fro_std_001": {"map": ")" + map + R"(", "cleared": )" + cleared +
                       R"(, "released": [], "keys": [0, 0, 0, 0, 0, 0], "hours": {}}}})");
    }
    // Takes a hex without a battle, in a single call.
    void takeHex(int hex) {
        const Value taken = call("frontier/occupy_hex", Value::map({{"frontier_id", "fro_std_001"}, {"hex_id", hex}}));
        ASSERT_EQ(taken["status"].asInt(), 0) << hex;
    }

    // A battle for several, played alone: the user opens a lobby, enters as its only member and
    // gets the game_id from the preparation.
    void winTogether() {
        const Value quest = Value::map({{"quest_type", 230}, {"section_id", "section_multi_001"}, {"party_number", 0}});
        const Value tags = Value::map({{"rank", 1}, {"round", 0}});
        const Value room = call("matching/create_lobby", quest.with("level_range", 0)
                                                             .with("multi_level_range", 0)
                                                             .with("access_level", 0)
                                                             .with("comment", "")
                                                             .with("tags", tags));
        const Value users = Value::list({Value::map({{"user_id", device.user}})});
        const Value lobby = Value::map({{"lobby_id", room["lobby"]["lobby_id"]}, {"entry_users", users}});
        const Value game = call("multiquest/prepare_start_stage", lobby)["detail"]["game_id"];
        // The order matters: the game is started, its end prepared and then closed. Each request
        // begins as the recorded sample, and only the fields it has are replaced, so one loop
        // serves all three.
        for (const char* name : {"start_stage", "prepare_end_stage", "end_stage"}) {
            const std::string path = std::string("multiquest/") + name;
            Value request = samples["api/v2/" + path].with("game_id", game);
            if (request.contains("logs")) request = request.with("is_win", true).with("logs", logsOf({100}));
            if (request.contains("defeats")) request = request.with("defeats", Value::list({}));
            call(path, request);
        }
    }

    LocalServer server;
    Device device;
    std::map<std::string, Value> samples = sampleCalls();
};

// Each battle of the story brings something to try in the next one, and the rest of the game has its own.
TEST_F(Arsenal, EverythingCanBeWon) {
    // The deeds run from top to bottom on the same user. Within a deed the commas keep the order,
    // so a story is read before the battle that comes after it. A section can bring a second piece
    // at level 2, as section_001 does.
    const struct {
        const char* piece;
        std::function<void()> deed;
    } ways[] = {
        {"shw2_twins", [&] { read("section_000"), win(110, "section_001"); }},
        {"shw2_cloud", [&] { read("section_002"), win(110, "section_003"); }},
        {"fiw2_thunder", [&] { read("section_007"), win(110, "section_005"); }},
        {"shw2_shadow", [&] { win(120, "section_event_002"); }},
        {"shw2_meteor",
         [&] {
             win(120, "section_event_002");
             call("buildfesta/invest_product", Value::map({{"festa_id", "festa_002"}}));
         }},
        {"leg2_pier", [&] { takeHex(2), winHex(3), winHex(10); }},
        {"fiw2_star", [&] { stand("fro_map_001", "[1, 2, 5, 6, 7, 10, 12, 18]"), takeHex(21); }},
        {"fiw2_dawn", [&] { stand("fro_map_002", "[1, 3]"), winHex(6); }},
        {"fiw2_frost", [&] { win(110, "section_004"); }},
        {"arm2_antenna", [&] { read("section_008"), win(110, "section_006"); }},
        {"arm2_tower", [&] { winTogether(); }},
        {"leg2_wing", [&] { win(110, "section_001", 2); }},
        {"fiw2_comet", [&] { win(110, "section_003", 2); }},
        {"shw2_sunset",
         [&] {
             // The unit is strengthened first, then its three episodes are read in order, with ids
             // ending in 01 to 03.
             call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 2000}}));
             for (int i = 1; i <= 3; i++) readEpisode("com_scenario_005_000_0" + std::to_string(i));
         }},
    };
    for (const auto& [piece, deed] : ways) {
        // The number must grow by exactly one, so a deed that gives nothing fails, and so does one
        // that gives the piece twice.
        const size_t before = count(piece);
        deed();
        EXPECT_EQ(count(piece), before + 1) << piece;
    }
    // This section was already won at level 1 in the first row, so winning it again must leave the
    // count at 1.
    win(110, "section_001");
    EXPECT_EQ(count("shw2_twins"), 1u) << "the first time alone";
}

}
