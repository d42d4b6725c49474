/*
 * Gives scenario scripts functions that read the server's clock and compare it with dates written
 * as text. Texts are read as Japanese time, and an unreadable one becomes the earliest date
 * instead of an error. The bound functions unpack the script's arguments, call the static helpers
 * and wrap the result for the script. Parts of a date come out as numbers, comparisons as truth
 * values.
 */
#include "scenario/DateTimeBinder.h"
#include "base/Text.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "script/FunctionBinder.h"

namespace Scenario {

using base::DateTime;

DateTime DateTimeBinder::stringToDateTime(const std::string& text) {
    try {
        return Timer::Statics::jpTimeStr2JPTime(text);
    } catch (const base::DateFormatError&) {
        // Only a format error is turned into a date; any other exception still reaches the caller.
        return DateTime::min();
    }
}

int64_t DateTimeBinder::getTargetDateTime(const std::optional<std::string>& target, DateTime date) {
    // Case doesn't matter, so "Year" and "YEAR" both work. A missing or unknown name falls through
    // to 0, which can't be told from a real 0 such as midnight's hour.
    const std::string part = base::toLower(target.value_or(""));
    if (part == "unixtime") return date.unixSeconds();
    if (part == "year") return date.year();
    if (part == "month") return date.month();
    if (part == "day") return date.day();
    if (part == "week") return date.dayOfWeek();
    if (part == "hour") return date.hour();
    if (part == "minute") return date.minute();
    return part == "second" ? date.second() : 0;
}

bool DateTimeBinder::isDateTime(const std::string& text, bool useLocalTime, Checks checks) {
    // With nothing to compare, the condition below would be true for any date, so this case is
    // settled as no.
    if (!checks.year && !checks.month && !checks.day) return false;
    DateTime date = stringToDateTime(text);
    // The text is moved to local time too, so that both sides of the comparison are in one zone.
    // Near midnight the day could differ otherwise.
    if (useLocalTime) date = Timer::Statics::getLocalTime(date);
    const DateTime now = useLocalTime ? Timer::ServerClock::CurrentLocal() : Timer::ServerClock::CurrentJP();
    // A part that isn't asked for passes. With month and day alone, 24 December 2020 matches on
    // that day in any year.
    return (!checks.year || date.year() == now.year()) && (!checks.month || date.month() == now.month()) &&
           (!checks.day || date.day() == now.day());
}

bool DateTimeBinder::isInDateTime(const std::string& start, const std::string& end) {
    return isInDateTime(stringToDateTime(start), stringToDateTime(end));
}
bool DateTimeBinder::isInDateTime(DateTime start, DateTime end) {
    // The bounds from texts are in Japanese time, so the present moment must be taken from the
    // same clock.
    return Timer::Statics::isIn(Timer::ServerClock::CurrentJP(), start, end);
}

void DateTimeBinder::bind(FunctionUtil::FunctionBinder& binder) {
    binder.bindSA("getDateTime", [](const ScrArg& target) {
        // Differs from getServerTime in the clock alone: this one reads local time, the other
        // Japanese time.
        return ScrArg::ret(getTargetDateTime(target.Str(), Timer::ServerClock::CurrentLocal()));
    });
    binder.bindSA("getServerTime", [](const ScrArg& target) {
        return ScrArg::ret(getTargetDateTime(target.Str(), Timer::ServerClock::CurrentJP()));
    });
    const auto isToday = [](const ScrArg& date, const ScrArg& year, const ScrArg& month, const ScrArg& day,
                            bool local) {
        return ScrArg::ret(isDateTime(date.Str().value_or(""), local, {year.Bool(), month.Bool(), day.Bool()}));
    };
    // The same name is bound twice, told apart by the number of arguments; with four, the
    // comparison is in local time.
    binder.bindSA("isDateTime", [isToday](const ScrArg& date, const ScrArg& year, const ScrArg& month,
                                          const ScrArg& day) { return isToday(date, year, month, day, true); });
    binder.bindSA("isDateTime", [isToday](const ScrArg& date, const ScrArg& year, const ScrArg& month,
                                          const ScrArg& day, const ScrArg& isServerTime) {
        return isToday(date, year, month, day, isServerTime.Bool());
    });
    const auto isBetween = [](const ScrArg& start, const ScrArg& end) {
        return ScrArg::ret(isInDateTime(start.Str().value_or(""), end.Str().value_or("")));
    };
    binder.bindSA("isDateTimeBetween", isBetween);
    binder.bindSA("isDateTimeBetween", // in another zone it is the same moment
                  [isBetween](const ScrArg& start, const ScrArg& end, const ScrArg&) { return isBetween(start, end); });
}

}
