#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Typeface;

// How a text is set: the fields of a text component that its measure depends on.
struct TextSettings {
    Typeface* regular = nullptr; // null: nothing is measured or shown
    Typeface* bold = nullptr;    // null: the regular face, thickened
    float size = 24;
    float lineSpacing = 1;
    float width = 0;  // of the rectangle, counts when `wrap`
    float height = 0; // counts when `cut`
    bool wrap = true;
    bool cut = false;
    bool markup = true;
    bool alwaysBold = false, alwaysItalic = false;

    bool operator==(const TextSettings&) const = default;
};

struct TextLine {
    int start = 0, end = 0; // UTF-16 units; the line feed belongs to the line that it ends
    float width = 0;        // without blanks at the end
    float size = 0;         // of its greatest character
    float top = 0;          // distance from the text's top, growing downwards
};

// One for each UTF-16 unit. What draws nothing (blanks, markup, control characters, second halves of pairs) has no
// `character` but keeps its place.
struct TextUnit {
    char32_t character = 0;
    float x = 0, advance = 0;
    float size = 0;
    uint32_t colour = 0; // red in the lowest byte; counts when `coloured`
    bool coloured = false, bold = false, italic = false;
};

// Lays texts out. Its buffers are used again, so one that is kept measures without allocation.
class TextLayout {
public:
    // Lines and places of all units; x runs from each line's own start.
    void set(std::u16string_view text, const TextSettings& settings);

    std::vector<TextLine> lines; // never empty after `set`
    std::vector<TextUnit> units;
    int shownLines = 0; // fewer than all when the text is cut below
    float width = 0;    // of the widest line, blanks at line ends included
    float height = 0;

private:
    void readUnits(std::u16string_view text, const TextSettings& settings);
    void readMarkup(std::u16string_view text);
    // Where lines that are too long end.
    enum class Breaks { Anywhere, BetweenPhrases, BehindMarks };
    bool breakLines(std::u16string_view text, const TextSettings& settings, Breaks breaks); // false: all fitted
};

// The widest line without wrapping; blanks count. A rectangle of this width never wraps the text.
float preferredWidth(std::u16string_view text, TextSettings settings);
// The height when wrapped at the settings' width.
float preferredHeight(std::u16string_view text, TextSettings settings);

// Japanese text may break on both sides of these.
bool breaksAnywhere(char32_t character);

// "#rrggbb", "#rrggbbaa" or a name; red ends in the lowest byte.
bool parseColour(std::u16string_view text, uint32_t& colour);

}
