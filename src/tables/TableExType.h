#pragma once
#include "base/DateTime.h"

// Dates as tables write them.
struct TableExType {
    // The written date and time of day as Japan time, whatever zone the text names; "12/31 23:59" is of this year. A
    // text that is no date gives the first moment of the calendar.
    static base::DateTime stringToDateTime(std::string_view text);
    static bool isParse(std::string_view text);
};
