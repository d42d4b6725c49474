#pragma once
#include <string>
#include <string_view>

namespace base {

// Lengths and positions in a text count UTF-16 units wherever they matter. Convert once, work there, convert back.
// A broken sequence reads as U+FFFD, one for each byte that fits nowhere.
std::u16string toUtf16(std::string_view utf8);
std::string toUtf8(std::u16string_view utf16);

}
