#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace base {

// Lengths and positions in a text count UTF-16 units wherever they matter. Convert once, work there, convert back.
// A broken sequence reads as U+FFFD, one for each byte that fits nowhere.
std::u16string toUtf16(std::string_view utf8);
std::string toUtf8(std::u16string_view utf16);

// The ASCII letters in lower or upper case. Where all other characters stay as they are, no language matters.
std::string toLower(std::string_view text);
std::string toUpper(std::string_view text);
constexpr bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Without the spaces, tabs and ends of lines around it: a part of `text`, which has to outlive it.
std::string_view trimmed(std::string_view text);

// The pieces between each `at`, also empty ones: "a,,b" has three, and "" has one.
std::vector<std::string> split(std::string_view text, std::string_view at);

// With each "from" as "to", which isn't searched again.
std::string replaced(std::string text, std::string_view from, std::string_view to);

// As a part of an address: all but ASCII letters, digits and -_.~ as %XX.
std::string toUrlPart(std::string_view text);

// The character that begins at `at`, which moves behind it.
constexpr char32_t nextCharacter(std::string_view utf8, size_t& at) {
    auto lead = static_cast<unsigned char>(utf8[at++]);
    if (lead < 0x80) return lead;
    int more = lead >= 0xF0 && lead < 0xF5 ? 3 : lead >= 0xE0 && lead < 0xF0 ? 2 : lead >= 0xC2 && lead < 0xE0 ? 1 : 0;
    if (more == 0 || at + more > utf8.size()) return 0xFFFD;
    char32_t c = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        auto next = static_cast<unsigned char>(utf8[at + i]);
        if ((next & 0xC0) != 0x80) return 0xFFFD;
        c = c << 6 | (next & 0x3F);
    }
    bool tooLong = (more == 2 && c < 0x800) || (more == 3 && c < 0x10000);
    if (tooLong || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) return 0xFFFD;
    at += more;
    return c;
}

}
