/*
 * Turns the text of a session's id into raw bytes and tells the time in whole seconds. Nothing is
 * kept between calls except the clock's starting point, which the first call fixes.
 */
#include "net/realtime/relay/Util.h"
#include <chrono>
#include <stdexcept>

namespace Vell::Library {

static int digitOf(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    // Setting this bit turns 'A' (0x41) into 'a' (0x61), so one range covers both cases.
    const char lower = char(c | 0x20);
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

base::Bytes Util::GuidToUUIDBytes(std::string_view guid) {
    base::Bytes bytes;
    int high = -1;
    bool isGood = guid.size() == 36;
    for (size_t i = 0; isGood && i < guid.size(); ++i) {
        const int digit = digitOf(guid[i]);
        const bool isDash = i == 8 || i == 13 || i == 18 || i == 23;
        isGood = isDash ? guid[i] == '-' : digit >= 0;
        if (isDash || !isGood) continue;
        // The first digit of a pair waits in `high`, and -1 means none waits: "3f" gives 3 << 4 |
        // 15 = 0x3f. Each group between dashes has an even number of digits, so no pair spans a
        // dash.
        if (high >= 0) bytes.push_back(uint8_t(high << 4 | digit));
        high = high >= 0 ? -1 : digit;
    }
    if (!isGood) throw std::invalid_argument("The id of a session is no UUID.");
    return bytes;
}

int Util::GetTimestamp() {
    using namespace std::chrono;
    // It begins at the wall clock's time and then runs evenly: a clock that is set would end every connection.
    static const auto start = system_clock::now().time_since_epoch() - steady_clock::now().time_since_epoch();
    return int(duration_cast<seconds>(start + steady_clock::now().time_since_epoch()).count());
}

}
