/*
 * Changes the data of a running server while a player is in the middle of something, and checks
 * that she still gets what she was promised and pays nothing on data she hasn't seen. A test sets
 * her up with begin, starts a battle, an order or a draw, rewrites JSON files through repack,
 * remove or server.replace, and then finishes what was started. After tellDevices, home/top
 * answers OldData until beginAnew logs in and takes over the new sheet revision. A change stays
 * for the rest of the test unless the test puts the old text back.
 */
#include "tests/server/Packing.h"
#include "tests/server/Battles.h"
#include "tests/server/Device.h"

using base::Value;

namespace {

// Somebody changes the world while others play in it.
class Packing : public testing::Test {
protected:
    Packing() : server(LocalServer::beside()), device(server) {}
    // An error that the server has noted fails the test even if each answer was right. A test that
    // provokes one must check it itself and set isSpoilt.
    void TearDown() override {
        if (!isSpoilt) EXPECT_EQ(server.errors(), std::vector<std::string>());
    }

    // The command goes out before the account is created. Whatever else concerns new accounts,
    // like "newcomers", has to be sent before begin.
    void begin(const std::string& owned) {
        server.command("owns " + owned);
        device.create();
    }
    // The check doesn't stop the test: after a refusal it goes on with whatever result came. Use
    // codeOf where a refusal is expected.
    Value call(const std::string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    int codeOf(const std::string& path, const Value& request = Value::map()) {
        return device.call("api/v2/" + path, request).code;
    }
    // As the game does when it hears that its data are old.
    void beginAnew() {
        // The same player logs in, by device.user. Session and sheet revision must both come from
        // this answer: with the old revision the device would still be out of date after
        // tellDevices.
        const Value said = call("account/login", Device::loginArguments().with("login_id", device.user));
        device.session = said["session_id"].asText();
        device.sheet = std::to_string(said["asset_version"]["sheet"].asInt());
    }
    // Writes the table back without this row. The sheet revision stays as it was until
    // tellDevices.
    void remove(const std::string& table, const std::string& id) {
        repack(server, "tables/" + table + ".json", [&](const Value& rows) { return rows.without(id); });
    }
    // Counts the sheet revision up by one and keeps it between 1 and 1,000,000: 41 becomes 42, and
    // 1,000,000 % 1,000,000 + 1 is 1 again. So the new number always differs from the one that the
    // device holds.
    void tellDevices() {
        repack(server, "revisions.json",
               [](const Value& all) { return all.with("sheet", all["sheet"].asInt64() % 1'000'000 + 1); });
    }
    Value owned() {
        Value::Map needs;
        for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) needs.set(block, true);
        return call("user/get_property", needs);
    }
    int64_t owned(const char* resource) { return owned()["resource"][resource].asInt64(); }

