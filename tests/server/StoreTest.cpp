#include "tests/server/Device.h"

using base::Value;

namespace {

// Where money is taken, and where one thing goes for another.
class Store : public testing::Test {
protected:
    Store() : server(LocalServer::beside()), device(server) {}
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }
    void begin(const std::string& owned) {
        server.command("owns " + owned);
        device.create();
    }
    Value call(const std::string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    Value exchange(const char* group, const char* offer, int64_t count) {
        return call("item/exchange", Value::map({{"group_id", group},
                                                 {"exchange_id", offer},
                                                 {"amount", count},
                                                 {"prev_exchange_called_at", int64_t(std::time(nullptr))}}));
    }

    LocalServer server;
    Device device;
};

TEST_F(Store, WhatIsPaidIsCreditedOnce) {
    begin(R"({"profile": {"birthday": "2000/01/01"}, "resource": {"gem": 50}})");
    const Value order = Value::map({{"product_id", "corvanthe.gem.060"}});
    EXPECT_EQ(call("payment/inappbilling_deposit")["status"].asInt(), 1) << "nothing was paid";
    EXPECT_EQ(call("payment/inappbilling_request", order)["status"].asInt(), 0);
    EXPECT_EQ(call("payment/inappbilling_request", order)["status"].asInt(), 0) << "the same purchase, tried again";
    server.command("paid 120");
    EXPECT_EQ(call("payment/inappbilling_deposit")["resource"]["gem"].asInt(), 110);
    EXPECT_EQ(call("payment/inappbilling_deposit")["status"].asInt(), 1);
    call("payment/inappbilling_request", order);
    server.command("paid 240");
    for (const char* product : {"house", "corvanthe.gem.opening"}) // there is none, and its sale is over
        EXPECT_EQ(call("payment/inappbilling_request", Value::map({{"product_id", product}}))["status"].asInt(), 1);
    server.command("paid 240");
}

TEST_F(Store, ThePurseIsFullAgainEachMonth) {
    server.command("clock 04-30 12:00");
    begin(R"({"profile": {"birthday": "2000/01/01"}})");
    enum { Yes = 0, PurseIsEmpty = 4, AsksFirst = 5 };
    const Value few = Value::map({{"product_id", "corvanthe.gem.060"}}),
                many = Value::map({{"product_id", "corvanthe.gem.320"}});
    const auto permission = [&](const Value& order) { return call("payment/can_purchase", order)["status"].asInt(); };
    const auto isBought = [&](const Value& order) {
        return call("payment/inappbilling_request", order)["status"].asInt() == 0 &&
               call("payment/inappbilling_deposit")["status"].asInt() == 0;
    };
    EXPECT_EQ(permission(many), Yes);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(isBought(few));
    EXPECT_EQ(permission(few), Yes);
    call("user/set_stopper", Value::map({{"status", 1}}));
    EXPECT_EQ(permission(few), AsksFirst);
    EXPECT_EQ(permission(many), PurseIsEmpty) << "the price of what she wants counts, too";
    EXPECT_FALSE(isBought(many)) << "who doesn't ask gets no more";
    server.command("clock +1d");
    EXPECT_EQ(permission(many), Yes);
    EXPECT_TRUE(isBought(many));
    EXPECT_EQ(permission(few), PurseIsEmpty);
    server.command("clock -1d");
    EXPECT_EQ(permission(few), PurseIsEmpty) << "a clock that is turned back fills no purse";
}

TEST_F(Store, SaysWhatIsGoneForGood) {
    begin(R"({"resource": {"gold": 5000}})");
    const auto limitOf = [this](std::string_view offer) -> int64_t {
        for (const Value& group : call("item/get_exchange_list")["groups"].asList())
            for (const Value& item : group["items"].asList())
                if (item["exchange_id"].asText() == offer)
                    return item.contains("limit_type") ? item["limit_type"].asInt64() : 0;
        return -1;
    };
    EXPECT_EQ(limitOf("exg_supply_sold"), 1);
    EXPECT_EQ(limitOf("exg_supply_ticket"), 0) << "there are more tomorrow";
}

TEST_F(Store, TradesOnlyWhatIsThereAndPaid) {
    begin(R"({"resource": {"gem": 5, "gold": 4100}})");
    constexpr int Done = 0, Gone = 1, PeriodReset = 2;
    struct {
        const char* offer;
        int64_t count;
        int status;
        const char* why;
    } const cases[] = {{"exg_supply_gold", 0, Gone, "none of it"},
                       {"exg_supply_gold", -1, Gone, "the other way round"},
                       {"exg_supply_gold", int64_t(1) << 62, Gone, "a price beyond all numbers"},
                       {"exg_supply_gold", 6, Gone, "six gems, of five"},
                       {"exg_supply_sold", 2, Gone, "there is one"},
                       {"exg_supply_ticket", 3, Gone, "there are two"},
                       {"exg_supply_ticket", 2, Done, ""},
                       {"exg_supply_ticket", 1, Gone, "none is left today"}};
    for (const auto& each : cases)
        EXPECT_EQ(exchange("exg_supply", each.offer, each.count)["status"].asInt(), each.status) << each.why;
    server.command("clock +1d");
    const Value late = exchange("exg_supply", "exg_supply_ticket", 1);
    EXPECT_EQ(late["status"].asInt(), PeriodReset) << "she looks at yesterday's list";
    EXPECT_FALSE(late.contains("group")) << "the device asks for all groups anew";
    EXPECT_EQ(late["resource"]["gold"].asInt(), 100);
    EXPECT_EQ(late["resource"]["gem"].asInt(), 5);
}

}
