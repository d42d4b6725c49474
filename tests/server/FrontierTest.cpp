/*
 * Plays the hex map of one frontier through the server's web calls and checks which hexes open,
 * what they cost and what they bring. Each test starts with a created device; stand hands the
 * server a ready progress, and begin and win fight battles on it. A refused move still answers
 * with code 0 and shows as status 1 in the result, so both have to be looked at. After each test
 * the server must have no errors to tell.
 */
#include "tests/net/webapi/Samples.h"
#include "tests/server/Battles.h"
#include "tests/server/Device.h"
#include "tests/server/Packing.h"

using base::Value;

namespace {

class Frontier : public testing::Test {
protected:
    Frontier() : server(LocalServer::beside()), device(server) { device.create(); }
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }

    // Adds the frontier's id to whatever the request holds, so callers give just the fields of
    // their own call.
    Value call(const std::string& name, Value request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/frontier/" + name, request.with("frontier_id", "fro_std_001"));
        EXPECT_EQ(reply.code, 0) << name;
        return reply.result;
    }
    Value at(const char* name, int64_t hex) { return call(name, Value::map({{"hex_id", hex}})); }
    Value skip(int64_t hex, const char* with) {
        return call("subcontract_hex", Value::map({{"hex_id", hex}, {"cost_case", with}, {"party_number", 0}}));
    }
    // Asks for the whole map anew each time, so it shows what the last move changed. A hex that
    // isn't listed gives 0.
    int64_t status(int64_t hex) {
        for (const Value& record : call("top")["hexes"].asList())
            if (record["hex_id"].asInt64() == hex) return record["status"].asInt64();
        return 0;
    }

    // Takes the cleared hexes as the text of a JSON list, such as "[1, 18, 20]", and puts it into
    // the command unchanged. Released hexes, keys and hours start out empty or zero.
    void stand(const std::string& cleared) {
        server.command(R"(owns {"frontiers": {"fro_std_001": {"map": "fro_map_001", "cleared": )" + cleared +
                       R"(, "released": [], "keys": [0, 0, 0, 0, 0, 0], "hours": {}}}})");
    }
    Value begin(int64_t hex, int64_t supporter) {
        return call("start_stage",
                    Value::map({{"hex_id", hex}, {"party_number", 0}, {"supporter_user_id", supporter}}))["detail"];
    }
    // Starts a battle and ends it at once as won, since the end must carry the game_id that the
    // start gave out. The hits go into the logs, from which the server has to work out whether the
    // battle was perfect.
    Value win(int64_t hex, int hits, int64_t supporter = -7) {
        const Value end = Value::map({{"game_id", begin(hex, supporter)["game_id"]},
                                      {"is_win", true},
                                      {"defeats", Value::list({})},
                                      {"logs", logsOf({100, 100, 100}, 60, hits)}});
        // This goes around call, so no frontier_id is sent; the game_id has to be enough.
        const Device::Reply reply = device.call("api/v2/frontier/end_stage", end);
        EXPECT_EQ(reply.code, 0);
        return reply.result["detail"];
    }

    // Must stay above device: members are built in this order, and the device is built from the
    // server.
    LocalServer server;
    Device device;
};

}

// Hex 2 stands at 40 and can be occupied, while 7 stands at 30 and is refused. Taking 2 lifts 7 to
// 40.
TEST_F(Frontier, OpensHexByHex) {
    EXPECT_EQ(status(1), 50);
    EXPECT_EQ(status(2), 40);
    EXPECT_EQ(status(7), 30);
    EXPECT_EQ(status(21), 20);
    EXPECT_EQ(at("occupy_hex", 7)["status"].asInt64(), 1) << "it isn't open";
    EXPECT_EQ(at("occupy_hex", 3)["status"].asInt64(), 1) << "somebody is there";
    const Value detail = at("occupy_hex", 2)["detail"];
    EXPECT_EQ(detail["map_items"][0].asInt64(), 1);
    EXPECT_EQ(detail["clear_rewards"].size(), 1u);
    EXPECT_EQ(detail["accum_bonus"]["current_point"].asInt64(), 20);
    EXPECT_EQ(status(7), 40);
    EXPECT_EQ(status(24), 40) << "far away";
    EXPECT_EQ(at("occupy_hex", 2)["status"].asInt64(), 1) << "only once";
}

// Unlike begin, this request names no supporter, and the battle must start all the same.
TEST_F(Frontier, ItsBattlesHaveTreasures) {
    at("occupy_hex", 2);
    const Value hex = Value::map({{"hex_id", 3}, {"party_number", 0}});
    EXPECT_NE(call("start_stage", hex)["detail"]["drop_plan"].size(), 0u);
}

// The two lists differ in hex 12 alone, so it is the light that brings hex 21 to 40.
TEST_F(Frontier, TheLighthouseWantsFiveLights) {
    stand("[1, 2, 7, 5, 6, 10, 18]");
    EXPECT_NE(status(21), 40);
    stand("[1, 2, 7, 5, 6, 10, 12, 18]");
    EXPECT_EQ(status(21), 40);
}

TEST_F(Frontier, GuardsWantTheirKeys) {
    at("occupy_hex", 2);
    EXPECT_EQ(at("release_hex", 12)["status"].asInt64(), 1) << "nobody is near";
    EXPECT_EQ(skip(3, "gold")["status"].asInt64(), 0);
    EXPECT_EQ(at("occupy_hex", 8)["status"].asInt64(), 0);
    EXPECT_EQ(at("occupy_hex", 12)["status"].asInt64(), 1) << "it is locked";
    // Taking hex 2 gave one of the first item, and here it is back at 0: releasing the guard uses
    // it up. Until then hex 12 can't be occupied, even with 8 taken beside it.
    const Value detail = at("release_hex", 12)["detail"];
    EXPECT_EQ(detail["frontier"]["map_items"][0].asInt64(), 0);
    EXPECT_EQ(detail["frontier"]["map_items"][1].asInt64(), 0);
    EXPECT_EQ(at("occupy_hex", 12)["status"].asInt64(), 0);
}

