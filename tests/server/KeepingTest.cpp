/*
 * Puts a player into a state through the server's "owns" command, lets logins, visits or days go
 * by, and checks that what she had or earned is still there, replaced or sent to her. Property is
 * read for what she holds, and the inbox for what was sent. Several tests repeat the visit,
 * because a repair or a present must come once and not again at the next one. The device is
 * optional so that a test can put a new player on the same server.
 */
#include "tests/server/Device.h"

using base::Value;

namespace {

// What a player has stays hers, also where an older server took it.
class Keeping : public testing::Test {
protected:
    Keeping() : server(LocalServer::beside()) { device.emplace(server); }
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }

    Value call(const std::string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device->call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    // Logs the same user in again and keeps the new session id on the device for the calls that
    // follow.
    void logIn() {
        const Value said = call("account/login", Device::loginArguments().with("login_id", device->user));
        device->session = said["session_id"].asText();
    }
    Value property() {
        Value::Map asked;
        for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) asked.set(block, true);
        return call("user/get_property", asked);
    }
    // For lists of plain ids; find below is for lists of objects.
    static bool has(const Value& list, std::string_view name) {
        return std::ranges::any_of(list.asList(), [name](const Value& one) { return one.asText() == name; });
    }
    // Reports a failure when nothing matches, and returns an empty map so that the caller still
    // has something to read from.
    static Value find(const Value& list, const char* key, const Value& id) {
        for (const Value& one : list.asList())
            if (Value::alike(one[key], id)) return one;
        ADD_FAILURE() << "there is none";
        return Value::map();
    }
    // What waits in the inbox beside what everybody finds there: "gold 3000, gem 20".
    std::string sent(const std::string& message) {
        std::string all;
        // The presents are looked at but not received, so they stay in the box and a later call
        // lists the earlier ones too.
        const Value presents = call("inbox/get_receivables");
        for (const Value& present : presents["receivables"].asList())
            if (present["message"].asText() == message)
                all += (all.empty() ? "" : ", ") + std::string(present["catalog_id"].asText()) + " " +
                       std::to_string(present["amount"].asInt());
        return all;
    }

    // {"weapon_id": "shw2_roof", "weapon_number": 1, …}
    static std::string piece(const std::string& kind, const std::string& id, int number, int level, int exp,
                             const char* cards) {
        // The cards are pasted in as they are, so the caller brings their quotes and commas.
        return "{\"" + kind + "_id\": \"" + id + "\", \"" + kind + "_number\": " + std::to_string(number) +
               ", \"level\": " + std::to_string(level) + ", \"exp\": " + std::to_string(exp) +
               R"(, "gradeup_count": 0, "quality": 0, "is_favorite": false, "equipped_unit_id": "none", )"
               R"("passive_skills": [], "memoca_slots": [)" +
               cards + "]}";
    }

    LocalServer server;
    std::optional<Device> device;
};

TEST_F(Keeping, AGirlBringsHerDress) {
    server.command(R"(owns {"resource": {"gem": 150}})");
    device->create();
    const Value bought = call("item/exchange", Value::map({{"group_id", "exg_member"},
                                                           {"exchange_id", "exg_member_mio"},
                                                           {"amount", 1},
                                                           {"prev_exchange_called_at", int64_t(std::time(nullptr))}}));
    EXPECT_TRUE(has(bought["inventory"]["costumes"], "chr1_006_03_001"));
    // Writes the costume list anew without the dress, so the next login has to find that it is
    // missing.
    server.command(R"(owns {"costumes": ["chr1_006_01_001"]})"); // as it was
    for (int visit = 0; visit < 2; ++visit) {
        logIn();
        const Value costumes = property()["costumes"];
        // Counts instead of using has, which wouldn't notice a dress that the second login added
        // again.
        EXPECT_EQ(
            std::ranges::count(costumes.asList(), "chr1_006_03_001", [](const Value& one) { return one.asText(); }), 1);
    }
}

TEST_F(Keeping, PiecesThatNobodyCanWearBecomeRealOnes) {
    device->create();
    // Number 31 stands three levels above what its successor can reach and holds a card; 32 and 33
    // fit as they are.
    server.command(R"(owns {"resource": {"gold": 100}, "memocas": [], "weapons": [)" +
                   piece("weapon", "wep_short", 31, 23, 30, R"("itm3_photo")") + ", " +
                   piece("weapon", "wep_long", 32, 4, 30, R"("none")") + "], \"equipments\": [" +
                   piece("equipment", "eqp_leg", 33, 1, 0, "") + "]}");
    for (int visit = 0; visit < 2; ++visit) {
        logIn();
        const Value now = property();
        // Looked up by number, since that stays the same while the id is replaced.
        const Value sword = find(now["weapons"], "weapon_number", 31), gun = find(now["weapons"], "weapon_number", 32);
        EXPECT_EQ(sword["weapon_id"].asText(), "fiw2_calm");
        EXPECT_EQ(sword["level"].asInt(), 20) << "its last one";
        EXPECT_TRUE(has(sword["passive_skills"], "gear_near_1"));
        EXPECT_EQ(gun["weapon_id"].asText(), "shw2_roof");
        EXPECT_EQ(gun["level"].asInt(), 4);
        EXPECT_EQ(gun["exp"].asInt(), 30);
        EXPECT_EQ(find(now["equipments"], "equipment_number", 33)["equipment_id"].asText(), "leg2_run");
        // The first piece falls from 23 to 20. Its 30 exp and the three levels come back as gold,
        // 100 + 30 + 4040 + 4450 + 4880 = 13500, and the second login adds nothing to it.
        EXPECT_EQ(now["resource"]["gold"].asInt(), 100 + 30 + 4040 + 4450 + 4880) << "three levels too many";
        // The card that sat in the replaced piece is back among her cards, once.
        EXPECT_EQ(find(now["memocas"], "memoca_id", "itm3_photo")["amount"].asInt(), 1);
    }
}

