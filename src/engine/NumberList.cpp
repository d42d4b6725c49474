/*
 * Splits a text at its commas in the constructor, then hands out the pieces in order, parsed
 * without regard to the locale. The pieces are views, so the caller's text must outlive the list.
 */
#include "engine/NumberList.h"
#include <charconv>

namespace engine {

namespace {

template <class T>
T read(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    // from_chars accepts no leading plus.
    if (text.starts_with('+')) text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole piece has to be a number in range: "12x" gives 0, not 12.
    return error == std::errc() && end == text.data() + text.size() ? value : T{};
}

}

NumberList::NumberList(std::string_view text) {
    // An empty text has no pieces, while "," has two empty ones.
    if (text.empty()) return;
    for (size_t from = 0;;) {
        const size_t comma = text.find(',', from);
        // Without a further comma the count is larger than what is left, and substr takes the
        // rest.
        pieces_.push_back(text.substr(from, comma - from));
        if (comma == text.npos) return;
        from = comma + 1;
    }
}

std::string_view NumberList::piece() {
    // Counts on past the end, which is how missing() notices.
    const size_t at = next_++;
    return at < pieces_.size() ? pieces_[at] : std::string_view();
}

int NumberList::integer() { return read<int>(piece()); }
float NumberList::number() { return read<float>(piece()); }

std::string generalText(float value) {
    char text[32];
    const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, 7).ptr;
    return std::string(text, end);
}

}