TEST_F(Frontier, TakesWhatSkippingCosts) {
    const Value detail = skip(3, "gold")["detail"];
    // One answer holds both the price and the gain: 5000 - 1200 + 800 = 4600.
    EXPECT_EQ(detail["resource"]["gold"].asInt64(), 5000 - 1200 + 800);
    at("occupy_hex", 2);
    EXPECT_EQ(skip(11, "gold")["status"].asInt64(), 1) << "not this one";
    for (const char* way : {"ticket", "gold"}) EXPECT_EQ(skip(3, way)["status"].asInt64(), 1) << "it is cleared";
    EXPECT_EQ(skip(10, "ticket")["status"].asInt64(), 0);
    EXPECT_EQ(call("achieve_map")["status"].asInt64(), 1) << "the goal is far";
    // Giving up works where achieving was just refused, and it leads on to the next map.
    EXPECT_EQ(call("give_up", Value::map({{"cost_case", "gold"}}))["detail"]["frontier"]["map_id"].asText(),
              "fro_map_002");
}

TEST_F(Frontier, TheChosenSupporterFights) {
    EXPECT_EQ(begin(3, -7)["supporter"]["unit"]["unit_id"].asText(), "cbase_007_01");
    // Hex 3 is begun a second time though the first battle was not ended. For an unknown supporter
    // the field is missing altogether, not empty.
    EXPECT_FALSE(begin(3, -1).contains("supporter")) << "there is nobody";
}

TEST_F(Frontier, AsksToFollowAStrangersGirl) {
    stand("[1, 18, 20]");
    Device stranger(server);
    // Set before create, so that the stranger is registered as a second device with a user of its
    // own.
    stranger.device = "device-2";
    stranger.create();
    EXPECT_EQ(win(20, 0)["follow_forecast"].asInt(), 0) << "nobody plays her";
    EXPECT_EQ(win(20, 0, stranger.user)["follow_forecast"].asInt(), 1);
}

TEST_F(Frontier, AHexOpensOnceWhenItsHourHasCome) {
    for (const bool isCleared : {false, true}) {
        server.command(R"(owns {"frontiers": {"fro_std_001": {"map": "fro_map_001", "cleared": [1)" +
                       std::string(isCleared ? ", 16" : "") +
                       R"(], "released": [], "keys": [0, 0, 0, 0, 0, 0], "hours": {"16": 1700000000}}}})");
        // The first look at the map tells of the opened hex and the second no longer does. If 16
        // is among the cleared ones, even the first look is silent.
        EXPECT_EQ(call("top")["time_release_hexes"].size(), isCleared ? 0u : 1u) << "she was there already";
        EXPECT_EQ(call("top")["time_release_hexes"].size(), 0u);
    }
}

TEST_F(Frontier, BattlesWithoutAHitBringSomethingInTheEnd) {
    stand("[1, 18, 20]"); // the battles of the last one have no end
    // Pairs the count towards the reward with the length of the unbroken chain.
    const auto told = [](const Value& bonus) {
        return std::pair(bonus["success_number"].asInt(), bonus["consecutive_success_number"].asInt());
    };
    EXPECT_EQ(told(win(20, 0)["perfect_bonus_info"]), std::pair(1, 1));
    // Two hits leave the count at 1 but break the chain. The next perfect battles give 2 and 1,
    // then 3 and 2, and the third one counted pays.
    EXPECT_EQ(told(win(20, 2)["perfect_bonus_info"]), std::pair(1, 0));
    EXPECT_EQ(told(win(20, 0)["perfect_bonus_info"]), std::pair(2, 1));
    const Value third = win(20, 0);
    EXPECT_EQ(told(third["perfect_bonus_info"]), std::pair(3, 2));
    EXPECT_EQ(third["perfect_bonus_info"]["rewards"][0]["catalog_id"].asText(), "gacha_point");
    EXPECT_GT(third["after"]["resource"]["gacha_point"].asInt(), 0);
    // After the reward the count is back at 0, while the chain of 2 goes on.
    EXPECT_EQ(told(begin(20, -7)["perfect_bonus_info"]), std::pair(0, 2)) << "it begins anew";

    // Also where the map on which she stood is gone.
    server.command(
        R"(owns {"frontiers": {"fro_std_001": {"map": "fro_map_002", "place": 2, "cleared": [1], "released": [],)"
        R"( "keys": [0, 0, 0, 0, 0, 0], "hours": {}, "perfect": 2, "perfect_chain": 2}}})");
    // The progress names this map before it is taken out of the table. The count must still go
    // from 2 to 3 and then start again at 1, with the chain growing to 3 and 4.
    repack(server, "tables/frontier_map.json", [](const Value& rows) { return rows.without("fro_map_002"); });
    EXPECT_EQ(told(win(20, 0)["perfect_bonus_info"]), std::pair(3, 3));
    EXPECT_EQ(told(win(20, 0)["perfect_bonus_info"]), std::pair(1, 4));
}

TEST_F(Frontier, MoreGoldAroundAHexThatPromisesIt) {
    stand("[1, 13]");
    EXPECT_EQ(at("occupy_hex", 22)["status"].asInt64(), 1) << "far away";
    stand("[1, 9, 13]");
    // A fifth of 500 is 100, which makes 600.
    EXPECT_EQ(at("occupy_hex", 23)["detail"]["clear_rewards"][0]["amount"].asInt64(), 600) << "500 and a fifth";
}
