/*
 * Guesses a text's encoding in stages, from the surest sign to the weakest: a byte order mark,
 * then zero and control bytes, then plain ASCII, then escape sequences, and last a contest between
 * Shift_JIS, EUC-JP and UTF-8. The first stage that decides returns, so the later ones build on
 * what the earlier ones ruled out. Nothing is kept between calls.
 */
#include "core/Jcode.h"
#include <algorithm>
#include <string_view>

using Bytes = std::span<const uint8_t>;
using Encoding = Jcode::Encoding;

// `at` is tested first, so the subtraction can't wrap. The cast matters where char is signed:
// '\xEF' would be negative there and equal no byte.
static bool hasAt(Bytes bytes, size_t at, std::string_view what) {
    return at <= bytes.size() && bytes.size() - at >= what.size() &&
           std::equal(what.begin(), what.end(), bytes.begin() + at, [](char a, uint8_t b) { return uint8_t(a) == b; });
}

static constexpr bool isIn(uint8_t byte, uint8_t first, uint8_t last) { return byte >= first && byte <= last; }

static std::optional<Encoding> byMark(Bytes bytes) {
    using namespace std::string_view_literals;
    // From here on `bytes[3]` exists.
    if (bytes.size() < 4) return std::nullopt;
    if (hasAt(bytes, 0, "\xEF\xBB\xBF")) return Encoding::Utf8;
    if (hasAt(bytes, 0, "\0\0\xFE\xFF"sv)) return Encoding::Utf32BigEndian;
    // Has to come before the UTF-16 test, as this mark starts with FF FE too. The `sv` literal
    // keeps the zeros, at which a plain string would end.
    if (hasAt(bytes, 0, "\xFF\xFE\0\0"sv)) return Encoding::Utf32LittleEndian;
    if (hasAt(bytes, 0, "+/v") && "89+/"sv.find(char(bytes[3])) != std::string_view::npos) return Encoding::Utf7;
    if (hasAt(bytes, 0, "\xFE\xFF")) return Encoding::Utf16BigEndian;
    if (hasAt(bytes, 0, "\xFF\xFE")) return Encoding::Utf16LittleEndian;
    return std::nullopt;
}

// Japanese mail switches between its character sets with escape sequences.
static bool hasEscapeSequence(Bytes bytes) {
    for (size_t i = 0; i < bytes.size(); i++) {
        for (const char* sequence : {"\x1B$@", "\x1B$B", "\x1B(B", "\x1B(J", "\x1B(I", "\x1B$(D", "\x1B&@\x1B$B"})
            if (hasAt(bytes, i, sequence)) return true;
    }
    return false;
}

// How many bytes belong to characters of several bytes. `length` tells how many the next character has; 0 for none.
template <class Length>
static int score(Bytes bytes, Length length) {
    int sum = 0;
    for (size_t i = 0; i + 1 < bytes.size();) {
        const int count = length(bytes[i], bytes[i + 1], i + 2 < bytes.size() ? bytes[i + 2] : uint8_t(0));
        sum += count;
        // Steps over the whole character, so that its later bytes aren't taken for the start of
        // another.
        i += size_t(std::max(count, 1));
    }
    return sum;
}

std::optional<Encoding> Jcode::GetCode(Bytes bytes) {
    if (auto marked = byMark(bytes)) return marked;
    bool isBinary = false, isAscii = true;
    for (size_t i = 0; i < bytes.size(); i++) {
        const uint8_t byte = bytes[i];
        // 41 00 42 00 is decided at its second byte. A zero at the very end has no successor and
        // counts as binary.
        if (byte == 0 && i + 1 < bytes.size() && bytes[i + 1] <= 0x7F) return Encoding::Utf16LittleEndian;
        isBinary |= byte <= 6 || byte == 0x7F || byte == 0xFF;
        // Escape sequences consist of 7-bit bytes, so without the test for 0x1B such text would
        // pass for ASCII.
        isAscii &= byte != 0x1B && byte < 0x80;
    }
    if (isBinary) return std::nullopt;
    if (isAscii) return Encoding::Ascii;
    if (hasEscapeSequence(bytes)) return Encoding::Iso2022Jp;

    const int shiftJis = score(bytes, [](uint8_t a, uint8_t b, uint8_t) {
        return (isIn(a, 0x81, 0x9F) || isIn(a, 0xE0, 0xFC)) && (isIn(b, 0x40, 0x7E) || isIn(b, 0x80, 0xFC)) ? 2 : 0;
    });
    const int eucJp = score(bytes, [](uint8_t a, uint8_t b, uint8_t c) {
        if ((isIn(a, 0xA1, 0xFE) && isIn(b, 0xA1, 0xFE)) || (a == 0x8E && isIn(b, 0xA1, 0xDF))) return 2;
        return a == 0x8F && isIn(b, 0xA1, 0xFE) && isIn(c, 0xA1, 0xFE) ? 3 : 0;
    });
    const int utf8 = score(bytes, [](uint8_t a, uint8_t b, uint8_t c) {
        if (isIn(a, 0xC0, 0xDF) && isIn(b, 0x80, 0xBF)) return 2;
        return isIn(a, 0xE0, 0xEF) && isIn(b, 0x80, 0xBF) && isIn(c, 0x80, 0xBF) ? 3 : 0;
    });
    // The winner must be strictly ahead. E3 81 82 scores 3 as UTF-8, 2 as Shift_JIS and 0 as
    // EUC-JP, so it is UTF-8.
    if (eucJp > std::max(shiftJis, utf8)) return Encoding::EucJp;
    if (shiftJis > std::max(eucJp, utf8)) return Encoding::ShiftJis;
    if (utf8 > std::max(eucJp, shiftJis)) return Encoding::Utf8WithoutMark;
    return std::nullopt;
}
