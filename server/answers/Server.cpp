#include "server/GameApi.h"

namespace server {

using base::Value;

namespace {

constexpr int NoNewVersion = 1;

// How many play isn't told, or the device would queue whenever the server counts itself full.
Value status(Call&) { return Value::map({{"statuses", Value::list({})}, {"versionup_status", NoNewVersion}}); }

const Endpoints endpoints{{"api/v2/server/status", status}, {"api/v2/server/maintenance_status", status}};

}
}
