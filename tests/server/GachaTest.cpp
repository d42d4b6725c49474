/*
 * Draws from gachas, trades in exchanges and reads offers on a local server, then compares what
 * the replies tell with what the player's property holds afterwards. A test states its possessions
 * through begin, which also creates the account, and sends its requests through call, which
 * expects reply code 0. A draw that is turned down still has that code and shows itself as status
 * 1 in the result, where one that went through has 0. When a test ends, the server must have noted
 * no errors.
 */
#include "tests/server/Device.h"

using base::Value;

namespace {

// What is paid and what comes for it, as the device is told.
class Gacha : public testing::Test {
protected:
    Gacha() : server(LocalServer::beside()), device(server) {}
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }

    // The possessions go to the server before the account is created, so the new player starts
    // with them.
    void begin(const std::string& owned) {
        server.command("owns " + owned);
        device.create();
    }
    // A wrong code is reported with its path but doesn't stop the test: the result is handed back
    // all the same.
    Value call(const std::string& path, const Value& request) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    Value lot(const char* group, const char* lotCase, const char* costCase) {
        return call("gacha3/lot",
                    Value::map({{"gacha_group_id", group}, {"lot_case", lotCase}, {"cost_case", costCase}}));
    }
    // Fetches the list anew at each call, so two calls around a draw show what the draw has
    // changed. A group that isn't listed gives a default Value.
    Value offer(std::string_view group) {
        const Value list = call("gacha3/get_list", Value::map());
        for (const Value& header : list["headers"].asList())
            if (header["gacha_group_id"].asText() == group) return header;
        return {};
    }
    // Sets each block the schema names for this request to true, so that two answers can be
    // compared as a whole.
    Value owned() {
        Value::Map needs;
        for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) needs.set(block, true);
        return call("user/get_property", needs);
    }

    // Stands before device, which is built from it: members are constructed in this order and
    // destroyed in the reverse one.
    LocalServer server;
    Device device;
};

TEST_F(Gacha, DrawsArePaidOnceAndGivenWhole) {
    begin(R"({"resource": {"gem": 50}})");
    const Value drawn = lot("gch_member", "bulk", "gem");
    ASSERT_EQ(drawn["status"].asInt(), 0);
    const Value& detail = drawn["detail"];
    EXPECT_EQ(detail["rewards"].size(), 10u);
    EXPECT_EQ(detail["prize_ids"].size(), 10u);
    EXPECT_EQ(detail["resource"]["gem"].asInt(), 0);
    // This one counts what was spent, 50, while the resource above it shows what is left, 0.
    EXPECT_EQ(detail["gacha_rank"]["gem"].asInt(), 50);

    // The device that sends the same again hears the same, and nothing more is won.
    const Value before = owned();
    EXPECT_EQ(before["resource"]["gem"].asInt(), 0);
    for (const Value& reward : detail["rewards"].asList()) {
        const std::string id(reward["catalog_id"].asText());
        // Accessories are a plain list of ids. The other three lists hold objects, each with its
        // id under a key of its own, so they are searched separately below.
        bool isThere =
            std::ranges::any_of(before["accessories"].asList(), [&](const Value& one) { return one.asText() == id; });
        // The first pair gives the loop its element type, and the braces after it are converted to
        // that.
        for (const auto& [list, key] :
             {std::pair("units", "unit_id"), {"weapons", "weapon_id"}, {"equipments", "equipment_id"}})
            for (const Value& one : before[list].asList()) isThere |= one[key].asText() == id;
        EXPECT_TRUE(isThere) << id;
    }
    EXPECT_EQ(lot("gch_member", "bulk", "gem")["status"].asInt(), 1) << "no gems are left";
    // The whole property is compared, so a refused draw may not touch any block of it.
    EXPECT_EQ(owned(), before);
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Gacha, ABoxIsEmptyAfterItsLastPrize) {
    begin(R"({"resource": {"gem": 50}})");
    std::set<int64_t> prizes;
    for (int i = 3; i > 0; i--) {
        // Read before the draw of each round, so it runs 3, 2, 1.
        EXPECT_EQ(offer("gch_box")["remain_count_in_gacha"].asInt(), i);
        prizes.insert(lot("gch_box", "single", "gem")["detail"]["prize_ids"][0].asInt64());
    }
    EXPECT_EQ(prizes.size(), 3u) << "each of them once";
    // There are still 35 gems, so it is the empty box that refuses, not the purse.
    EXPECT_EQ(lot("gch_box", "single", "gem")["status"].asInt(), 1);
    // Three draws at 5 gems each: 50 - 15 = 35. The refused fourth one has cost nothing.
    EXPECT_EQ(owned()["resource"]["gem"].asInt(), 35);
}