    static constexpr int OldData = 12;
    bool isSpoilt = false; // the server has told of it
    // Declared before device, which is built from it: members are initialised in this order and
    // destroyed in reverse.
    LocalServer server;
    Device device;
};

TEST_F(Packing, APresentWhoseThingIsGoneWaitsForItsReturn) {
    begin("{}");
    const auto waiting = [&] {
        beginAnew();
        const size_t list = call("inbox/get_receivables")["receivables"].size();
        EXPECT_EQ(call("home/top")["badges"][0]["value"].asInt64(), int64_t(list)) << "the mark";
        return list;
    };
    // Names all four numbers each time, also those that are taken or held back; these count
    // neither as received nor as failed.
    const Value all = Value::map({{"numbers", Value::list({1, 2, 3, 4})}});
    EXPECT_EQ(waiting(), 4u);
    const std::string catalog = base::readFile(server.folder() + "/world/tables/catalog.json").value();
    remove("catalog", "ribbon_red"); // there are two
    // Two of the four presents are ribbons. The first round hands out the other two, the second
    // finds nothing.
    for (const size_t given : {2, 0}) {
        EXPECT_EQ(waiting(), given);
        const Value taken = call("inbox/receive", all);
        EXPECT_EQ(taken["receiveds"].size(), given);
        EXPECT_TRUE(taken["faileds"].empty());
    }
    server.replace("tables/catalog.json", catalog);
    EXPECT_EQ(waiting(), 2u);
    const Value taken = call("inbox/receive", all);
    // Both ribbons are back: one goes into the inventory, and the second of the same kind is
    // converted.
    EXPECT_EQ(taken["inventory"]["accessories"], Value::list({"ribbon_red"}));
    EXPECT_EQ(taken["converteds"].size(), 1u);
    EXPECT_EQ(waiting(), 0u);
}

TEST_F(Packing, ABattleIsPaidAsItBegan) {
    begin(R"({"resource": {"gem": 100, "gold": 0}})");
    const Value quest = Value::map({{"quest_type", 110}, {"section_id", "section_001"}, {"level", 2}});
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"only the price", [] {}},
        {"who fights is gone", [&] { remove("chara_base", "cbase_005_01"); }},
        {"its section is gone", [&] { remove("story_quest_section", "section_001"); }},
    };
    // Changes pile up over the passes: the price rises by 7 each time, and removed rows stay away.
    // The section goes last, since each pass starts a battle in it.
    for (const auto& [name, change] : changes) {
        SCOPED_TRACE(name);
        const Value begun =
            call("singlequest/start_stage", quest.with("party_number", 0).with("supporter_user_id", -7));
        const Value game = quest.with("party_number", 0).with("game_id", begun["detail"]["game_id"]);
        const int64_t gems = owned("gem"), gold = owned("gold");
        int64_t before = 0;
        repack(server, "tables/defines.json", [&](const Value& rows) {
            // repack runs the edit before it returns, so this is set when the continue is checked.
            // With a price of p the row now says p + 7, but gems - p is still expected: the battle
            // keeps the price it began with.
            before = rows["battleContinueCostSingle"]["value"].asInt64();
            return rows.with("battleContinueCostSingle", Value::map({{"value", before + 7}}));
        });
        change();
        tellDevices();
        EXPECT_EQ(call("singlequest/continue_stage", game)["detail"]["resource"]["gem"].asInt64(), gems - before);
        const Value end = quest.with("game_id", game["game_id"])
                              .with("is_win", true)
                              .with("defeats", Value::list({}))
                              .with("logs", logsOf({100, 100, 100}));
        const Value won = call("singlequest/end_stage", end)["detail"];
        EXPECT_EQ(won["basic_rewards"]["gold"].asInt64(), 1500) << "what this stage brings";
        EXPECT_GT(won["after"]["resource"]["gold"].asInt64(), gold);
        // The calls that belong to the battle are still answered after tellDevices; home/top is
        // the first to be refused.
        EXPECT_EQ(codeOf("home/top"), OldData) << "then the game begins anew";
        beginAnew();
        EXPECT_GT(owned("gold"), gold);
    }
}

TEST_F(Packing, ABattleInAFrontierThatIsGoneIsPaid) {
    begin("{}");
    const Value hex = Value::map({{"frontier_id", "fro_std_001"}, {"hex_id", 3}, {"party_number", 0}});
    const Value game = call("frontier/start_stage", hex)["detail"]["game_id"];
    const std::string maps = base::readFile(server.folder() + "/world/tables/frontier_map.json").value();
    repack(server, "tables/frontier_map.json", [](const Value&) { return Value::map(); });
    const Value won = call("frontier/end_stage", Value::map({{"game_id", game},
                                                             {"is_win", true},
                                                             {"defeats", Value::list({})},
                                                             {"logs", logsOf({100, 100, 100})}}))["detail"];
    EXPECT_EQ(won["basic_rewards"]["gold"].asInt64(), 1100);
    EXPECT_TRUE(won["frontier"].isNull());
    // ASSERT, because the next line reads errors()[0]. If it stops the test here, isSpoilt stays
    // false and TearDown checks the errors too.
    ASSERT_EQ(server.errors().size(), 1u);
    EXPECT_NE(server.errors()[0].find("is left out"), std::string::npos);
    isSpoilt = true;
}

TEST_F(Packing, AStoryCountsThatWasReadMeanwhile) {
    begin(R"({"quests": {"section_000": {"scenario": {"status": 0}}}})");
    const Value story = Value::map({{"quest_type", 110}, {"section_id", "section_000"}}),
                episode =
                    Value::map({{"unit_id", "cbase_005_01"}, {"type", 1}, {"scenario_id", "com_scenario_005_000_01"}});
    const Value game = call("singlequest/start_scenario", story)["detail"]["game_id"];
    // What the start promises is compared by count with what the end brings after the revision has
    // changed.
    const Value seen = call("scenario/start_scenario", episode)["rewards"];
    tellDevices();
    EXPECT_GT(call("singlequest/end_scenario", story.with("game_id", game))["detail"]["clear_rewards"].size(), 0u);
    EXPECT_EQ(call("scenario/end_scenario", episode)["rewards"].size(), seen.size());
    EXPECT_EQ(codeOf("home/top"), OldData) << "then the game begins anew";
}

