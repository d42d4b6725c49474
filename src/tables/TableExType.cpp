/*
 * Turns table text into a time, trying the general parser first and then three patterns without a
 * year, which `today` completes.
 */
#include "tables/TableExType.h"
#include "engine/machine/Device.h"

namespace {

std::optional<base::DateTime> parse(std::string_view text) {
    base::DateTime today = engine::device().localNow();
    if (auto date = base::DateTime::tryParse(text, today)) return date;
    for (const char* pattern : {"MM/dd", "MM/dd HH:mm", "MM/dd HH:mm:ss"}) {
        if (auto date = base::DateTime::tryParseExact(text, pattern, today)) return date;
    }
    return std::nullopt;
}

}

base::DateTime TableExType::stringToDateTime(std::string_view text) {
    auto date = parse(text);
    if (!date) return {};
    // Drops fractions of a second, then puts 540 minutes of offset on the unchanged clock, without
    // converting from another zone.
    return {date->clock - date->clock % base::TimeSpan::perSecond, 9 * 60};
}

bool TableExType::isParse(std::string_view text) { return parse(text).has_value(); }
