#include "tests/server/Device.h"
#include "tests/server/Packing.h"

using base::Value;

namespace {

// A stranger's account on its way through the lessons.
class Lessons : public testing::Test {
protected:
    Lessons() : server(LocalServer::beside()), device(server) {
        server.command("newcomers");
        device.create();
    }
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }

    Value call(const std::string& path, const Value& request) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    Value owned() { return owned(device); }
    static Value owned(Device& device) {
        Value::Map needs;
        for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) needs.set(block, true);
        return device.call("api/v2/user/get_property", needs).result;
    }
    std::string step() { return std::string(owned()["tutorial_progress"]["main_id"].asText()); }
    static int64_t count(const Value& list, const char* key, std::string_view id) {
        return std::ranges::count_if(list.asList(), [&](const Value& one) { return one[key].asText() == id; });
    }

    // The client is killed, and so is the server.
    void restart() {
        server.down();
        server.up();
        const Device::Reply login =
            device.call("api/v2/account/login", Device::loginArguments().with("login_id", device.user));
        ASSERT_EQ(login.code, 0);
        device.session = login.result["session_id"].asText();
    }

    // Won, and told a second time, as by a client that has never heard the answer.
    void win(const std::string& path, const Value& section) {
        const Value game = call(path + "/start_stage", section.with("party_number", 0))["detail"]["game_id"];
        const Value request = section.with("game_id", game)
                                  .with("is_win", true)
                                  .with("defeats", Value::list({}))
                                  .with("logs", Value::map());
        call(path + "/end_stage", request);
        const Value before = owned();
        call(path + "/end_stage", request);
        EXPECT_EQ(owned(), before);
    }

    static Value section(const char* id, int type) {
        return Value::map({{"section_id", id}, {"quest_type", type}, {"level", 1}});
    }

    LocalServer server;
    Device device;
};

TEST_F(Lessons, EachCallEndsItsStepOnceAndGiftsComeOnce) {
    const auto told = [this](int64_t index) { call("user/set_tutorial_step", Value::map({{"step", index}})); };
    const auto tickets = [](const Value& all) { return count(all, "catalog_id", "ticket_001_01"); };
    told(200), told(300);
    win("tutorial", section("story_tutorial_01_01_01", 130));
    EXPECT_EQ(step(), "main_opMovie");
    told(500), told(600);
    EXPECT_EQ(step(), "main_dressChg") << "the device tells of the costume now";
    const Value dressed = call("unit/modify", Value::map({{"unit_id", "cbase_005_01"},
                                                          {"combat_weapon_number", 0},
                                                          {"shooting_weapon_number", 0},
                                                          {"arm_number", 0},
                                                          {"leg_number", 0},
                                                          {"costume_id", "chr1_005_01_001"}}));
    EXPECT_TRUE(dressed.contains("inventory")) << "what the next step brings";
    EXPECT_EQ(step(), "main_armaChg");
    told(700);
    restart();
    win("tutorial", section("story_tutorial_01_01_02", 130));
    EXPECT_EQ(step(), "main_endScenario");
    told(900);

    const Value story = section("section_000", 110).without("level");
    const Value game = call("singlequest/start_scenario", story)["detail"]["game_id"];
    call("singlequest/end_scenario", story.with("game_id", game));
    EXPECT_EQ(step(), "main_1stPresent");
    call("unit/present", Value::map({{"unit_id", "cbase_005_01"}, {"item_id", "prs_cake"}, {"amount", 1}}));
    EXPECT_EQ(step(), "main_1stCommu");

    const Value episode =
        Value::map({{"unit_id", "cbase_005_01"}, {"type", 1}, {"scenario_id", "com_scenario_005_000_01"}});
    call("scenario/start_scenario", episode);
    EXPECT_EQ(count(owned()["units"], "unit_id", "cbase_004_01"), 0);
    const Value ended = call("scenario/end_scenario", episode);
    EXPECT_EQ(count(ended["inventory"]["units"], "unit_id", "cbase_004_01"), 1) << "Lila joins";
    told(1200); // the client says so, too
    restart();
    EXPECT_EQ(step(), "main_1stPartyEdit");
    EXPECT_EQ(owned()["units"].size(), 3u);

    const auto modify = [this](const std::vector<const char*>& ids) {
        std::vector<Value> slots;
        for (const char* id : ids) slots.push_back(Value::map({{"unit_id", id}}));
        call("party/modify", Value::map({{"party_type", "normal"}, {"party_number", 0}, {"slots", slots}}));
    };
    told(1300); // before the device tells of the party
    modify({"cbase_005_01", "none", "cbase_006_01"});
    EXPECT_EQ(step(), "main_1stPartyEdit") << "nobody has joined";
    modify({"cbase_005_01", "cbase_004_01", "cbase_006_01"});
    EXPECT_EQ(step(), "main_3rdBtl");
    win("singlequest", section("section_001", 110));
    EXPECT_EQ(step(), "main_armamentEnhance");
    call("armament/enhance", Value::map({{"weapon_number", 2}, {"gold", 50}}));
    EXPECT_EQ(step(), "main_unitEnhance");

    const int64_t before = tickets(owned()["expiration_items"]);
    const Value raised = call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 100}}));
    EXPECT_EQ(tickets(raised["inventory"]["expiration_items"]), 10);
    told(1600), told(1600), told(1700);
    EXPECT_EQ(tickets(owned()["expiration_items"]), before + 10);

    const auto keep = [this](const std::vector<Value>& ids) {
        return call("tutorial/gacha_lot", Value::map({{"gacha_group_id", "gch_first"}, {"unit_ids", ids}}))["status"]
            .asInt();
    };
    EXPECT_EQ(keep(std::vector<Value>(10, "cbase_007_05")), 1) << "each prize is there once";
    const std::vector<Value> common{"acs2_scarf", "acs2_headset", "fiw2_ember", "fiw2_tide", "arm2_dust", "leg2_dust"};
    const auto with = [&common](std::vector<Value> more) {
        more.insert(more.end(), common.begin(), common.end());
        return more;
    };
    EXPECT_EQ(keep(with({"cbase_005_05", "cbase_007_05", "cbase_006_04", "cbase_005_02"})), 1) << "two of the rarest";
    const std::vector<Value> drawn = with({"cbase_005_05", "cbase_006_04", "acs2_wings", "cbase_005_02"});
    EXPECT_EQ(keep(drawn), 0);
    EXPECT_EQ(step(), "main_finish");
    restart();
    const Value all = owned();
    EXPECT_EQ(keep(drawn), 1);
    EXPECT_EQ(owned(), all);
    EXPECT_EQ(tickets(all["expiration_items"]), before);
    EXPECT_EQ(count(all["units"], "unit_id", "cbase_007_01"), 1) << "Sena joins";
    EXPECT_TRUE(server.errors().empty());
}

