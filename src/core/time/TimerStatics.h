#pragma once
#include "base/DateTime.h"

namespace Timer {

// Seconds since 1970, Japan time and device time into each other, and the steps of animations.
class Statics {
public:
    static int64_t getUTS(base::DateTime time) { return time.unixSeconds(); }
    static base::DateTime uts2UtcTime(int64_t seconds) { return base::DateTime::fromUnix(seconds); }
    static base::DateTime uts2JPTime(int64_t seconds) { return getJPTime(uts2UtcTime(seconds)); }
    static base::DateTime uts2LocalTime(int64_t seconds) { return getLocalTime(uts2UtcTime(seconds)); }
    static base::DateTime getJPTime(base::DateTime time) { return time.at(japan); }
    static base::DateTime getLocalTime(base::DateTime time); // as the device's zone is at that instant

    // A date as tables write it, in Japan time whatever zone it names; without a year, this year's. Throws
    // base::DateFormatError.
    static base::DateTime jpTimeStr2JPTime(std::string_view text);
    static base::DateTime getJPTimeFromTableStr(std::string_view text) { return jpTimeStr2JPTime(text); }

    static int getAge(base::DateTime birthday, base::DateTime today); // whole years
    static bool isIn(base::DateTime v, base::DateTime vMin, base::DateTime vMax) { return vMin <= v && v < vMax; }

    // The time of this frame for an animation: a long frame counts as `limitRate` frames at most, and none takes no
    // time at all unless that is allowed, because callers divide by it.
    static float fixedDeltaT(float limitRate, bool allowZero);
    static float unscaledFixedDeltaT(float limitRate, bool allowZero);
    static float fixedDeltaTCore(float dt, float limitRate, bool allowZero);

private:
    static constexpr int japan = 9 * 60;
};

}
