#include "server/Clock.h"
#include "base/Span.h"
#include <atomic>
#include <ctime>
#include <stdexcept>

namespace server::Clock {

namespace {

constexpr int64_t Day = 86400, JapansLead = 9 * 3600;
std::atomic<int64_t> ahead = 0; // of the machine's clock

}

int64_t now() { return time(nullptr) + ahead; }
int64_t day(int64_t at) { return (at + JapansLead) / Day; }
int64_t midnight(int64_t day) { return day * Day - JapansLead; }

int64_t todayAfter(int64_t known) {
    constexpr int64_t mostBack = 7;
    const int64_t is = today();
    return known > is && known < is + mostBack ? known : is;
}

std::optional<int64_t> span(std::string_view text) { return base::spanOf(text); }

void set(const std::string& words) {
    int month = 0, day = 0, hour = 0, minute = 0, end = 0;
    if (words == "clear") {
        ahead = 0;
    } else if (auto more = span(words)) {
        ahead += *more;
    } else if (sscanf(words.c_str(), "today %2d:%2d%n", &hour, &minute, &end) == 2 && size_t(end) == words.size()) {
        ahead += midnight(today()) + (hour * 60 + minute) * 60 - now();
    } else if (sscanf(words.c_str(), "%2d:%2d%n", &hour, &minute, &end) == 2 && size_t(end) == words.size()) {
        const int64_t wanted = (hour * 60 + minute) * 60, is = (now() + JapansLead) % Day;
        ahead += wanted > is ? wanted - is : wanted - is + Day;
    } else if (sscanf(words.c_str(), "%2d-%2d %2d:%2d%n", &month, &day, &hour, &minute, &end) == 4 &&
               size_t(end) == words.size()) {
        const time_t japan = now() + JapansLead;
        tm wanted = *gmtime(&japan);
        wanted.tm_mon = month - 1, wanted.tm_mday = day, wanted.tm_hour = hour, wanted.tm_min = minute,
        wanted.tm_sec = 0;
        const auto lead = [&] { return timegm(&wanted) - japan; };
        if (lead() <= 0) wanted.tm_year++;
        ahead += lead();
    } else {
        throw std::runtime_error("\"" + words + "\" is no time");
    }
}

}
