/*
 * Cuts the text of a script into words for a parser that takes them one after another. The
 * constructor has a Scanner read the whole text at once, so the Lexer afterwards only moves along
 * a finished list. That list ends with END_OF_INPUT, or with BROKEN_OFF if a string, a message or
 * a closing comment runs into the end of the text. The line number is carried from one Lexer to
 * the next through line_g, so their order matters.
 */
#include "scenario/legacy/Lexer.h"
#include "base/Text.h"
#include <optional>

namespace Script {

namespace {
using Char = char16_t;
bool isBlank(Char c) { return c == ' ' || c == '\t'; }
bool isDigit(Char c) { return c >= '0' && c <= '9'; }
bool isLetter(Char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_'; }
}

class Lexer::Scanner {
public:
    Scanner(std::u16string text, int line) : text_(std::move(text)), line_(line) {}

    std::vector<Word> words() {
        for (;;) {
            Word word = next();
            // Set after the word has been read, so a line break bears the number of the line that
            // follows it, and a message that of its last line. The end of input gets 1, which
            // makes the next Lexer count from the start again.
            word.line = word.code == END_OF_INPUT ? 1 : line_;
            words_.push_back(std::move(word));
            if (words_.back().code == END_OF_INPUT || words_.back().code == BROKEN_OFF) return std::move(words_);
        }
    }

private:
    // Gives 0 beyond the end, so looking ahead needs no check of the length.
    Char at(size_t offset = 0) const { return at_ + offset < text_.size() ? text_[at_ + offset] : Char(0); }
    bool isOver() const { return at_ >= text_.size(); }
    std::string take(size_t count) {
        const std::string taken = base::toUtf8(text_.substr(at_, count));
        at_ += count;
        return taken;
    }
    // Returns 1 for "\n", 2 for "\r\n" and 0 for anything else, also for a lone "\r".
    size_t lineEnd() const { return at() == '\n' ? 1 : at() == '\r' && at(1) == '\n' ? 2 : 0; }

    // "[ a b ]": how long, or nothing.
    size_t bracketWord() const {
        // Accepts only names parted by blanks: "[ab cd]" gives 7, while "[ ]", "[a,b]" and "[a 1]"
        // give 0. Nothing is consumed; the caller takes the length.
        if (at() != '[') return 0;
        size_t i = 1;
        bool hasWord = false;
        for (;;) {
            const size_t blanks = i;
            while (isBlank(at(i))) ++i;
            if (at(i) == ']') return hasWord ? i + 1 : 0;
            // A second word without a blank before it can't be part of the group, and neither can
            // anything that doesn't start with a letter.
            if (!isLetter(at(i)) || (hasWord && i == blanks)) return 0;
            while (isLetter(at(i)) || isDigit(at(i))) ++i;
            hasWord = true;
        }
    }

    Word next() {
        while (!isOver()) {
            if (isBlank(at())) {
                ++at_;
            } else if (const size_t end = lineEnd()) {
                at_ += end;
                ++line_;
                return {'\n', ""};
            } else if (at() == '/' && at(1) == '/') {
                while (!isOver() && !lineEnd()) ++at_;
                // A comment needs a line break after it; one that reaches the end of the text
                // counts as broken off.
                if (isOver()) return {BROKEN_OFF, ""};
            } else if (at() == '"') {
                ++at_;
                return string();
            } else if (at() == '{') {
                ++at_;
                return message();
            } else if (const auto word = plain()) {
                return *word;
            } else {
                ++at_; // nobody knows this character
            }
        }
        return {END_OF_INPUT, ""};
    }

    std::optional<Word> plain() {
        // Tried before the single characters, so "[ab cd]" becomes one identifier with its
        // brackets, whereas "[1]" falls apart into three words.
        if (const size_t length = bracketWord()) return Word{IDENTIFIER, take(length)};
        if (isLetter(at())) return word();
        if (isDigit(at())) return number();
        static constexpr struct {
            char first, second;
            int code;
        } pairs[] = {{'|', '|', LOGOR}, {'&', '&', LOGAND}, {'=', '=', EQ},
                     {'!', '=', NE},    {'>', '=', GE},     {'<', '=', LE}};
        // Pairs come before single characters, or ">=" would be read as ">" and "=".
        for (const auto& pair : pairs)
            if (at() == Char(pair.first) && at(1) == Char(pair.second)) {
                at_ += 2;
                return Word{pair.code, ""};
            }
        if (at() == ':') return Word{NAMESPACE, take(1)};
        // The range is checked before the cast to char, which could otherwise turn U+0128 into
        // "(". These words use the character itself as their code.
        if (at() < 0x80 && std::string_view("%()*+,-./<=>[]&|").find(char(at())) != std::string_view::npos) {
            const int code = at();
            return Word{code, take(1)};
        }
        return {};
    }

