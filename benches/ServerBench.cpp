/*
 * Times four calls to the local server's API (login, the player's properties, the start and the
 * end of a battle) and prints each for a player with thousands of weapons beside one with few. For
 * each of the two players timesWith sets up a server and a device of its own, then plays the same
 * round ten times and keeps the best time of each call. The calls of a round depend on each other:
 * the login gives the session, and the start of a battle gives the id that ends it.
 */
#include "benches/Bench.h"
#include "tests/server/Battles.h"
#include "tests/server/Device.h"
#include <chrono>

using base::Value;

namespace {

// Seconds. They begin absurdly high so that the first measurement replaces them through std::min.
struct Times {
    double login = 1e9, all = 1e9, start = 1e9, end = 1e9;
};

// From the question to the whole answer, for a player who owns so many weapons more.
Times timesWith(int weapons) {
    LocalServer server = LocalServer::beside();
    if (weapons) server.command("weapons " + std::to_string(weapons));
    Device device(server);
    device.create();
    const auto call = [&](const std::string& path, const Value& request, double& best) {
        const auto begin = std::chrono::steady_clock::now();
        const Device::Reply reply = device.call("api/v2/" + path, request);
        // The clock stops before the reply is looked at, so the checks here and in the loop cost
        // nothing.
        best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
        if (reply.code != 0) throw std::runtime_error(path + " fails");
        return reply.result;
    };
    Times times;
    Value::Map blocks;
    for (const std::string& name : WebApi::Schema::argumentsOf("api/v2/user/get_property")) blocks.set(name, true);
    const Value quest = Value::map({{"quest_type", 110}, {"section_id", "section_001"}, {"level", 1}});
    for (int i = 0; i < 10; ++i) {
        const Value in = call("account/login", Device::loginArguments().with("login_id", device.user), times.login);
        device.session = in["session_id"].asText();
        // With 0 weapons asked for this can't throw, as no size is below zero.
        if (int(call("user/get_property", blocks, times.all)["weapons"].size()) < weapons)
            throw std::runtime_error("some weapons are missing");
        const Value begun = call("singlequest/start_stage", quest.with("party_number", 0), times.start);
        if (begun["status"].asInt() != 0) throw std::runtime_error("the battle can't begin");
        call("singlequest/end_stage",
             quest.with("game_id", begun["detail"]["game_id"])
                 .with("is_win", true)
                 .with("defeats", Value::list({}))
                 .with("logs", logsOf({100, 100, 100})),
             times.end);
    }
    return times;
}

}

// What a player with 3,000 weapons waits for, beside one with a few.
BENCH(server_weapons) {
    const Times few = timesWith(0), many = timesWith(3000);
    bench::print("server-login-weapons", many.login, {{"few", few.login}});
    bench::print("server-property-weapons", many.all, {{"few", few.all}});
    bench::print("server-battle-start-weapons", many.start, {{"few", few.start}});
    bench::print("server-battle-end-weapons", many.end, {{"few", few.end}});
}
