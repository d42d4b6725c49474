#pragma once
#include <charconv>
#include <cstdint>
#include <optional>
#include <string_view>

namespace base {

// Seconds of a time that counts from another one: "+7d", "+12h", "-30m" or "+10s". None: it is no such time.
inline std::optional<int64_t> spanOf(std::string_view text) {
    constexpr size_t shortest = 3, longest = 11; // nine digits between its sign and its unit
    if (text.size() < shortest || text.size() > longest || (text[0] != '+' && text[0] != '-')) return {};
    const char* last = &text.back();
    uint32_t count = 0;
    if (auto [end, error] = std::from_chars(text.data() + 1, last, count); end != last || error != std::errc())
        return {};
    const int64_t unit = *last == 's' ? 1 : *last == 'm' ? 60 : *last == 'h' ? 3600 : *last == 'd' ? 86400 : 0;
    if (!unit) return {};
    return (text[0] == '-' ? -unit : unit) * count;
}

}
