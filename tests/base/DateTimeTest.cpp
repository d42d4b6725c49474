/*
 * Compares DateTime with the calendar of the system, then checks its arithmetic and its two ways
 * of reading text. A DateTime carries a clock time and an offset in minutes; comparisons and
 * differences go by the instant, while texts show the clock. What a text leaves out is filled in
 * from the "today" given to the parser, so the tests pass a fixed one and do not depend on the day
 * they run.
 */
#include "base/DateTime.h"
#include <ctime>
#include <gtest/gtest.h>
#include <random>

using base::DateTime;

TEST(DateTime, AgreesWithTheSystemsCalendar) {
    // The fixed seed gives the same 20000 moments in each run.
    std::mt19937_64 random(1);
    std::uniform_int_distribution<int64_t> seconds(-62135596800, 253402300799); // years 1 to 9999
    for (int i = 0; i < 20000; ++i) {
        time_t t = seconds(random);
        tm expected{};
        gmtime_r(&t, &expected);
        DateTime got = DateTime::fromUnix(t);
        // The year is taken from got itself, because its text is padded and std::to_string is not;
        // it is checked as a number just below. tm counts months from 0 and years from 1900.
        ASSERT_EQ(got.text("yyyy-M-d H:m:s"),
                  got.text("yyyy") + "-" + std::to_string(expected.tm_mon + 1) + "-" +
                      std::to_string(expected.tm_mday) + " " + std::to_string(expected.tm_hour) + ":" +
                      std::to_string(expected.tm_min) + ":" + std::to_string(expected.tm_sec));
        ASSERT_EQ(got.year(), expected.tm_year + 1900);
        ASSERT_EQ(got.dayOfWeek(), expected.tm_wday);
        // Builds the same moment again from its parts, which checks the way from the calendar back
        // to the clock.
        ASSERT_EQ(DateTime::of(got.year(), got.month(), got.day(), got.hour(), got.minute(), got.second()).clock,
                  got.clock);
    }
}

TEST(DateTime, ComparesInstants) {
    // 540 minutes are nine hours: the clock shows 09:00, but the instant stays the same.
    DateTime utc = DateTime::of(2020, 1, 1), japan = utc.at(540);
    EXPECT_EQ(japan.text("yyyy/MM/dd HH:mm:ss zzz"), "2020/01/01 09:00:00 +09:00");
    EXPECT_EQ(utc, japan);
    // Eight o'clock at +09:00 is 23:00 UTC on the day before, so it is earlier although its clock
    // shows more.
    EXPECT_LT(DateTime::of(2020, 1, 1, 8, 0, 0, 540), utc);
    // The clocks are 33 hours apart; the difference takes the offset out and leaves 24.
    EXPECT_EQ((japan - DateTime::of(2019, 12, 31)).totalHours(), 24);
    // Seconds beyond the calendar end at its limits instead of overflowing.
    EXPECT_EQ(DateTime::fromUnix(INT64_MAX), DateTime::max());
    EXPECT_EQ(DateTime::fromUnix(INT64_MIN), DateTime::min());
    // A day that the target month lacks becomes its last one: January 31 gives February 29 in a
    // leap year, and two months back November 30.
    EXPECT_EQ(DateTime::of(2020, 1, 31).addMonths(1).text("MM/dd"), "02/29");
    EXPECT_EQ(DateTime::of(2020, 1, 31).addMonths(-2).text("yyyy/MM/dd"), "2019/11/30");
    EXPECT_THROW(DateTime::of(2019, 2, 29), std::out_of_range);
}

TEST(DateTime, ReadsWhatPeopleAndTablesWrite) {
    // Supplies what is missing: 12/31 takes the year 2021, 06:00 the whole date, and a text
    // without a zone the offset +09:00. Its own time of day is not taken over, so a date alone
    // means midnight.
    DateTime today = DateTime::of(2021, 6, 15, 12, 30, 0, 540);
    std::pair<const char*, const char*> cases[] = {
        {"2019/04/01 15:00:00", "2019-04-01 15:00:00.0 +09:00"},
        {" 2019-4-1 ", "2019-04-01 00:00:00.0 +09:00"},
        {"2019/04", "2019-04-01 00:00:00.0 +09:00"},
        {"12/31 23:59", "2021-12-31 23:59:00.0 +09:00"},
        {"12/31", "2021-12-31 00:00:00.0 +09:00"},
        {"12/31/2019 1:02", "2019-12-31 01:02:00.0 +09:00"},
        {"06:00", "2021-06-15 06:00:00.0 +09:00"},
        {"2019-04-01T06:00:00.5Z", "2019-04-01 06:00:00.5 +00:00"},
        {"1990-05-07T00:00:00+0000", "1990-05-07 00:00:00.0 +00:00"},
        {"2019/04/01 15:00 -03:30", "2019-04-01 15:00:00.0 -03:30"},
        {"02/29", ""}, // 2021 has none
        {"2020/02/29", "2020-02-29 00:00:00.0 +09:00"},
        {"2019/13/01", ""},
        {"24:00", ""},
        {"4.5", ""},
        {"42", ""},
        {"", ""},
        {"abc", ""},
        {"2019/04/01 15:00 x", ""},
    };
    // An empty expectation stands for a refusal. This covers dates that do not exist, such as
    // 02/29 in 2021, the hour 24, bare numbers and anything left over after a valid date.
    for (auto& [text, expected] : cases) {
        auto got = DateTime::tryParse(text, today);
        EXPECT_EQ(got ? got->text("yyyy-MM-dd HH:mm:ss.f zzz") : "", expected) << text;
    }
    EXPECT_THROW(DateTime::parse("abc", today), base::DateFormatError);
}

// Here the pattern decides, not the look of the text: MM wants two digits and refuses 2/3, which
// M/d accepts, and a date alone does not satisfy a pattern that goes on with a time. The zone may
// be written with or without a colon.
TEST(DateTime, ReadsExactForms) {
    DateTime today = DateTime::of(2021, 6, 15, 12, 0, 0);
    struct Case {
        const char *text, *pattern, *expected;
    } cases[] = {
        {"1990-05-07T00:00:00+0000", "yyyy-MM-ddTHH:mm:sszzz", "1990-05-07 00:00:00 +00:00"},
        {"1990-05-07T00:00:00+09:00", "yyyy-MM-ddTHH:mm:sszzz", "1990-05-07 00:00:00 +09:00"},
        {"1990-05-07", "yyyy-MM-ddTHH:mm:sszzz", ""},
        {"12/31 23:59", "MM/dd HH:mm", "2021-12-31 23:59:00 +00:00"},
        {"2/3", "MM/dd", ""},
        {"2/3", "M/d", "2021-02-03 00:00:00 +00:00"},
    };
    // Where the pattern has no year or zone they again come from today, here 2021 and +00:00.
    for (auto& c : cases) {
        auto got = DateTime::tryParseExact(c.text, c.pattern, today);
        EXPECT_EQ(got ? got->text("yyyy-MM-dd HH:mm:ss zzz") : "", c.expected) << c.text;
    }
}
