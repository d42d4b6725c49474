/*
 * Puts a span of seconds into words: the largest unit that isn't 0, and perhaps its next smaller
 * neighbour, set into patterns from the message table. The sign is dropped and smaller units are
 * cut off, not rounded.
 */
#include "ui/text/DayCounter.h"
#include "app/Configs.h"
#include "base/Format.h"

namespace Sub {

std::string DayCounter::convert(int64_t sec, Digit minDigit, WordsMode wordsMode) {
    struct Unit {
        std::string alone, withNext; // the patterns
    };
    auto text = [](const char* key) { return Configs::getMessageStr(key); };
    // Read once: a change of language needs a restart.
    static const Unit units_g[] = {
        {text("SYSTEM_MSG_DAY_COUNTER_D"), text("SYSTEM_MSG_DAY_COUNTER_DH")},
        {text("SYSTEM_MSG_DAY_COUNTER_H"), text("SYSTEM_MSG_DAY_COUNTER_HM")},
        {text("SYSTEM_MSG_DAY_COUNTER_M"), text("SYSTEM_MSG_DAY_COUNTER_MS")},
        {text("SYSTEM_MSG_DAY_COUNTER_S"), ""},
    };
    // Negated as unsigned, because the lowest int64_t has no positive counterpart of its own type.
    uint64_t s = sec < 0 ? 0 - static_cast<uint64_t>(sec) : static_cast<uint64_t>(sec);
    uint64_t values[] = {s / 86400, s / 3600 % 24, s / 60 % 60, s % 60};
    if (values[0] >= 100) return base::format(units_g[0].alone, values[0]);

    // Stops at the smallest unit asked for even if that is 0, so 30 seconds down to minutes give 0
    // minutes.
    int smallest = static_cast<int>(minDigit), unit = 0;
    while (unit < smallest && values[unit] == 0) ++unit;
    bool second = unit < smallest && (wordsMode == WordsMode::AlwaysMaxWords ||
                                      (wordsMode == WordsMode::FixShortLength && values[unit + 1] != 0));
    if (second) return base::format(units_g[unit].withNext, values[unit], values[unit + 1]);
    return base::format(units_g[unit].alone, values[unit]);
}

std::string DayCounter::convert(base::TimeSpan timeSpan, Digit minDigit, WordsMode wordsMode) {
    return convert(base::toInteger<int32_t>(timeSpan.totalSeconds() + 0.5), minDigit, wordsMode);
}

}
