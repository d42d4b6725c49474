/*
 * Checks conversion to and from UTF-16, ASCII case, URL escaping, trimming and splitting, above
 * all where the text is damaged, empty or not ASCII.
 */
#include "base/Text.h"
#include <gtest/gtest.h>

TEST(Text, GoesToUtf16AndBack) {
    struct Case {
        const char* utf8;
        std::u16string utf16;
        // Differs from utf8 only where the input is broken. Each broken byte becomes one U+FFFD,
        // so the encoded surrogate ED A0 80 gives three, and nothing turns them back.
        const char* back;
    } cases[] = {
        {"abc", u"abc", "abc"},
        {"アリス", u"アリス", "アリス"},
        {"a\xF0\x9F\x98\x80", u"a\U0001F600", "a\xF0\x9F\x98\x80"},
        {"\xC0\x80x", u"\xFFFD\xFFFDx", "\xEF\xBF\xBD\xEF\xBF\xBDx"}, // an over-long NUL
        {"\xE3\x81", u"\xFFFD\xFFFD", "\xEF\xBF\xBD\xEF\xBF\xBD"},    // cut off
        {"\xED\xA0\x80", u"\xFFFD\xFFFD\xFFFD", "\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(base::toUtf16(c.utf8), c.utf16) << c.utf8;
        EXPECT_EQ(base::toUtf8(c.utf16), c.back) << c.utf8;
    }
    // Half of a surrogate pair has no UTF-8 form of its own and is replaced, too.
    EXPECT_EQ(base::toUtf8(std::u16string(1, char16_t(0xDC00))), "\xEF\xBF\xBD");
}

TEST(Text, ChangesWhatIsAsciiAlone) {
    // @ and [ are the neighbours of A and Z, so a range that is one too wide would show.
    EXPECT_EQ(base::toLower("@AZ[É1"), "@az[É1");
    EXPECT_EQ(base::toUpper("`az{é1"), "`AZ{é1");
    EXPECT_EQ(base::toUrlPart("Az09-_.~"), "Az09-_.~");
    // The length of 9 takes in the zero byte and ends after two of the three bytes of あ: escaping
    // goes byte by byte and doesn't ask for whole characters.
    EXPECT_EQ(base::toUrlPart(std::string_view("a b&\"%\0あ", 9)), "a%20b%26%22%25%00%E3%81");
}

TEST(Text, LosesOnlyTheBlanksAroundIt) {
    const std::pair<const char*, const char*> cases[] = {
        {"a", "a"},
        {" \t\n\v\f\ra \tb \r\n", "a \tb"},
        {"", ""},
        {" \n ", ""},
        {"　a\x1F", "　a\x1F"}, // a wide blank stays
    };
    for (const auto& [text, rest] : cases) EXPECT_EQ(base::trimmed(text), rest) << text;
}

TEST(Text, IsSplitAlsoIntoEmptyPieces) {
    struct Case {
        const char *text, *at;
        // There is one piece more than there are separators: four commas give five pieces, and
        // empty text gives one. In aaa the separator is taken from the left, which leaves the last
        // a.
        std::vector<std::string> pieces;
    } cases[] = {
        {"", ",", {""}},
        {"a", ",", {"a"}},
        {",a,,b,", ",", {"", "a", "", "b", ""}},
        {"<br>a<b<br><br>", "<br>", {"", "a<b", "", ""}},
        {"aaa", "aa", {"", "a"}},
    };
    for (const Case& c : cases) EXPECT_EQ(base::split(c.text, c.at), c.pieces) << c.text;
}
