#include "server/Clock.h"
#include "server/Command.h"
#include "server/GameApi.h"
#include "server/Service.h"
#include "server/Tables.h"
#include <algorithm>
#include <sstream>

namespace server {

using base::Value;

namespace {

constexpr int NoNewVersion = 1;
constexpr int64_t OnlineFor = 5 * 60; // seconds since somebody has asked for anything

Value closedServices = Value::list({}); // by the command "closes"

Value known() {
    const Value told =
        Service::tell("status", Value::map({{"statuses", Value::list({})}, {"versionup_status", NoNewVersion}}));
    return closedServices.empty() ? told : told.with("statuses", closedServices);
}

// How many play is told only where there is a limit, or the device would queue whenever the server counts itself full.
Value status(Call& call) {
    const Value told = known();
    if (!told.contains("limit_count")) return told;
    const Value online =
        call.accounts.database().query("SELECT count(*) FROM account WHERE used > ?", {Clock::now() - OnlineFor})[0][0];
    return told.with("online_count", online);
}

// What runs through the header of all pages: another line every five minutes.
Value whileRunning(Call&) {
    const Value home = Tables::own("home");
    Value told = known().without("limit_count");
    const Value* radio = home.find("radio");
    if (!radio || radio->asList().empty()) return told;
    const auto lines = radio->asList();
    return told.with("operational_message", lines[size_t(Clock::now() / 300) % lines.size()]);
}

// closes 4 8 +1m: these services, by the numbers that devices know them by, in a minute; without a time at once. 1 is
// the whole game. What was closed before opens.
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

// began -4000d: so much earlier than it did. It holds from the server's next start on.
const Command began{"began", [](Accounts& accounts, const std::string& rest) {
                        const auto shift = Clock::span(rest);
                        if (!shift) throw std::runtime_error("\"" + rest + "\" is no span");
                        accounts.database().query("UPDATE first_day SET at = at + ?", {*shift});
                    }};

const Endpoints endpoints{{"api/v2/server/status", status}, {"api/v2/server/maintenance_status", whileRunning}};

}

Value Service::tell(const char* where, Value answer) {
    const Value all = Tables::own("service"), *own = all.find(where);
    if (own)
        for (auto [name, value] : own->asMap()) answer = answer.with(name, value);
    return answer;
}

bool Service::isClosed() {
    constexpr int64_t Game = 1;
    const Value told = known();
    return std::ranges::any_of(told["statuses"].asList(), [](const Value& one) {
        return one["target"].asInt64() == Game && Tables::number(one, "start_at") <= Clock::now() &&
               Clock::now() < Tables::number(one, "end_plan_at");
    });
}

}