    Word word() {
        size_t length = 1;
        while (isLetter(at(length)) || isDigit(at(length))) ++length;
        const std::string text = take(length);
        static constexpr std::pair<const char*, int> keywords[] = {
            {"if", IF},         {"else", ELSE},          {"goto", GOTO},
            {"gosub", GOSUB},   {"return", RETURN},      {"exitsub", EXITSUB},
            {"import", IMPORT}, {"def", FUNCTION_START}, {"end", FUNCTION_END},
            {"true", BOOLEAN},  {"false", BOOLEAN}};
        // The whole word is compared, case included, so "iffy" and "IF" are identifiers.
        for (const auto& [keyword, code] : keywords)
            if (text == keyword) return {code, text};
        return {IDENTIFIER, text};
    }

    Word number() {
        size_t length = 1;
        // A leading 0 stands alone: "012" gives the integers 0 and 12.
        if (at() != '0')
            while (isDigit(at(length))) ++length;
        if (at(length) != '.') return {INTEGER, take(length)};
        do ++length;
        while (isDigit(at(length)));
        if (at(length) != 'f') return {NUMBER, take(length)};
        // The added 0 gives "1.f" a digit after the point: it becomes "1.0", and "1.5f" becomes
        // "1.50". The "f" itself is then stepped over.
        const std::string value = take(length) + "0";
        ++at_;
        return {FLOAT, value};
    }

    Word string() {
        // There are no escapes: a backslash is kept as it is, and the next quote ends the string.
        std::u16string value;
        while (!isOver() && at() != '"') {
            if (const size_t end = lineEnd())
                at_ += end; // doesn't count as a line
            else
                value += text_[at_++];
        }
        if (isOver()) return {BROKEN_OFF, ""};
        ++at_;
        return {STRING, base::toUtf8(value)};
    }

    bool isMessageText() const {
        const Char c = at();
        if (isOver()) return false;
        if (c == '\r') return at(1) == '\n';
        // Beyond ASCII everything counts as text except U+203E and the range from U+FF61 to
        // U+FF9F.
        if (c > 0x7f) return c != 0x203e && !(c >= 0xff61 && c <= 0xff9f);
        return isLetter(c) || isDigit(c) || isBlank(c) || c == '\n' ||
               (c && std::string_view("#$'?./&=!><%()*+,-@\\").find(char(c)) != std::string_view::npos);
    }

    Word message() {
        std::u16string value;
        while (!isOver() && at() != '}') {
            // A bracket group is rewritten with commas: "[ a b ]" becomes "[a,b]". Blanks next to
            // the brackets vanish, and a run of several gives one comma.
            if (const size_t length = bracketWord()) {
                bool isGap = false;
                for (size_t i = 0; i < length; ++i) {
                    const Char c = text_[at_ + i];
                    if (isBlank(c)) {
                        isGap = true;
                        continue;
                    }
                    // value can't be empty here, since the opening bracket has already been added
                    // before the first gap.
                    if (isGap && value.back() != '[' && c != ']') value += ',';
                    isGap = false;
                    value += c;
                }
                at_ += length;
                continue;
            }
            std::u16string piece;
            bool isText = false;
            for (; isMessageText(); ++at_) {
                // A line break isn't a blank, so empty lines are kept, while a run of only spaces
                // and tabs is dropped.
                isText |= !isBlank(at());
                // Unlike in a string, line breaks within a message do count.
                line_ += at() == '\n';
                if (at() == '\t')
                    piece += u"    ";
                else if (at() != '\r')
                    piece += at();
            }
            if (isText)
                value += piece;
            else if (piece.empty())
                ++at_; // can't be shown
        }
        if (isOver()) return {BROKEN_OFF, ""};
        ++at_;
        return {MESSAGE, base::toUtf8(value)};
    }

    std::u16string text_;
    size_t at_ = 0;
    int line_;
    std::vector<Word> words_;
};

Lexer::Lexer(const std::string& text) : words_(Scanner(base::toUtf16(text), line_g).words()) {}
// If the reader stopped before the end, the next Lexer goes on counting from the line of the word
// it stopped at.
Lexer::~Lexer() { line_g = word().line; }

Lexer::Word Lexer::take() {
    const Word word = this->word();
    // The last word is never passed, so taking more at the end gives END_OF_INPUT or BROKEN_OFF
    // again and again.
    if (at_ + 1 < words_.size()) ++at_;
    return word;
}

}
