#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The one time by which the server answers and judges. Days begin at midnight in Japan.
namespace server::Clock {

int64_t now();           // Unix seconds
int64_t day(int64_t at); // counted since 1970
inline int64_t today() { return day(now()); }
int64_t midnight(int64_t day); // its first moment
// Today, for who has had something on the known day: a clock that is turned back makes no new one. A day far ahead was
// written by a clock that was wrong.
int64_t todayAfter(int64_t known);

// "+7d", "-30m": seconds from now on; nothing for any other text.
std::optional<int64_t> span(std::string_view text);

// For tests: "+2h" later than it is, or "20:00" or "04-01 12:00", the next one of Japan's time, or "today 12:00",
// which may have been; "clear" goes back to the machine's.
void set(const std::string& words);

}
