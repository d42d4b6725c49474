#pragma once
#include "base/DateTime.h"
#include <functional>
#include <string>

namespace Timer {

// The server's time counts, not the device's: what has opened, what has expired, whose birthday it is. The clock learns
// how far the two are apart from every answer of the server, and takes no jump of more than three days. Main thread
// only.
class ServerClock {
public:
    static constexpr int64_t TIMESTAMP_ERROR_LIMIT = 259200;

    static void update(int64_t serverSeconds); // since 1970
    static void reset();                       // takes whatever comes next

    // Throw Diagnostics::SystemError before the first update, and after one that was refused.
    static base::DateTime CurrentLocal();
    static base::DateTime CurrentJP();
    static int64_t CurrentUTS();

    // Hears of each refused update.
    static void addErrorNotifer(std::function<void(const std::string&)> handler);

    // The device's UTC time, which stands still while its clock has been set back.
    static base::DateTime refreshAndGetLastClientTime();
};

}