TEST_F(Gacha, TheDiscountIsForOnceADay) {
    begin(R"({"resource": {"gem": 50}})");
    EXPECT_TRUE(offer("gch_member").contains("discount"));
    // The first draw costs 3 with the discount, 50 - 3 = 47; the next one costs the full 5, 47 - 5
    // = 42.
    EXPECT_EQ(lot("gch_member", "single", "gem")["detail"]["resource"]["gem"].asInt(), 47);
    EXPECT_FALSE(offer("gch_member").contains("discount"));
    EXPECT_EQ(lot("gch_member", "single", "gem")["detail"]["resource"]["gem"].asInt(), 42);
    server.command("clock +1d");
    EXPECT_TRUE(offer("gch_member").contains("discount"));
}

TEST_F(Gacha, KeepsOnlyWhatTheDeviceCanHaveDrawn) {
    begin(R"({"resource": {"gem": 50}})");
    // Sends the same id count times as the ten prizes the device says it has drawn, and returns
    // the status.
    auto fix = [&](int count, const char* id) {
        const auto ids = std::vector<Value>(size_t(count), Value(id));
        return call("gacha3/fix_retry_lot", Value::map({{"gacha_group_id", "gch_again"},
                                                        {"lot_case", "bulk"},
                                                        {"cost_case", "gem"},
                                                        {"catalog_ids", ids}}))["status"]
            .asInt();
    };
    EXPECT_EQ(fix(9, "fiw2_storm"), 1) << "one is missing";
    EXPECT_EQ(fix(10, "cbase_007_05"), 1) << "this gacha has no such prize";
    // Neither of the two refused lists may have been paid for.
    EXPECT_EQ(owned()["resource"]["gem"].asInt(), 50);
    // Ten times the same prize is a possible draw, so it is taken and costs all 50 gems.
    EXPECT_EQ(fix(10, "fiw2_storm"), 0);
    EXPECT_EQ(fix(10, "fiw2_storm"), 1) << "paid once";

    const Value after = owned();
    EXPECT_EQ(after["resource"]["gem"].asInt(), 0);
    EXPECT_EQ(std::ranges::count_if(after["weapons"].asList(),
                                    [](const Value& one) { return one["weapon_id"].asText() == "fiw2_storm"; }),
              10);
}

TEST_F(Gacha, WhatCantBeOwnedTwiceTurnsIntoItsPrice) {
    begin(R"({"resource": {"gem": 100, "gold": 0}, "items": [{"item_id": "ticket_010_01", "amount": 1}],)"
          R"("accessories": ["ribbon_ring", "ribbon_daybreak", "ribbon_mint", "ribbon_cherry"]})");
    // The 100 gems are there, so the refusal comes from her owning all four ribbons.
    EXPECT_EQ(lot("gch_ribbon", "single", "gem")["status"].asInt(), 1) << "gems are for what she lacks";
    const Value reward = lot("gch_ribbon", "single", "ticket")["detail"]["rewards"][0];
    EXPECT_TRUE(reward["is_duplicated"].asBool());
    EXPECT_EQ(reward["convert_item"]["catalog_id"].asText(), "medal_001_01") << "the catalog names no price";
    EXPECT_EQ(reward["convert_item"]["amount"].asInt(), 1) << "the result counts things";
    const Value after = owned();
    EXPECT_EQ(after["exchange_resources"][0]["amount"].asInt(), 1);
    // Still the four from the start: the duplicate became a medal and wasn't added again.
    EXPECT_EQ(after["accessories"].size(), 4u);
}

