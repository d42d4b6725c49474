#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// Moments and spans of time, in steps of 100 ns. Written and read without a look at the locale.
namespace base {

struct TimeSpan {
    static constexpr int64_t perMillisecond = 10'000, perSecond = 10'000'000, perMinute = 60 * perSecond,
                             perHour = 60 * perMinute, perDay = 24 * perHour;

    int64_t ticks = 0;

    static constexpr TimeSpan ofSeconds(int64_t seconds) { return {seconds * perSecond}; }

    constexpr double totalHours() const { return static_cast<double>(ticks) / perHour; }
    constexpr double totalMinutes() const { return static_cast<double>(ticks) / perMinute; }
    constexpr double totalSeconds() const { return static_cast<double>(ticks) / perSecond; }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.ticks + b.ticks}; }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.ticks - b.ticks}; }
    constexpr TimeSpan operator-() const { return {-ticks}; }
};

struct DateFormatError : std::runtime_error {
    DateFormatError() : std::runtime_error("The text is not a date and time of this form.") {}
};

// What a clock and a calendar show somewhere, and how far that place is ahead of UTC. Two of them are equal when they
// are the same instant, wherever the clocks hang. From the first moment of year 1 to the last of year 9999.
struct DateTime {
    static constexpr int64_t lastTick = 3'155'378'975'999'999'999;
    static constexpr int64_t epoch = 621'355'968'000'000'000; // 1970-01-01

    int64_t clock = 0;  // ticks since 0001-01-01 00:00 on that clock
    int32_t offset = 0; // minutes ahead of UTC

    static DateTime of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int offset = 0);
    static DateTime now(); // UTC, by this machine. The game asks the engine's device or the server clock.
    static DateTime fromUnix(int64_t seconds); // UTC; out of the calendar's reach: its first or last moment
    static constexpr DateTime min() { return {}; }
    static constexpr DateTime max() { return {lastTick, 0}; }

    int year() const;
    int month() const;
    int day() const;
    int hour() const { return static_cast<int>(clock / TimeSpan::perHour % 24); }
    int minute() const { return static_cast<int>(clock / TimeSpan::perMinute % 60); }
    int second() const { return static_cast<int>(clock / TimeSpan::perSecond % 60); }
    int dayOfWeek() const { return static_cast<int>((clock / TimeSpan::perDay + 1) % 7); } // Sunday is 0
    DateTime date() const { return {clock - clock % TimeSpan::perDay, offset}; }           // its midnight
    TimeSpan timeOfDay() const { return {clock % TimeSpan::perDay}; }
    static int daysInMonth(int year, int month);

    int64_t utcTicks() const { return clock - offset * TimeSpan::perMinute; }
    int64_t unixSeconds() const { return (utcTicks() - epoch) / TimeSpan::perSecond; } // towards zero
    DateTime at(int minutesAhead) const; // the same instant on another clock

    DateTime addMonths(int months) const; // the 31st becomes the last day of a shorter month
    friend DateTime operator+(DateTime t, TimeSpan by);
    friend DateTime operator-(DateTime t, TimeSpan by) { return t + -by; }
    friend TimeSpan operator-(DateTime a, DateTime b) { return {a.utcTicks() - b.utcTicks()}; }
    friend std::strong_ordering operator<=>(DateTime a, DateTime b) { return a.utcTicks() <=> b.utcTicks(); }
    friend bool operator==(DateTime a, DateTime b) { return a.utcTicks() == b.utcTicks(); }

    // yyyy yy M MM d dd H HH h hh m mm s ss f… zzz (+09:00), 'text', \x; any other character stands for itself.
    std::string text(std::string_view pattern) const;

    // Reads what people and tables write: 2019/04/01 15:00:00, 2019-4-1, 12/31 23:59, 06:00, 2019-04-01T06:00:00.5Z.
    // What the text leaves out, day and offset included, is taken from `today`; a missing time is midnight.
    static std::optional<DateTime> tryParse(std::string_view text, DateTime today);
    static DateTime parse(std::string_view text, DateTime today); // throws DateFormatError
    // Reads just what `pattern` says. "zzz" takes +09:00, +0900 and Z.
    static std::optional<DateTime> tryParseExact(std::string_view text, std::string_view pattern, DateTime today);
    static DateTime parseExact(std::string_view text, std::string_view pattern, DateTime today);
};

}
