/*
 * Checks the clock that follows the server's seconds, and the conversions between such seconds,
 * local time and Japanese time. The fixture replaces the device's clock and time zone, so time
 * passes only through wait. The server clock is static and shared between tests, so it is reset
 * before and after each one.
 */
#include "core/time/ServerClock.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/machine/Device.h"
#include <gtest/gtest.h>

using base::DateTime;
using Timer::ServerClock;
using Timer::Statics;

namespace {

// A device in New York: five hours behind, four in summer.
class Clock : public testing::Test {
protected:
    void SetUp() override {
        // Reads the field at each call, so wait takes effect at once. It holds `this`, so TearDown
        // must put the old device back before the fixture is gone.
        engine::device().now = [this] { return now; };
        engine::device().minutesAhead = [](DateTime t) { return t.month() > 3 && t.month() < 11 ? -240 : -300; };
        ServerClock::update(0);
        ServerClock::update(int64_t(1) << 40); // a jump makes it forget the time that other tests have shown it
        ServerClock::reset();
    }
    void TearDown() override {
        engine::device() = device;
        ServerClock::reset();
    }
    void wait(int seconds) { now = now + base::TimeSpan::ofSeconds(seconds); }

    // Copied while the fixture is built, before SetUp changes the device.
    engine::Device device = engine::device();
    DateTime now = DateTime::of(2020, 1, 1);
};

}

TEST_F(Clock, FollowsTheServerButNoJumps) {
    std::vector<std::string> errors;
    static std::vector<std::string>* heard; // handlers stay for good
    // The handler goes through a static pointer that is cleared at the end, because a reference to
    // `errors` would dangle after this test.
    heard = &errors;
    ServerClock::addErrorNotifer([](const std::string& text) {
        if (heard) heard->push_back(text);
    });

    EXPECT_THROW(ServerClock::CurrentUTS(), Diagnostics::SystemError);
    int64_t server = 2'000'000'000; // years away
    ServerClock::update(server);
    EXPECT_EQ(ServerClock::CurrentUTS(), server);
    wait(10);
    EXPECT_EQ(ServerClock::CurrentUTS(), server + 10);
    EXPECT_EQ(ServerClock::CurrentLocal().text("zzz"), "-04:00"); // May 2033
    // 2,000,000,000 seconds is 03:33:20 UTC on that day; ten seconds and nine hours more give
    // 12:33:30.
    EXPECT_EQ(ServerClock::CurrentJP().text("yyyy/MM/dd HH:mm:ss"), "2033/05/18 12:33:30");

    // 259200 seconds are three days, the largest step taken in either direction. One second more
    // is reported and leaves the clock without a time, so reading throws until the next update,
    // which is accepted.
    for (int jump : {259200, -259200}) ServerClock::update(server += jump);
    EXPECT_EQ(ServerClock::CurrentUTS(), server);
    EXPECT_TRUE(errors.empty());
    ServerClock::update(server + 259201);
    EXPECT_EQ(errors, std::vector<std::string>{"error of timestamp is too large : \n259201"});
    EXPECT_THROW(ServerClock::CurrentLocal(), Diagnostics::SystemError);
    ServerClock::update(server + 259201);
    EXPECT_EQ(ServerClock::CurrentUTS(), server + 259201);

    // When the device's clock goes back an hour, the time stands still instead of running
    // backwards. The 3601 seconds after that bring it one second past where it stood.
    wait(-3600);
    EXPECT_EQ(ServerClock::CurrentUTS(), server + 259201);
    wait(3601);
    EXPECT_EQ(ServerClock::CurrentUTS(), server + 259202);

    ServerClock::reset();
    ServerClock::update(INT64_MAX);
    // A time beyond the calendar is held at its last year.
    EXPECT_EQ(ServerClock::CurrentLocal().year(), 9999);
    heard = nullptr;
}

TEST_F(Clock, ConvertsTimes) {
    EXPECT_EQ(Statics::getUTS({DateTime::epoch + 9'000'000, 0}), 0);
    // Cut towards zero; rounding down would give -1.
    EXPECT_EQ(Statics::getUTS({DateTime::epoch - 5'000'000, 0}), 0);
    EXPECT_EQ(Statics::uts2JPTime(0).text("yyyy/MM/dd HH:mm zzz"), "1970/01/01 09:00 +09:00");
    EXPECT_EQ(Statics::uts2LocalTime(0).text("yyyy/MM/dd HH:mm zzz"), "1969/12/31 19:00 -05:00");
    // The texts are read as Japanese time even with a Z at the end, fractions are dropped, and a
    // missing year is taken from the clock.
    std::pair<const char*, const char*> texts[] = {
        {"2019/04/01 15:00:00", "2019-04-01 15:00:00.0 +09:00"},
        {"2019-04-01T15:00:00.7Z", "2019-04-01 15:00:00.0 +09:00"},
        {"12/31 23:59", "2020-12-31 23:59:00.0 +09:00"},
    };
    for (auto& [text, expected] : texts) {
        EXPECT_EQ(Statics::getJPTimeFromTableStr(text).text("yyyy-MM-dd HH:mm:ss.f zzz"), expected);
    }
    EXPECT_THROW(Statics::getJPTimeFromTableStr("soon"), base::DateFormatError);

    auto noon = [](int year, int month, int day) { return DateTime::of(year, month, day, 12); };
    // The birthday is one day away, so the year doesn't count yet. A birth in the future gives 0,
    // not a negative age.
    EXPECT_EQ(Statics::getAge(noon(2000, 3, 1), noon(2020, 2, 29)), 19);
    EXPECT_EQ(Statics::getAge(noon(2000, 3, 1), noon(2020, 3, 1)), 20);
    EXPECT_EQ(Statics::getAge(noon(2020, 3, 1), noon(2019, 12, 1)), 0);
    // The start belongs to the span, the end doesn't.
    EXPECT_TRUE(Statics::isIn(now, now, noon(2021, 1, 1)));
    EXPECT_FALSE(Statics::isIn(now, noon(2019, 1, 1), now));
}