TEST_F(Keeping, OthersLearnFromAPieceAndItsCardComesBack) {
    server.command(R"(owns {"weapons": [)" + piece("weapon", "shw2_roof", 1, 1, 0, "") + ", " +
                   piece("weapon", "shw2_twins", 2, 1, 0, R"("itm3_photo", "none")") + ", " +
                   piece("weapon", "shw2_cloud", 3, 1, 0, R"("itm3_radio")") + "]}");
    device->create();
    // Names the weapon to be given up; the list of equipments is sent too, though it is empty.
    const auto pieces = [](int number) {
        return Value::map({{"weapon_numbers", Value::list({number})}, {"equipment_numbers", Value::list({})}});
    };
    const std::string message = "手放した装備に入っていたカードです";
    const Value taught =
        call("armament/inheritance",
             pieces(2).with("base_weapon_number", 1).with("base_equipment_number", 0))["after"]["weapon"];
    // The five steps take 750 and lead from level 1 to 6; 900 - 750 = 150 is left as exp.
    EXPECT_EQ(taught["level"].asInt(), 6) << "900 are 50, 80, 130, 200 and 290";
    EXPECT_EQ(taught["exp"].asInt(), 150);
    // The second slot held "none", which isn't a card and sends nothing.
    EXPECT_EQ(sent(message), "itm3_photo 1");
    server.command(R"(owns {"resource": {"gold": 300}, "max_resource": {"gold": 200}})"); // by a present
    logIn();
    const Value sold = call("armament/sell", pieces(3).with("catalog_ids", Value::list({})));
    // Her gold was above its limit of 200 already. The sale adds nothing, but it doesn't cut her
    // down to 200 either.
    EXPECT_EQ(sold["resource"]["gold"].asInt(), 300);
    EXPECT_EQ(sent(message), "itm3_photo 1, itm3_radio 1");
}

// Of two players, one comes back on the day after, the other one in the next round.
TEST_F(Keeping, WhatPointsHaveEarnedComesAfterAFesta) {
    // In each row, begin is the day within a round of 28 days on which the festa is entered, and
    // rest is what the inbox must hold afterwards, in this order.
    const struct {
        const char *festa, *points, *message, *rest;
        int begin;
    } festas[] = {
        {"festa_002", R"({"festa_resource_id": "fep_lantern", "amount": 950})", "さんばしの夜市の報酬です",
         "gem 10, shw2_meteor 1, gold 3000, prs_cake 2, gem 20, mat_core 1", 0},
        {"festa_001", R"({"festa_resource_id": "fep_light", "amount": 350})", "残り火まつりの報酬です",
         "gold 3000, mat_ember 2, gem 20, shw2_meteor 1", 14},
    };
    int today = 0, number = 1;
    // The clock command takes a step, not a date, so the difference is sent: from day 1 to day 13
    // it is "+12d".
    const auto goTo = [&](int day) {
        server.command("clock +" + std::to_string(day - today) + "d");
        today = day;
    };
    for (const auto& [festa, points, message, rest, begin] : festas)
        for (const int after : {13, 29}) {
            // Rounds up to the next multiple of 28 and adds begin. From day 15 this is 42 / 28 *
            // 28 = 28, and from day 59 with begin 14 it is 84 + 14 = 98.
            goTo((today + 27) / 28 * 28 + begin);
            // A new player for each run, so presents from the run before aren't in her inbox.
            device.emplace(server);
            device->device = "device-" + std::to_string(++number);
            device->create();
            call("home/top");
            call("festa/get_info", Value::map({{"festa_id", festa}}));
            server.command(std::string(R"(owns {"festa_resources": [)") + points + "]}");
            goTo(today + 1);
            call("home/top");
            EXPECT_EQ(sent(message), "") << "its page still has them";
            // Counts from the first day, which was yesterday: begun on day 28, 29 days after it is
            // day 57, already in the next round.
            goTo(today - 1 + after);
            // The second visit is a day later and must find the same presents, not twice as many.
            for (int visit = 0; visit < 2; ++visit) {
                call("home/top");
                EXPECT_EQ(sent(message), rest) << after;
                goTo(today + 1);
            }
        }
}

TEST_F(Keeping, WhatACardHasEarnedComesAfterIt) {
    device->create();
    call("home/top");
    call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 10}}));
    server.command("clock +19d");
    call("home/top");
    EXPECT_EQ(sent("ビンゴの報酬です"), "");
    // These are days 20, 21 and 29. The present comes with the first of them and isn't repeated on
    // the others.
    for (const char* later : {"clock +1d", "clock +1d", "clock +8d"}) {
        server.command(later);
        call("home/top");
        EXPECT_EQ(sent("ビンゴの報酬です"), "prs_cake 1");
    }
}

}