TEST_F(Packing, ANewcomersNameAndLessonsCount) {
    server.command("newcomers");
    begin("{}");
    // Her name, flag and step are accepted although her sheet is old; the login below shows that
    // they were kept.
    tellDevices();
    EXPECT_EQ(call("user/set_name", Value::map({{"new_name", "ハル"}}))["status"].asInt(), 0);
    call("user/set_tutorial_flag", Value::map({{"flag", 3}}));
    call("user/set_tutorial_step", Value::map({{"step", 200}}));
    EXPECT_EQ(codeOf("home/top"), OldData) << "then the game begins anew";
    beginAnew();
    const Value own = owned();
    EXPECT_EQ(own["profile"]["name"].asText(), "ハル");
    EXPECT_EQ(own["tutorial_progress"]["main_step"].asInt(), 200);
    EXPECT_EQ(own["tutorial_progress"]["flags"][0].asInt(), 3);
}

TEST_F(Packing, NobodyPaysAPriceThatSheHasntSeen) {
    begin(R"({"resource": {"gem": 100, "gold": 0}})");
    tellDevices();
    const Value order = Value::map({{"group_id", "exg_supply"},
                                    {"exchange_id", "exg_supply_gold"},
                                    {"amount", 1},
                                    {"prev_exchange_called_at", int64_t(std::time(nullptr))}}),
                lot = Value::map({{"gacha_group_id", "gch_ribbon"}, {"lot_case", "single"}, {"cost_case", "gem"}});
    EXPECT_EQ(codeOf("item/exchange", order), OldData);
    EXPECT_EQ(codeOf("gacha3/lot", lot), OldData);
    beginAnew();
    EXPECT_EQ(owned("gem"), 100);
}

TEST_F(Packing, WhatSheHasDrawnAtLastIsHers) {
    begin(R"({"resource": {"gem": 150}, "weapons": []})");
    // Keeps a draw of ten, all with the same id. A success costs 50 gems, so she goes from 150 to
    // 100 and then to 50; the two refusals before the login cost nothing.
    const auto keep = [this](const char* id) {
        const Value all = std::vector<Value>(10, Value(id));
        return call("gacha3/fix_retry_lot", Value::map({{"gacha_group_id", "gch_again"},
                                                        {"lot_case", "bulk"},
                                                        {"cost_case", "gem"},
                                                        {"catalog_ids", all}}))["status"]
            .asInt();
    };
    EXPECT_EQ(keep("fiw2_storm"), 0) << "the version before has noted nothing";
    EXPECT_EQ(owned("gem"), 100);
    // The list is asked for while gch_again is still there. One draw is then accepted even though
    // its header, group and prizes are gone.
    call("gacha3/get_list");
    repack(server, "gacha.json", [](const Value& all) { return all.with("headers", Value::list({})); });
    repack(server, "tables/gacha_group.json", [](const Value& rows) { return rows.without("gch_again"); });
    repack(server, "tables/prize_again.json", [](const Value&) { return Value::map(); });
    remove("catalog", "shw2_sunset");
    tellDevices();
    EXPECT_EQ(keep("shw2_sunset"), 1) << "nobody has it any more";
    EXPECT_EQ(keep("fiw2_storm"), 0);
    EXPECT_EQ(keep("fiw2_storm"), 1) << "nobody draws there any more";
    EXPECT_EQ(codeOf("gacha3/get_list"), OldData) << "then the game begins anew";
    beginAnew();
    EXPECT_EQ(owned("gem"), 50);
    call("gacha3/get_list");
    // With gems enough, the refusal can't come from want of them.
    server.command(R"(owns {"resource": {"gem": 100}})");
    EXPECT_EQ(keep("fiw2_storm"), 1) << "it is over";
}

TEST_F(Packing, SoIsHerFirstDraw) {
    std::vector<Value> tickets;
    for (int number = 1; number <= 10; ++number)
        tickets.push_back(Value::map(
            {{"catalog_id", "ticket_001_01"}, {"expire_at", 4102444800}, {"number", number}, {"status", 0}}));
    begin(base::writeJson(Value::map({{"expiration_items", tickets}})));
    call("gacha3/get_list");
    repack(server, "gacha.json", [](const Value& all) { return all.with("headers", Value::list({})); });
    for (const char* table : {"gacha_group", "gch_first", "prize_first"})
        repack(server, std::string("tables/") + table + ".json", [](const Value&) { return Value::map(); });
    tellDevices();
    const Value drawn = Value::list({"cbase_005_05", "cbase_006_04", "acs2_wings", "cbase_005_02", "acs2_scarf",
                                     "acs2_headset", "fiw2_ember", "fiw2_tide", "arm2_dust", "leg2_dust"});
    const Value kept = Value::map({{"gacha_group_id", "gch_first"}, {"unit_ids", drawn}});
    for (const int status : {0, 1}) // once
        EXPECT_EQ(call("tutorial/gacha_lot", kept)["status"].asInt(), status);
    EXPECT_EQ(codeOf("home/top"), OldData) << "then the game begins anew";
}

