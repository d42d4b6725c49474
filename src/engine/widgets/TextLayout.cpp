/*
 * Turns a text with optional markup into measured units and lines. set runs readUnits, which gives
 * every unit its character and look (readMarkup adds what the tags say), and then breakLines,
 * which places the units, ends the lines and stacks them. breakLines clears the characters of
 * blanks and line feeds, so the units have to be read again before each further attempt. The
 * preferred sizes are the results of an ordinary layout with some settings switched off.
 */
#include "engine/widgets/TextLayout.h"
#include "engine/widgets/Typeface.h"
#include <cmath>

namespace engine {
namespace {

bool isBlank(char32_t c) { return c == ' ' || c == 0x3000 || c == '\t'; }
bool isControl(char32_t c) { return c < 0x20 || c == 0x7f || (c >= 0x80 && c < 0xa0) || c == 0xfeff || c == 0x200b; }

char32_t characterAt(std::u16string_view text, size_t at, bool& pair) {
    char32_t c = text[at];
    pair = c >= 0xd800 && c < 0xdc00 && at + 1 < text.size() && text[at + 1] >= 0xdc00 && text[at + 1] < 0xe000;
    // The units d83d and de00 give 0x10000 + 0xf400 + 0x200 = 0x1f600. A half without its partner
    // is returned as it is.
    return pair ? 0x10000 + ((c - 0xd800) << 10) + (text[at + 1] - 0xdc00) : c;
}

struct Tag {
    enum Kind { Bold, Italic, Size, Colour, None } kind = None;
    bool closes = false;
    size_t length = 0;
    float size = 0;
    uint32_t colour = 0;
};

// Expects a text that starts with '<'. The kind stays None for whatever isn't a well-formed tag,
// and readMarkup then leaves those units as ordinary text.
Tag readTag(std::u16string_view text) {
    Tag tag;
    // A '>' counts only within the first 64 units, so a stray '<' doesn't search a long text to
    // its end.
    size_t end = text.substr(0, 64).find(u'>');
    if (end == text.npos) return tag;
    auto inner = text.substr(1, end - 1);
    tag.closes = inner.starts_with(u'/');
    if (tag.closes) inner.remove_prefix(1);
    // Without '=' find returns npos, and npos + 1 wraps to 0; value is then the whole inner text,
    // which is why valued is asked separately.
    auto value = inner.substr(std::min(inner.size(), inner.find(u'=') + 1));
    bool valued = inner.find(u'=') != inner.npos && !tag.closes;
    auto name = valued ? inner.substr(0, inner.find(u'=')) : inner;
    if (name == u"b" && !valued)
        tag.kind = Tag::Bold;
    else if (name == u"i" && !valued)
        tag.kind = Tag::Italic;
    else if (name == u"size" && (valued || tag.closes)) {
        // One to four digits are taken, so the size is at most 9999. A closing tag has no value
        // and skips the digits.
        if (valued && (value.empty() || value.size() > 4)) return tag;
        for (char16_t c : valued ? value : u"") {
            if (c < u'0' || c > u'9') return tag;
            tag.size = tag.size * 10 + float(c - u'0');
        }
        tag.kind = Tag::Size;
    } else if (name == u"color" && (tag.closes || (valued && parseColour(value, tag.colour))))
        tag.kind = Tag::Colour;
    tag.length = end + 1;
    return tag;
}

}

// Returns false for an unknown name, a wrong length or a wrong digit. In the last case some digits
// may already be in colour, so callers must go by the result.
bool parseColour(std::u16string_view text, uint32_t& colour) {
    if (text.size() >= 2 && text.front() == u'"' && text.back() == u'"') text = text.substr(1, text.size() - 2);
    if (text.starts_with(u'#')) {
        if (text.size() != 7 && text.size() != 9) return false;
        // Six digits leave alpha out, so it starts full; eight digits bring their own.
        colour = text.size() == 7 ? 0xff000000u : 0;
        for (size_t i = 1; i < text.size(); ++i) {
            // Setting this bit makes a capital letter small, so both cases are read alike.
            char16_t c = text[i] | 0x20;
            bool letter = c >= u'a' && c <= u'f';
            if (!letter && (text[i] < u'0' || text[i] > u'9')) return false;
            uint32_t digit = letter ? uint32_t(c - u'a' + 10) : uint32_t(text[i] - u'0');
            // Pairs of digits fill the bytes from the lowest up, the first of each pair going to
            // the upper four bits: "#ff8000" becomes 0xff0080ff.
            colour |= digit << ((i - 1) / 2 * 8 + (i % 2 ? 4 : 0));
        }
        return true;
    }
    static constexpr struct {
        std::u16string_view name;
        uint32_t rgb;
    } NAMES[] = {{u"aqua", 0x00ffff},    {u"black", 0x000000},    {u"blue", 0x0000ff},      {u"brown", 0xa52a2a},
                 {u"cyan", 0x00ffff},    {u"darkblue", 0x0000a0}, {u"fuchsia", 0xff00ff},   {u"green", 0x008000},
                 {u"grey", 0x808080},    {u"gray", 0x808080},     {u"lightblue", 0xadd8e6}, {u"lime", 0x00ff00},
                 {u"magenta", 0xff00ff}, {u"maroon", 0x800000},   {u"navy", 0x000080},      {u"olive", 0x808000},
                 {u"orange", 0xffa500},  {u"purple", 0x800080},   {u"red", 0xff0000},       {u"silver", 0xc0c0c0},
                 {u"teal", 0x008080},    {u"white", 0xffffff},    {u"yellow", 0xffff00}};
    for (const auto& known : NAMES) {
        if (text != known.name) continue;
        // The table has red in the highest of its three bytes, so red and blue change places:
        // orange, 0xffa500, becomes 0xff00a5ff.
        colour = 0xff000000u | known.rgb >> 16 | (known.rgb & 0xff00) | (known.rgb & 0xff) << 16;
        return true;
    }
    return false;
}

bool breaksAnywhere(char32_t c) {
    return (c >= 0x2e80 && c < 0xa4d0) || (c >= 0xf900 && c < 0xfb00) || (c >= 0xfe30 && c < 0xfe50) ||
           (c >= 0xff00 && c < 0xffa0) || (c >= 0x20000 && c < 0x30000);
}

// Closing marks and small letters don't begin a line, opening marks don't end one.
static bool mayPart(char32_t before, char32_t c) {
    static constexpr std::u32string_view
        heads = U",.:;!?)]}%、。，．・：；！？）］｝〕〉》」』】ー〜…ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ",
        tails = U"([{（［｛〔〈《「『【";
    // Either list can forbid the break: none before "。" and none after "「".
    return heads.find(c) == heads.npos && tails.find(before) == tails.npos;
}

static bool isMark(char32_t c) {
    return std::u32string_view(U"、。！？…）」』】").find(c) != std::u32string_view::npos;
}

// Where a phrase of Japanese text mostly ends: the kana behind a word meet the next word, or a word from abroad
// follows.
static bool isPhraseEnd(char32_t before, char32_t c) {
    const auto isHiragana = [](char32_t each) { return each >= 0x3041 && each <= 0x3096; };
    const auto isKatakana = [](char32_t each) { return each >= 0x30A1 && each <= 0x30FA; };
    const auto isKanji = [](char32_t each) { return each >= 0x4E00 && each <= 0x9FFF; };
    if (isKanji(before) && isKatakana(c)) return true;
    // So a line may end between は and a kanji, but not between お and the word that it begins.
    return isHiragana(before) && !isHiragana(c) && before != U'お' && before != U'ご'; // they belong to what follows
}

// Fills character, size, colour and weight of every unit. A tag counts only when its partner follows or came before,
// properly nested; all others show as text.
void TextLayout::readMarkup(std::u16string_view text) {
    struct Open {
        Tag tag;
        size_t at;
    };
    // A stack of tags still waiting for a partner. A closing tag pairs only with the innermost one
    // and is otherwise passed over: in "<b><i>x</b>" the </b> meets <i>, so nothing pairs and all
    // of it shows.
    std::vector<Open> open;
    std::vector<Open> tags; // the paired ones, with closing tags in order of their place
    for (size_t i = text.find(u'<'); i != text.npos; i = text.find(u'<', i + 1)) {
        Tag tag = readTag(text.substr(i));
        if (tag.kind == Tag::None) continue;
        if (!tag.closes)
            open.push_back({tag, i});
        else if (!open.empty() && open.back().tag.kind == tag.kind) {
            tags.push_back(open.back());
            tags.push_back({tag, i});
            open.pop_back();
        }
    }
    if (tags.empty()) return;
    // Pairs were collected when they closed, inner ones first, but the walk below needs the tags
    // by place.
    std::sort(tags.begin(), tags.end(), [](const Open& a, const Open& b) { return a.at < b.at; });
    // The looks in force, innermost last. The bottom one is the plain look from readUnits, and
    // since the tags are paired it is never popped.
    std::vector<TextUnit> looks{units[0]};
    size_t next = 0;
    for (size_t i = 0; i < text.size();) {
        if (next < tags.size() && tags[next].at == i) {
            const Tag& tag = tags[next++].tag;
            if (tag.closes)
                looks.pop_back();
            else {
                TextUnit look = looks.back();
                if (tag.kind == Tag::Bold) look.bold = true;
                if (tag.kind == Tag::Italic) look.italic = true;
                if (tag.kind == Tag::Size) look.size = tag.size;
                if (tag.kind == Tag::Colour) look.colour = tag.colour, look.coloured = true;
                looks.push_back(look);
            }
            // The units of a tag keep their places but draw nothing and have no advance. This loop
            // also moves i behind the tag.
            for (size_t end = i + tag.length; i < end; ++i) units[i] = looks.back(), units[i].character = 0;
            continue;
        }
        // The look is copied as a whole unit, so the unit's own character has to be saved across
        // the copy.
        char32_t character = units[i].character;
        units[i] = looks.back();
        units[i].character = character;
        ++i;
    }
}

// Lines end where a reader would pause, if that takes no more lines.
void TextLayout::set(std::u16string_view text, const TextSettings& settings) {
    readUnits(text, settings);
    // This first pass tells the smallest number of lines. If nothing wrapped, there are no breaks
    // to improve.
    if (!breakLines(text, settings, Breaks::Anywhere)) return;
    const size_t fewest = lines.size();
    // From the nicest breaks to the plainest; the first that needs no more lines stays. If two
    // lines suffice but breaks behind marks make three, phrases are tried next. The last pass
    // repeats the plain breaks, so the loop ends with a layout that fits the count.
    for (Breaks breaks : {Breaks::BehindMarks, Breaks::BetweenPhrases, Breaks::Anywhere}) {
        readUnits(text, settings);
        breakLines(text, settings, breaks);
        if (lines.size() <= fewest) return;
    }
}

void TextLayout::readUnits(std::u16string_view text, const TextSettings& settings) {
    units.clear();
    lines.clear();
    width = height = 0;
    shownLines = 0;
    TextUnit plain;
    plain.size = settings.size;
    plain.bold = settings.alwaysBold;
    plain.italic = settings.alwaysItalic;
    units.resize(text.size(), plain);
    for (size_t i = 0; i < text.size(); ++i) {
        bool pair;
        // The second half of a pair is stepped over and keeps character 0, so it is neither
        // measured nor drawn.
        units[i].character = characterAt(text, i, pair);
        if (pair) ++i;
    }
    if (settings.markup && text.find(u'<') != text.npos) readMarkup(text);
}

bool TextLayout::breakLines(std::u16string_view text, const TextSettings& settings, Breaks breaks) {
    // Without a face there is one line over the whole text, with width and height 0. Returning
    // false keeps set from trying other breaks.
    if (!settings.regular) {
        lines.push_back({0, int(text.size()), 0, settings.size, 0});
        return false;
    }
    constexpr float LeastFilled = 0.45f; // of a line that ends early
    Typeface* bold = settings.bold ? settings.bold : settings.regular;
    // Rounding on the way through other units must not wrap a text in its own width.
    float limit = settings.wrap ? settings.width * 1.0005f + 0.05f : INFINITY;
    TextLine line;
    float x = 0, blanksFrom = 0; // pen, and where the blanks at the line's end begin
    size_t breakAt = 0;          // the last place where this line may end
    size_t phraseAt = 0;         // the last place where it ends well
    bool isAtMark = false;       // that place
    bool anything = false;       // a character has been placed in this line
    bool isWrapped = false;
    char32_t before = 0;
    // Ends the line before unit `end` and starts the next one there. The pen x still includes
    // blanks at the end and goes into the layout's width, while the line's own width stops at
    // blanksFrom. An empty line takes the size of the settings, so it has a height.
    auto finish = [&](size_t end) {
        line.end = int(end);
        line.width = blanksFrom;
        width = std::max(width, x);
        if (line.size <= 0) line.size = settings.size;
        lines.push_back(line);
        line = {};
        line.start = int(end);
        x = blanksFrom = 0;
        breakAt = phraseAt = end;
        isAtMark = false;
        anything = false;
        before = 0;
    };
    for (size_t i = 0; i < text.size(); ++i) {
        TextUnit& unit = units[i];
        char32_t c = unit.character;
        unit.x = x;
        if (c == '\n') {
            unit.character = 0;
            // The line feed is the last unit of its line. A text that ends with one therefore gets
            // an empty line from the last finish.
            finish(i + 1);
            continue;
        }
        if (!c || (isControl(c) && c != '\t')) {
            unit.character = 0;
            continue;
        }
        // Advances are told in ems, so the unit's size scales them.
        unit.advance = (unit.bold ? bold : settings.regular)->glyph(c).advance * unit.size;
        if (const float column = std::max(unit.size, 1.f);
            c == '\t') { // a quarter of one at least, or words would touch
            // Tab stops lie one font size apart. At size 20 a pen at 33 moves 7 to 40; at 38 only
            // 2 would be left, less than 5, so it moves 22 to 60.
            unit.advance = column - std::fmod(x, column);
            if (unit.advance < column / 4) unit.advance += column;
        }
        // Blanks move the pen but never wrap and leave blanksFrom alone, so they may hang over the
        // limit at a line's end.
        if (isBlank(c)) {
            unit.character = 0;
            x += unit.advance;
            line.size = std::max(line.size, unit.size);
            before = c;
            continue;
        }
        // A line may end before c when a blank precedes it or when one of the two characters
        // breaks anywhere and mayPart agrees. Without `anything`, blanks at a line's start would
        // allow a line of nothing but blanks.
        if (anything && (isBlank(before) || ((breaksAnywhere(c) || breaksAnywhere(before)) && mayPart(before, c))))
            breakAt = i;
        // Good places count only once the line is 45 % full: with a limit of 100, from 45 on.
        // Under BehindMarks a place behind a mark gives way only to a later mark; under
        // BetweenPhrases the latest good place wins.
        if (breaks != Breaks::Anywhere && breakAt == i && x >= limit * LeastFilled) {
            const bool isBehindMark = isMark(before);
            if (isBehindMark || (isPhraseEnd(before, c) && !(isAtMark && breaks == Breaks::BehindMarks))) {
                phraseAt = i;
                isAtMark = isBehindMark;
            }
        }
        // The first character of a line is placed even if it is wider than the limit; otherwise
        // the line would stay empty and the loop would never get on.
        if (anything && x + unit.advance > limit) {
            isWrapped = true;
            // In order of preference: the last good place, the last permitted one, or right here
            // inside the word. Each lies behind the line's start, so every wrap makes progress.
            size_t end = phraseAt > size_t(line.start) ? phraseAt : breakAt > size_t(line.start) ? breakAt : i;
            // What stands behind the break is measured again in the next line.
            x = end < i ? units[end].x : x;
            blanksFrom = 0;
            line.size = 0;
            // Size and width have so far included units that now leave the line, so both are taken
            // anew from those that stay.
            for (size_t k = size_t(line.start); k < end; ++k) {
                if (units[k].advance <= 0) continue;
                line.size = std::max(line.size, units[k].size);
                if (units[k].character) blanksFrom = units[k].x + units[k].advance;
            }
            finish(end);
            // The loop's own step then brings i to `end`, where the next line starts.
            i = end - 1;
            continue;
        }
        x += unit.advance;
        blanksFrom = x;
        line.size = std::max(line.size, unit.size);
        anything = true;
        before = c;
    }
    finish(text.size());

    float lineHeight = settings.regular->lineHeight();
    float bottom = 0;
    for (size_t i = 0; i < lines.size(); ++i) {
        float own = lineHeight * lines[i].size;
        // Spacing adds to or takes from the gap above each line but the first, by that line's own
        // height. With a height of 24 and a spacing of 1.5, a second line of the same size starts
        // at 24 + 12 = 36.
        lines[i].top = i ? bottom + own * (settings.lineSpacing - 1) : 0;
        bottom = lines[i].top + own;
        // The slack matches the one for the width, so a text given its own height doesn't lose its
        // last line to rounding.
        if (!settings.cut || bottom <= settings.height * 1.0005f + 0.05f) shownLines = int(i) + 1;
    }
    height = bottom;
    return isWrapped;
}

float preferredWidth(std::u16string_view text, TextSettings settings) {
    thread_local TextLayout layout;
    // Without wrapping the limit is infinite and only line feeds end lines. The settings are a
    // copy, so the caller's stay as they are.
    settings.wrap = settings.cut = false;
    layout.set(text, settings);
    return layout.width;
}

float preferredHeight(std::u16string_view text, TextSettings settings) {
    thread_local TextLayout layout;
    // Cutting affects only shownLines; the height counts all lines either way.
    settings.cut = false;
    layout.set(text, settings);
    return layout.height;
}

}
