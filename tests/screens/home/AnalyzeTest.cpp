/*
 * Checks the minutes left and the price of skipping them for several dealers at once.
 */
#include "screens/home/analyze/TimeShortCutWindow.h"
#include <gtest/gtest.h>

using Pages::Frame::HomeTop::AnalyzeWin::TimeShortCutWindow::Body;

namespace {

TEST(Analysis, PricesEachDealerAlone) {
    constexpr int64_t now = 1'000'000;
    const auto in = [](double minutes) { return now + int64_t(minutes * 60); };
    // Minutes and units are rounded up for each dealer: twice 31 minutes at 30 cost 2 + 2 = 4, not
    // the 3 of 62 together. Times that are past or 0 add nothing, and a unit of 0 or less costs
    // nothing.
    const struct {
        Body::Times times;
        int unit, total, cost;
    } cases[] = {{{in(61)}, 30, 61, 3},   {{in(60)}, 30, 60, 2},         {{in(59.5)}, 30, 60, 2},
                 {{in(60.5)}, 30, 61, 3}, {{in(31), in(31)}, 30, 62, 4}, {{0, in(5), in(-3), 0}, 10, 5, 1},
                 {{in(-1)}, 30, 0, 0},    {{in(10)}, 0, 10, 0},          {{in(10)}, -5, 10, 0}};
    for (const auto& [times, unit, total, cost] : cases) {
        EXPECT_EQ(Body::totalMinutes(times, now), total);
        EXPECT_EQ(Body::cost(times, now, unit), cost) << total << " minutes, " << unit << " for one";
    }
}

}
