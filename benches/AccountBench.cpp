#include "benches/Bench.h"
#include "tests/server/Device.h"
#include <sys/resource.h>

using base::Value;

namespace {

double timeOfChildren() {
    rusage used{};
    getrusage(RUSAGE_CHILDREN, &used);
    const auto seconds = [](const timeval& time) { return double(time.tv_sec) + double(time.tv_usec) / 1e6; };
    return seconds(used.ru_utime) + seconds(used.ru_stime);
}

// What a server has worked until its end, if somebody with so many weapons begins so many battles there.
double workFor(int weapons, int battles) {
    const double before = timeOfChildren();
    {
        LocalServer server = LocalServer::beside();
        server.command("weapons " + std::to_string(weapons));
        Device device(server);
        device.create();
        const Value battle = Value::map({{"quest_type", 110},
                                         {"section_id", "section_001"},
                                         {"level", 1},
                                         {"party_number", 0},
                                         {"supporter_user_id", -1}});
        for (int i = 0; i < battles; ++i)
            if (device.call("api/v2/singlequest/start_stage", battle).code != 0)
                throw std::runtime_error("no battle begins");
    }
    return timeOfChildren() - before;
}

}

// The server's own time for a battle's start, with its share of the connection: nobody else on the machine counts.
BENCH(account) {
    constexpr int Battles = 200;
    const auto start = [](int weapons) { return (workFor(weapons, Battles + 1) - workFor(weapons, 1)) / Battles; };
    bench::print("battle-start-3000-weapons", start(3000), {{"without them", start(0)}});
}
