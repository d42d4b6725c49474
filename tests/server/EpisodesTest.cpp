/*
 * Takes one device through an episode on a local server and checks the status numbers and rewards
 * that come back at each step.
 */
#include "tests/server/Device.h"

using base::Value;

// A new episode becomes a begun one, then a read one. Only that one opens the next, and it brings its reward once.
TEST(Episodes, OpenTheNextOneAtTheirEnd) {
    LocalServer server(LocalServer::beside());
    Device device(server);
    device.create();
    const std::string first = "com_scenario_005_000_01", second = "com_scenario_005_000_02";
    const auto call = [&](const char* path) {
        // The list is asked for with an empty request; starting and ending must name the episode,
        // its type and its unit.
        const bool isOfOne = std::string_view(path) != "get_list";
        const Value request =
            isOfOne ? Value::map({{"scenario_id", first}, {"type", 1}, {"unit_id", "cbase_005_01"}}) : Value::map();
        const Device::Reply reply = device.call(std::string("api/v2/scenario/") + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    };
    // An id that isn't listed gives -1, which tells an untouched episode from one that has a
    // status.
    const auto statusOf = [](const Value& episodes, const std::string& id) {
        for (const Value& episode : episodes["actress"].asList())
            if (episode["scenario_id"].asText() == id) return episode["status"].asInt();
        return -1;
    };
    const Value begun = call("start_scenario");
    EXPECT_EQ(statusOf(begun["modified_scenarios"], first), 2);
    EXPECT_EQ(statusOf(begun["modified_scenarios"], second), -1);
    EXPECT_EQ(statusOf(call("get_list")["scenarios"], second), 10);
    const Value read = call("end_scenario");
    EXPECT_EQ(statusOf(read["modified_scenarios"], first), 3);
    EXPECT_EQ(statusOf(read["modified_scenarios"], second), 1);
    EXPECT_GT(read["rewards"].size(), 0u);
    // Ending a read episode again still answers with code 0, but the rewards are empty.
    EXPECT_EQ(call("end_scenario")["rewards"].size(), 0u);
    EXPECT_EQ(server.errors(), std::vector<std::string>());
}
