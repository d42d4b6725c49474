#pragma once
#include "base/DateTime.h"
#include <cstdint>
#include <string>

namespace Sub {

// The time that is left, as players read it: "3日 4時間". Two neighbouring units at most, down to the smallest one
// asked for.
class DayCounter {
public:
    enum class Digit { Day, Hour, Minute, Second };
    enum class WordsMode {
        AlwaysMaxWords, // two units wherever the smallest one allows
        FixShortLength, // the second one only when it isn't 0
        Always1Word,
    };

    static std::string convert(int64_t sec, Digit minDigit, WordsMode wordsMode);
    static std::string convert(base::TimeSpan timeSpan, Digit minDigit, WordsMode wordsMode); // to the nearest second
};

}