TEST_F(Packing, WhatIsPaidComesAlsoWhenTheShopHasNoneLeft) {
    begin(R"({"profile": {"birthday": "2000/01/01"}, "resource": {"gem": 0}})");
    repack(server, "tables/payment_element.json", [](const Value& rows) {
        return rows.with("gem_060", rows["gem_060"].with("bonusId", "ribbon_blue").with("bonusAmount", 1));
    });
    const Value order = Value::map({{"product_id", "corvanthe.gem.060"}});
    EXPECT_EQ(call("payment/inappbilling_request", order)["status"].asInt(), 0);
    remove("payment_element", "gem_060");
    const std::string catalog = base::readFile(server.folder() + "/world/tables/catalog.json").value();
    remove("catalog", "ribbon_blue");
    EXPECT_EQ(call("payment/inappbilling_deposit")["resource"]["gem"].asInt(), 60);
    EXPECT_EQ(call("payment/inappbilling_deposit")["status"].asInt(), 1) << "once";
    // Counted while the ribbon is unknown, so the one more after its return is the ribbon's
    // present.
    const size_t before = call("inbox/get_receivables")["receivables"].size();
    server.replace("tables/catalog.json", catalog);
    EXPECT_EQ(call("inbox/get_receivables")["receivables"].size(), before + 1) << "the ribbon";
}

// They don't say what they bring.
TEST_F(Packing, AnOlderOrderWaitsForItsProduct) {
    begin(R"({"resource": {"gem": 0}, "orders": [)"
          R"({"product_id": "corvanthe.gem.060", "yen": 120, "is_credited": false}, )"
          R"({"product_id": "corvanthe.gem.320", "yen": 610, "is_credited": false}]})");
    const std::string shop = base::readFile(server.folder() + "/world/tables/payment_element.json").value();
    remove("payment_element", "gem_060");
    // Only the second order can be credited, 0 + 320. The first stays open until the shop has its
    // row again, and then 320 + 60 is 380.
    EXPECT_EQ(call("payment/inappbilling_deposit")["resource"]["gem"].asInt(), 320);
    server.replace("tables/payment_element.json", shop);
    EXPECT_EQ(call("payment/inappbilling_deposit")["resource"]["gem"].asInt(), 380);
}

TEST_F(Packing, ADailySheetGoesOnAfterADayWithoutIt) {
    begin("{}");
    call("home/top");
    // Moves the clock a day on, visits home and gives the progress of login_daily, or 0 if home
    // doesn't show it.
    const auto stamp = [&] {
        server.command("clock +1d");
        for (const Value& event : call("home/top")["event_progresses"].asList())
            if (const Value& detail = event["event_progress"]["detail"];
                detail["event_login_id"].asText() == "login_daily")
                return detail["user_progress"].asInt();
        return 0;
    };
    for (const int day : {1, 2}) EXPECT_EQ(stamp(), day);
    const std::string sheets = base::readFile(server.folder() + "/world/login.json").value();
    // Keeps only the second event, which isn't login_daily. The day without the sheet neither adds
    // a stamp nor starts it over: 1, 2, nothing, 3.
    repack(server, "login.json", [](const Value& all) { return all.with("events", Value::list({all["events"][1]})); });
    EXPECT_EQ(stamp(), 0);
    server.replace("login.json", sheets);
    EXPECT_EQ(stamp(), 3);
}

TEST_F(Packing, AWorldWithoutResidentsHasNobodyToFind) {
    begin("{}");
    const auto newFollowers = [this] { return call("home/top")["badges"][1]["value"].asInt(); };
    call("user/follow", Value::map({{"target_user_id", 900'000'001}}));
    EXPECT_EQ(newFollowers(), 1) << "she is glad of it";
    repack(server, "residents.json", [](const Value& all) { return all.with("residents", Value::list({})); });
    EXPECT_EQ(newFollowers(), 0);
    // She follows the first already, but not the second. Neither is in the world now, and still
    // both calls are answered, with no messages.
    for (const int64_t id : {900'000'001, 910'000'001}) {
        const Value nobody = Value::map({{"target_user_id", id}});
        EXPECT_EQ(call("user/follow", nobody)["status"].asInt(), 0);
        EXPECT_EQ(call("user/get_private_message", nobody.with("after_at", 0))["messages"].size(), 0u);
    }
}

}
