#pragma once
#include "base/DateTime.h"

namespace FunctionUtil {
class FunctionBinder;
}

namespace Scenario {

// Dates for scripts, by the server's clock. What they write is Japan time; without a year, this year's.
struct DateTimeBinder {
    static void bind(FunctionUtil::FunctionBinder& binder);

    static base::DateTime stringToDateTime(const std::string& text); // the first of all dates where it is none
    // "unixtime", "year", "month", "day", "week" (from Sunday, 0), "hour", "minute", "second"; 0 for all else.
    static int64_t getTargetDateTime(const std::optional<std::string>& target, base::DateTime date);
    struct Checks {
        bool year = false, month = false, day = false;
    };
    static bool isDateTime(const std::string& date, bool useLocalTime, Checks checks); // today, in these parts
    static bool isInDateTime(const std::string& start, const std::string& end);
    static bool isInDateTime(base::DateTime start, base::DateTime end);
};

}
