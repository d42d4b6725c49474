#include "core/Jcode.h"
#include <gtest/gtest.h>

TEST(Jcode, GuessesByMarksAndPatterns) {
    using enum Jcode::Encoding;
    using namespace std::string_view_literals;
    struct Case {
        std::string_view bytes;
        std::optional<Jcode::Encoding> encoding;
    } cases[] = {
        {"", Ascii},
        {"abc", Ascii},
        {"\xEF\xBB\xBF"sv, Utf8WithoutMark}, // too short for a mark
        {"\xEF\xBB\xBF"sv
         "a",
         Utf8},
        {"\0\0\xFE\xFF"sv, Utf32BigEndian},
        {"\xFF\xFE\0\0"sv, Utf32LittleEndian},
        {"\xFE\xFF\0a"sv, Utf16BigEndian},
        {"\xFF\xFE"sv
         "a\0"sv,
         Utf16LittleEndian},
        {"+/v8", Utf7},
        {"a\0b\0"sv, Utf16LittleEndian}, // by its zeros
        {"a\0"sv, std::nullopt},
        {"a\x01\x80"sv, std::nullopt},
        {"\x1B$B$\"\x1B(B"sv, Iso2022Jp},
        {"\x83\x41\x83\x8A\x83\x58"sv, ShiftJis}, // アリス
        {"\xA5\xA2\xA5\xEA\xA5\xB9"sv, EucJp},    // the same
        {"アリス", Utf8WithoutMark},              // the same
        {"\xC3"sv, std::nullopt},                 // the beginning of something
        {"\x8F\xB0\xA1"sv, EucJp},                // a character of three bytes
        {"ab\x1B"sv, std::nullopt},               // an escape that leads nowhere
    };
    for (auto& c : cases) {
        std::vector<uint8_t> bytes(c.bytes.begin(), c.bytes.end());
        EXPECT_EQ(Jcode::GetCode(bytes), c.encoding) << "case " << &c - cases;
    }
}
