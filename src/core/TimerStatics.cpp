/*
 * Converts times to the device's local time, reads Japanese time texts and works out ages.
 */
#include "core/TimerStatics.h"
#include "engine/Device.h"

namespace Timer {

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
    // Dates as yyyymmdd: born 20000615, on 20200614 the difference is 199999, which gives 19; a
    // day later it is 200000, which gives 20.
    return (number(today) - number(birthday)) / 10000;
}

}
