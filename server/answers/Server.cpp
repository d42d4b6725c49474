#include "server/Clock.h"
#include "server/GameApi.h"
#include "server/Tables.h"

namespace server {

using base::Value;

namespace {

constexpr int NoNewVersion = 1;

// How many play isn't told, or the device would queue whenever the server counts itself full.
Value status(Call&) { return Value::map({{"statuses", Value::list({})}, {"versionup_status", NoNewVersion}}); }

// What runs through the header of all pages: another line each hour.
Value whileRunning(Call& call) {
    const Value home = Tables::own("home");
    const Value* radio = home.find("radio");
    if (!radio || radio->asList().empty()) return status(call);
    const auto lines = radio->asList();
    return status(call).with("operational_message", lines[size_t(Clock::now() / 3600) % lines.size()]);
}

const Endpoints endpoints{{"api/v2/server/status", status}, {"api/v2/server/maintenance_status", whileRunning}};

}
}
