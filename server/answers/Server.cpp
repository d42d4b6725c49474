#include "server/Clock.h"
#include "server/Command.h"
#include "server/GameApi.h"
#include "server/Tables.h"
#include <sstream>

namespace server {

using base::Value;

namespace {

constexpr int NoNewVersion = 1;

Value closedServices = Value::list({});

// How many play isn't told, or the device would queue whenever the server counts itself full.
Value status(Call&) { return Value::map({{"statuses", Value::list({})}, {"versionup_status", NoNewVersion}}); }

// What runs through the header of all pages: another line each hour.
Value whileRunning(Call& call) {
    const Value home = Tables::own("home"), all = status(call).with("statuses", closedServices);
    const Value* radio = home.find("radio");
    if (!radio || radio->asList().empty()) return all;
    const auto lines = radio->asList();
    return all.with("operational_message", lines[size_t(Clock::now() / 3600) % lines.size()]);
}

// closes 4 8 +1m: these services, by the numbers that devices know them by, in a minute; without a time at once. What
// was closed before opens.
const Command closes{
    "closes", [](Accounts&, const std::string& rest) {
        std::istringstream words(rest);
        int64_t since = Clock::now();
        std::vector<int64_t> services;
        for (std::string word; words >> word;)
            if (const auto later = Clock::span(word))
                since += *later;
            else
                services.push_back(std::stoi(word));
        std::vector<Value> all;
        for (const int64_t service : services)
            all.push_back(Value::map(
                {{"target", service}, {"start_at", since}, {"end_plan_at", since + 86400 * 365}, {"message", ""}}));
        closedServices = all;
    }};

const Endpoints endpoints{{"api/v2/server/status", status}, {"api/v2/server/maintenance_status", whileRunning}};

}
}