// Where there is no first gacha, any other one ends the last lesson; also of who stood before it.
TEST_F(Lessons, AnyDrawWillDoWithoutTheFirstGacha) {
    const auto stand = [this] {
        server.command(R"(owns {"tutorial_progress": {"main_id": "main_viewGacha", "main_step": 1700}, )"
                       R"("resource": {"gem": 50}})");
    };
    const auto draw = [this] {
        return call("gacha3/lot",
                    Value::map({{"gacha_group_id", "gch_member"}, {"lot_case", "single"}, {"cost_case", "gem"}}));
    };
    stand();
    draw();
    EXPECT_EQ(step(), "main_viewGacha") << "the first one waits for her";
    repack(server, "gacha.json", [](const Value& all) {
        std::vector<Value> headers;
        for (const Value& header : all["headers"].asList())
            if (header["type"].asText() != "tutorial") headers.push_back(header);
        return all.with("headers", headers);
    });
    const Value inventory = draw()["detail"]["inventory"];
    EXPECT_EQ(inventory["tutorial_progress"]["main_id"].asText(), "main_finish");
    EXPECT_EQ(count(inventory["units"], "unit_id", "cbase_007_01"), 1) << "Sena joins";
    EXPECT_FALSE(draw()["detail"]["inventory"].contains("tutorial_progress"));
}

// As the packer advises who wants no such gacha.
TEST_F(Lessons, WithoutTheFirstGachaTheLessonsEndOneEarlier) {
    repack(server, "tables/tutorial_progress.json", [](const Value& rows) {
        return rows.without("main_gachaTicket")
            .without("main_viewGacha")
            .with("main_unitEnhance", rows["main_unitEnhance"].with("next", "main_finish"));
    });
    server.command(R"(owns {"tutorial_progress": {"main_id": "main_unitEnhance", "main_step": 1500}})");
    const Value raised = call("unit/enhance", Value::map({{"unit_id", "cbase_005_01"}, {"energy", 100}}));
    EXPECT_EQ(count(raised["inventory"]["units"], "unit_id", "cbase_007_01"), 1) << "Sena joins";
    const Value progress = owned()["tutorial_progress"];
    EXPECT_EQ(progress["main_id"].asText(), "main_finish");
    EXPECT_EQ(progress["flags"].size(), 3u) << "what unlocks.json opens then";
}

// The server runs for days.
TEST_F(Lessons, StrangersHaveWhatIsWrittenNow) {
    const auto packWith = [this](const char* weapon, const char* item) {
        repack(server, "tutorial.json", [&](const Value& all) {
            const Value& account = all["account"];
            const Value blade = account["weapons"][0].with("weapon_id", weapon),
                        present = Value::map({{"item_id", item}, {"amount", 2}});
            return all.with("account", account.with("weapons", Value::list({blade, account["weapons"][1]}))
                                           .with("items", Value::list({present})));
        });
    };
    packWith("fiw2_star", "prs_cake");
    Device late(server);
    late.device = "device-2";
    late.create();
    EXPECT_EQ(count(owned(late)["weapons"], "weapon_id", "fiw2_star"), 1);

    // What she needs is gone, and something else has taken its place.
    const Value before = owned();
    restart();
    EXPECT_EQ(owned()["weapons"], before["weapons"]) << "she lacks nothing";
    for (const auto& [table, ids] : std::map<std::string, std::vector<const char*>>{
             {"weapon_base", {"fiw2_calm"}}, {"present", {"prs_flowers", "prs_record"}}})
        repack(server, "tables/" + table + ".json", [&](Value rows) {
            for (const char* id : ids) rows = rows.without(id);
            return rows;
        });
    for (int visit = 0; visit < 2; ++visit) {
        restart();
        const Value now = owned();
        EXPECT_EQ(count(now["weapons"], "weapon_id", "fiw2_star"), 1);
        EXPECT_EQ(count(now["items"], "item_id", "prs_cake"), 1);
    }
}

}
