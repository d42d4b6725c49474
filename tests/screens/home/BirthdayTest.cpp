/*
 * Checks which texts for month and day the birthday window accepts; without a year, February 29 is
 * a valid day.
 */
#include "screens/home/profile/CaptainBirthday.h"
#include <gtest/gtest.h>

using Pages::Frame::HomeTop::CfgMenu::BirthdayInputWin::CaptainBirthdayInputWindow::Body;

namespace {

TEST(CaptainBirthday, IsADayOfACalendarWithoutYears) {
    const struct {
        const char *month, *day;
        bool isDay;
    } cases[] = {{"2", "29", true},  {"2", "30", false}, {"4", "31", false}, {"12", "31", true}, {"1", "0", false},
                 {"13", "1", false}, {"0", "1", false},  {" 7 ", "7", true}, {"", "1", false},   {"May", "1", false}};
    for (const auto& [month, day, isDay] : cases) {
        int m = 0, d = 0;
        EXPECT_EQ(Body::correctValue(month, day, m, d), isDay) << month << "/" << day;
        // For a refused date the two results must not both be positive, so a caller can also tell
        // from them that there is no day.
        EXPECT_EQ(m > 0 && d > 0, isDay) << month << "/" << day;
    }
}

}
