#include "benches/Bench.h"
#include "tests/server/Device.h"

using base::Value;

// Who has played for years begins a battle: from her device's question to the server's answer.
BENCH(account) {
    LocalServer server = LocalServer::beside();
    server.command("weapons 3000");
    Device device(server);
    device.create();
    const Value battle = Value::map({{"quest_type", 110},
                                     {"section_id", "section_001"},
                                     {"level", 1},
                                     {"party_number", 0},
                                     {"supporter_user_id", -7}});
    const auto start = [&] {
        if (device.call("api/v2/singlequest/start_stage", battle).code != 0)
            throw std::runtime_error("no battle begins");
    };
    bench::measure("battle-start-3000-weapons", start);
}