TEST_F(Gacha, TicketsThatExpireFirstArePaidFirst) {
    // Sorted by their expiry these are numbers 3, 2 and 1. Number 3 ran out in 2001, so 2 is paid
    // first and then 1, against the order of the list.
    begin(R"({"expiration_items": [)"
          R"({"catalog_id": "ticket_001_01", "expire_at": 4102444800, "number": 1, "status": 0},)"
          R"({"catalog_id": "ticket_001_01", "expire_at": 4000000000, "number": 2, "status": 0},)"
          R"({"catalog_id": "ticket_001_01", "expire_at": 1000000000, "number": 3, "status": 0}]})");
    const Value gone = lot("gch_member", "single", "ticket")["detail"]["inventory"]["expiration_items"];
    // The reply names the ticket that was paid and not the two others.
    ASSERT_EQ(gone.size(), 1u);
    EXPECT_EQ(gone[0]["number"].asInt(), 2) << "the third one has expired";
    EXPECT_EQ(gone[0]["status"].asInt(), 1);
    EXPECT_EQ(lot("gch_member", "single", "ticket")["status"].asInt(), 0);
    // Numbers 2 and 1 are used up, and the expired third one doesn't count.
    EXPECT_EQ(lot("gch_member", "single", "ticket")["status"].asInt(), 1);
}

TEST_F(Gacha, AnExchangeGivesTheWantedPiece) {
    begin(
        R"({"expiration_items": [{"catalog_id": "ticket_003_01", "expire_at": 4102444800, "number": 1, "status": 0}]})");
    const Value request = Value::map({{"gexch_id", "gex_costume"}, {"catalog_id", "ribbon_blue"}});
    EXPECT_EQ(call("gacha/exchange", request)["inventory"]["accessories"], Value::list({"ribbon_blue"}));
    // Goes past call, which would report the nonzero code expected here as a failure.
    EXPECT_NE(device.call("api/v2/gacha/exchange", request).code, 0) << "she has it";
}

TEST_F(Gacha, WhatComesWithACostumeIsGivenButNotToldTwice) {
    begin(
        R"({"expiration_items": [{"catalog_id": "ticket_003_01", "expire_at": 4102444800, "number": 1, "status": 0}]})");
    const Value request = Value::map({{"gexch_id", "gex_costume"}, {"catalog_id", "chr1_007_02_001"}});
    const Value answer = call("gacha/exchange", request);
    // The costume alone is named as a reward; what comes with it, prs_laces, appears in the
    // inventory.
    EXPECT_EQ(answer["rewards"].size(), 1u);
    EXPECT_EQ(answer["inventory"]["items"][0]["item_id"].asText(), "prs_laces");
}

TEST_F(Gacha, HomeCountsOffersUntilTheyHaveBeenSeen) {
    begin("{}");
    // Gives -1 where the badge is missing, so that this can't be mistaken for a count of 0.
    const auto badge = [&] {
        const Value top = call("home/top", Value::map());
        for (const Value& each : top["badges"].asList())
            if (each["category"].asInt() == 70) return each["value"].asInt();
        return -1;
    };
    const int before = badge();
    // At least one offer must be unseen, or there would be nothing to count down.
    EXPECT_GT(before, 0);
    call("user/set_any_older", Value::map({{"any_ids", Value::list({"gch_member"})}}));
    EXPECT_EQ(badge(), before - 1);
}

}
