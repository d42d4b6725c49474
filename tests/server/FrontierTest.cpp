#include "tests/net/webapi/Samples.h"
#include "tests/server/Device.h"

using base::Value;

namespace {

class Frontier : public testing::Test {
protected:
    Frontier() : server(LocalServer::beside()), device(server) { device.create(); }
    void TearDown() override { EXPECT_EQ(server.errors(), std::vector<std::string>()); }

    Value call(const std::string& name, Value request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/frontier/" + name, request.with("frontier_id", "fro_std_001"));
        EXPECT_EQ(reply.code, 0) << name;
        return reply.result;
    }
    Value at(const char* name, int64_t hex) { return call(name, Value::map({{"hex_id", hex}})); }
    Value skip(int64_t hex, const char* with) {
        return call("subcontract_hex", Value::map({{"hex_id", hex}, {"cost_case", with}, {"party_number", 0}}));
    }
    int64_t status(int64_t hex) {
        for (const Value& record : call("top")["hexes"].asList())
            if (record["hex_id"].asInt64() == hex) return record["status"].asInt64();
        return 0;
    }

    LocalServer server;
    Device device;
};

}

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

TEST_F(Frontier, GuardsWantTheirKeys) {
    at("occupy_hex", 2);
    EXPECT_EQ(at("release_hex", 12)["status"].asInt64(), 1) << "nobody is near";
    EXPECT_EQ(skip(3, "gold")["status"].asInt64(), 0);
    EXPECT_EQ(at("occupy_hex", 8)["status"].asInt64(), 0);
    EXPECT_EQ(at("occupy_hex", 12)["status"].asInt64(), 1) << "it is locked";
    const Value detail = at("release_hex", 12)["detail"];
    EXPECT_EQ(detail["frontier"]["map_items"][0].asInt64(), 0);
    EXPECT_EQ(detail["frontier"]["map_items"][1].asInt64(), 0);
    EXPECT_EQ(at("occupy_hex", 12)["status"].asInt64(), 0);
}

TEST_F(Frontier, TakesWhatSkippingCosts) {
    const Value detail = skip(3, "gold")["detail"];
    EXPECT_EQ(detail["resource"]["gold"].asInt64(), 5000 - 1200 + 800);
    at("occupy_hex", 2);
    EXPECT_EQ(skip(11, "gold")["status"].asInt64(), 1) << "not this one";
    for (const char* way : {"ticket", "gold"}) EXPECT_EQ(skip(3, way)["status"].asInt64(), 1) << "it is cleared";
    EXPECT_EQ(skip(10, "ticket")["status"].asInt64(), 0);
    EXPECT_EQ(call("achieve_map")["status"].asInt64(), 1) << "the goal is far";
    EXPECT_EQ(call("give_up", Value::map({{"cost_case", "gold"}}))["detail"]["frontier"]["map_id"].asText(),
              "fro_map_002");
}
