/*
 * Lays out short texts and reads back where lines start, where characters stand, and how wide and
 * high the result is. One fixture keeps a single layout that set() refills, and takes its settings
 * from one helper. Line widths are measured with preferredWidth() on part of the same text, so the
 * expected breaks don't depend on the advances of the typeface. Positions count UTF-16 units,
 * including those of tags, tabs and line feeds.
 */
#include "engine/widgets/TextLayout.h"
#include "engine/widgets/Typeface.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct TextLayoutTest : testing::Test {
    std::shared_ptr<Typeface> face = Typeface::standard();
    TextLayout layout;

    // A width of 0 turns wrapping off, which em() relies on to measure a text as one line. The
    // settings hold a raw pointer to the typeface, so the fixture's shared pointer has to outlive
    // their use.
    TextSettings settings(float width = 0) {
        TextSettings s;
        s.regular = face.get();
        s.size = 20;
        s.width = width;
        s.wrap = width > 0;
        return s;
    }
    std::vector<int> starts(std::u16string_view text, float width) {
        layout.set(text, settings(width));
        std::vector<int> starts;
        for (const TextLine& line : layout.lines) starts.push_back(line.start);
        return starts;
    }
    float em(std::u16string_view text) { return preferredWidth(text, settings()); }
};

TEST_F(TextLayoutTest, LinesBreakWhereReadersExpect) {
    ASSERT_TRUE(face);
    struct {
        const char* what;
        std::u16string text;
        float width;
        std::vector<int> starts;
    } cases[] = {
        {"an empty text has one line", u"", 100, {0}},
        {"a line feed at the end opens a line", u"a\n", 100, {0, 2}},
        {"at blanks", u"abc def", em(u"abc de"), {0, 4}},
        {"blanks at the end never break", u"abc    def", em(u"abc"), {0, 7}},
        {"beside any Japanese character", u"ab漢字か", em(u"ab漢"), {0, 3}},
        {"never before a closing mark", u"漢字。", em(u"漢字"), {0, 1}},
        {"never behind an opening one", u"漢「字", em(u"漢「"), {0, 1}},
        {"inside a word wider than the line", u"abcdef", em(u"abc"), {0, 3}},
        {"a surrogate pair stays whole", u"a𠮷𠮷", em(u"a𠮷"), {0, 3}},
        {"control characters take no room", u"ab\rcd", em(u"abcd"), {0}},
        {"one character is placed however narrow", u"ab", 1, {0, 1}},
        {"behind a phrase", u"ここから先へ進めます", em(u"ここから先へ進め"), {0, 6}},
        {"better behind a mark", u"そうです、まだ先へ進む", em(u"そうです、まだ先へ"), {0, 5}},
        {"before a word from abroad", u"地図踏破チケット", em(u"地図踏破チケ"), {0, 4}},
        {"but not where that takes another line", u"明日はきっと晴れますから外へ行く", em(u"明日はきっと晴れ"), {0, 8}},
    };
    // In "abc    def" the four blanks hang over the end of the first line, so the second starts at
    // 3 + 4 = 7. The last case has 16 characters and room for 8: a break behind the phrase at 6
    // would leave ten and need a third line, so the line is filled up to 8.
    for (auto& c : cases) EXPECT_EQ(starts(c.text, c.width), c.starts) << c.what;
}

TEST_F(TextLayoutTest, ATabLeadsToTheNextColumn) {
    layout.set(u"i\tm\nmi\t\tm", settings());
    // With columns 20 apart, "i" ends before the first one and its tab leads to 20. "mi" already
    // reaches past 20, so its two tabs lead to 40 and 60. Unit 8 is the last m, since the line
    // feed and the tabs are units too.
    EXPECT_FLOAT_EQ(layout.units[2].x, 20);
    EXPECT_FLOAT_EQ(layout.units[8].x, 60);
}

TEST_F(TextLayoutTest, WidthIsTheSumOfTheCharacters) {
    // Pairs such as "AV" and "To" would show kerning, and "fi" and "ffl" ligatures; either would
    // make the whole differ from the sum. The blanks at the end have to count as well.
    for (std::u16string text : {u"AVATAR To. Yes", u"fi ffl   ", u"漢字とkana"}) {
        float sum = 0;
        for (char16_t c : text) sum += em(std::u16string(1, c));
        EXPECT_NEAR(em(text), sum, 0.01f);
    }
}

// Texts are fitted first and wrapped then, in rectangles that went through other units.
TEST_F(TextLayoutTest, NeverWrapsInItsOwnWidth) {
    for (int n = 1; n < 300; ++n) {
        std::u16string text;
        // 7 and 8 have no common factor, so i walks through all eight characters before it
        // repeats, and n shifts where it begins.
        for (int i = 0; i < n; ++i) text += u"A漢 iWj。m"[size_t(i * 7 + n) % 8];
        auto s = settings();
        s.size = 7 + float(n) * 0.37f;
        float width = preferredWidth(text, s);
        s.wrap = true;
        // The detour through 0.36 can change the last bits of the width, and a hundredth is taken
        // off on top. Wrapping has to tolerate both, or a fitted label would break its last word.
        s.width = width * 0.36f / 0.36f - 0.01f;
        layout.set(text, s);
        ASSERT_EQ(layout.lines.size(), 1u) << n;
    }
}

TEST_F(TextLayoutTest, MarkupFormatsAndKeepsItsPlaces) {
    auto s = settings();
    std::u16string text = u"a<b>b</b><color=#ff000080>c</color><size=40>d</size><i>e";
    layout.set(text, s);
    auto unit = [&](char16_t c, size_t nth = 0) { return layout.units[text.find(c, nth)]; };
    // Tags keep their places as units with character 0, so an index into the text is also an index
    // into the units.
    ASSERT_EQ(layout.units.size(), text.size());
    EXPECT_TRUE(layout.units[4].bold);
    // The markup writes red first and alpha last, while the unit holds alpha in its highest byte
    // and red in its lowest.
    EXPECT_EQ(layout.units[text.find(u">c") + 1].colour, 0x800000ffu);
    EXPECT_EQ(layout.units[text.find(u">d") + 1].size, 40);
    EXPECT_EQ(unit(u'<').character, 0u);
    EXPECT_EQ(layout.units[text.size() - 4].character, U'<') << "an unpaired tag shows as text";
    EXPECT_FALSE(layout.units.back().italic);

    s.markup = false;
    layout.set(text, s);
    EXPECT_EQ(layout.units[1].character, U'<');
}

TEST_F(TextLayoutTest, CutBelowShowsWholeLinesOnly) {
    auto s = settings();
    s.cut = true;
    s.height = preferredHeight(u"a\nb", s);
    layout.set(u"a\nb\nc", s);
    // Cutting leaves the third line in the layout; only shownLines tells how many fit the height.
    EXPECT_EQ(layout.lines.size(), 3u);
    EXPECT_EQ(layout.shownLines, 2);
}

TEST_F(TextLayoutTest, EveryCharacterOfTheGameHasAGlyph) {
    // Index 0 is the glyph a font shows for a missing character.
    for (char32_t c : std::u32string(U"A漢【】《》★♪→％ｱ")) EXPECT_NE(face->glyph(c).index, 0u) << uint32_t(c);
}

}
