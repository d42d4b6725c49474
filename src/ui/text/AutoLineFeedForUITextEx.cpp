/*
 * Cuts a text into pieces that must stay whole, sums their widths and puts a line break before a
 * piece that would overrun the line. Each update compares the text with the last result and
 * formats it again when they differ. Text given before the start waits for the first update.
 */
#include "ui/text/AutoLineFeedForUITextEx.h"
#include "base/Text.h"
#include "ui/text/UITextEx.h"

namespace UI {

COMPONENT(AutoLineFeedForUITextEx)

static constexpr std::u16string_view
    noHeadChars_g =
        u",)]｝、）〕〉》」』】〙〗〟’”｠»ァィゥェォッャュョヮヵヶっぁぃぅぇぉっゃゅょゎ‐゠–〜ー?!！？‼⁇⁈⁉・:;/。.",
    noTailChars_g = u"(（[｛〔〈《「『【〘〖〝‘“｟«", numChars_g = u"0123456789.,０１２３４５６７８９．，";

// A zero stands for a missing neighbour and belongs to no group.
static bool has(std::u16string_view all, char16_t c) { return c && all.find(c) != all.npos; }
bool AutoLineFeedForUITextEx::isNoHeadChars(char16_t c) { return has(noHeadChars_g, c); }
bool AutoLineFeedForUITextEx::isNoTailChars(char16_t c) { return has(noTailChars_g, c); }
bool AutoLineFeedForUITextEx::isNums(char16_t c) { return has(numChars_g, c); }

void AutoLineFeedForUITextEx::fields(engine::Fields& f) { f("useJapaneseRule_", useJapaneseRule_); }

std::vector<std::string> AutoLineFeedForUITextEx::getWordList(const std::string& text) const {
    const std::u16string units = base::toUtf16(text);
    std::vector<std::string> pieces;
    size_t from = 0;
    for (size_t i = 0; i < units.size(); ++i) {
        const char16_t ch = units[i], prev = i > 0 ? units[i - 1] : u'\0';
        const char16_t next = i + 1 < units.size() ? units[i + 1] : u'\0';
        // With the rule on, は12個。 gives は, 12 and 個。, as a piece ends before a number, runs
        // through its digits and keeps a closing mark.
        bool ends = true;
        if (ch >= 0xD800 && ch < 0xDC00 && next)
            ends = false; // half a character
        else if (!useJapaneseRule_ || (isNoTailChars(prev) && !isNums(ch)) || (!isNums(ch) && isNums(next)))
            ends = true;
        else if (isNums(next) || isNoHeadChars(next) || isNoTailChars(ch))
            ends = !next;
        // The last unit closes its piece whatever the rules say, so no text is lost.
        if (!ends && i + 1 < units.size()) continue;
        pieces.push_back(base::toUtf8(std::u16string_view(units).substr(from, i + 1 - from)));
        from = i + 1;
    }
    return pieces;
}

float AutoLineFeedForUITextEx::getTextWidth(const UITextEx& text, const std::string& msg) {
    return text.preferredWidthOf(msg);
}

std::string AutoLineFeedForUITextEx::getFormatedText(const std::string& msg) const {
    std::string source = msg, out;
    for (size_t at = 0; (at = source.find("\\n", at)) != source.npos; ++at) source.replace(at, 2, "\n");
    float lineWidth = 0;
    for (const std::string& piece : getWordList(source)) {
        if (piece == "\n") {
            lineWidth = 0;
        } else {
            const float width = getTextWidth(*text_, piece);
            lineWidth += width;
            // At a width of 100, pieces of 40, 40 and 30 reach 110, so the third starts a new line
            // at 30.
            if (lineWidth > width_) {
                out += '\n';
                lineWidth = width;
            }
        }
        out += piece;
    }
    return out;
}

void AutoLineFeedForUITextEx::forceSetFormatedText(const std::string& msg) {
    if (!text_) {
        preText_ = msg;
        return;
    }
    // The result is kept to tell this change from somebody else's.
    formatedText_ = getFormatedText(msg);
    text_->setText(*formatedText_);
}

void AutoLineFeedForUITextEx::started() {
    text_ = get<UITextEx>();
    width_ = text_->rectTransform()->sizeDelta().x;
}

void AutoLineFeedForUITextEx::eachUpdate() {
    // At first there is no result, which differs from any text, so text already there is formatted
    // too.
    if (preText_)
        forceSetFormatedText(*std::exchange(preText_, std::nullopt));
    else if (formatedText_ != text_->text())
        forceSetFormatedText(text_->text());
}

}
