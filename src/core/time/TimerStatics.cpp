/*
 * Converts times between zones and gives frame lengths that are kept within limits, for code that
 * mustn't leap after a slow frame.
 */
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/machine/Device.h"

namespace Timer {

// The offset is asked for the given time, not for the present.
base::DateTime Statics::getLocalTime(base::DateTime time) { return time.at(engine::device().minutesAhead(time)); }

base::DateTime Statics::jpTimeStr2JPTime(std::string_view text) {
    base::DateTime date = base::DateTime::parse(text, getJPTime(engine::device().now()));
    return {date.clock - date.clock % base::TimeSpan::perSecond, japan};
}

int Statics::getAge(base::DateTime birthday, base::DateTime today) {
    auto number = [](base::DateTime time) {
        time = getLocalTime(time);
        return time.year() * 10000 + time.month() * 100 + time.day();
    };
    // Born 20000315, on 20240314 the difference is 239999, which gives 23; a day later 240000
    // gives 24.
    return (number(today) - number(birthday)) / 10000;
}

float Statics::fixedDeltaT(float limitRate, bool allowZero) {
    return fixedDeltaTCore(engine::Time::delta(), limitRate, allowZero);
}

float Statics::unscaledFixedDeltaT(float limitRate, bool allowZero) {
    return fixedDeltaTCore(engine::Time::unscaledDelta(), limitRate, allowZero);
}

float Statics::fixedDeltaTCore(float dt, float limitRate, bool allowZero) {
    int rate = engine::Time::targetFrameRate();
    float frame = rate > 0 ? 1 / static_cast<float>(rate) : 0.033333335f;
    // At 60 frames and a `limitRate` of 2, a frame of 0.5 seconds counts as 1/30.
    return std::max(allowZero ? 0 : 1e-15f, std::min(dt, frame * limitRate));
}

}
