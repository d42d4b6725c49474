/*
 * Sends analyze calls from a newly created player to a local server, then checks the replies and
 * what the orders look like afterwards. The fixture starts its own server and player for each
 * test, so stock and gems begin the same. A refusal shows as a code other than 0, and later calls
 * prove that it changed nothing.
 */
#include "tests/server/Device.h"

using base::Value;

namespace {

class Analyses : public testing::Test {
protected:
    Analyses() : server(LocalServer::beside()), device(server) { device.create(); }
    Device::Reply request(std::initializer_list<std::pair<int, const char*>> cubes) {
        std::vector<Value> orders;
        for (const auto& [index, id] : cubes)
            orders.push_back(Value::map({{"order_index", index}, {"catalog_id", id}}));
        return device.call("api/v2/analyze/request_order", Value::map({{"orders", orders}}));
    }
    Device::Reply finish(int index, const char* with) {
        return device.call("api/v2/analyze/force_ready", Value::map({{"order_index", index}, {"cost_case", with}}));
    }
    int status(int index) {
        return device.call("api/v2/analyze/get_orders", Value::map()).result["orders"][size_t(index)]["status"].asInt();
    }
    LocalServer server;
    Device device;
};

TEST_F(Analyses, TakeOneCubeForEachDealer) {
    const Value result = request({{0, "cube_001_01"}, {2, "cube_002_01"}}).result;
    EXPECT_EQ(result["rewards"].size(), 2u);
    EXPECT_EQ(status(0), 1);
    EXPECT_EQ(status(1), 0);
    EXPECT_EQ(status(2), 1);
    EXPECT_NE(request({{0, "cube_001_01"}}).code, 0) << "he is busy";
    EXPECT_NE(request({{1, "cube_002_01"}}).code, 0) << "she had one of these";
    EXPECT_NE(request({{1, "cube_001_01"}, {1, "cube_001_01"}}).code, 0) << "two for one dealer";
    EXPECT_NE(request({{4, "cube_001_01"}}).code, 0);
    EXPECT_NE(request({{1, "gold"}}).code, 0);
    EXPECT_NE(request({}).code, 0);
    // Dealer 1 was named in three refused requests and must still be free, with enough cubes left
    // for two dealers at once.
    EXPECT_EQ(request({{1, "cube_001_01"}, {3, "cube_001_01"}}).code, 0) << "nothing was lost";
}

TEST_F(Analyses, AreFinishedForWhatTheWindowSays) {
    request({{0, "cube_001_01"}, {1, "cube_002_01"}}); // 10 and 60 minutes, 10 for a gem
    EXPECT_NE(finish(0, "ticket").code, 0) << "she has none";
    // The 10 minutes cost 1 gem and the 60 minutes below cost 6, so 50 gems become 49 and then 43.
    EXPECT_EQ(finish(0, "gem").result["resource"]["gem"].asInt(), 49);
    EXPECT_EQ(status(0), 0);
    // Index -1 names no single dealer. Here it finishes order 1, the one still open.
    EXPECT_EQ(finish(-1, "gem").result["resource"]["gem"].asInt(), 43);
    EXPECT_EQ(status(1), 0);
}

TEST_F(Analyses, AreNotWantedForCubesThatAreSold) {
    const Value sold = device.call("api/v2/analyze/sell_all", Value::map()).result;
    EXPECT_EQ(sold["resource"]["gold"].asInt(), 5000 + 4 * 200);
    EXPECT_NE(device.call("api/v2/analyze/sell_all", Value::map()).code, 0);
    EXPECT_NE(request({{0, "cube_001_01"}}).code, 0);
}

}
