#pragma once
#include <cstdint>
#include <optional>
#include <span>

// Guesses in which encoding a text was written.
class Jcode {
public:
    enum class Encoding {
        Utf8, // with its mark
        Utf8WithoutMark,
        Utf16LittleEndian,
        Utf16BigEndian,
        Utf32LittleEndian,
        Utf32BigEndian,
        Utf7,
        Ascii,
        Iso2022Jp,
        EucJp,
        ShiftJis
    };

    // None for what is no text, and where two guesses are equally good.
    static std::optional<Encoding> GetCode(std::span<const uint8_t> bytes);
};
