/*
 * Cuts the text of a script into tokens, one for each call of yylex. It skips blanks and lets
 * program choose by the first character; strings, messages and comments then have scanners of
 * their own. All of them move the same position, and a token's text reaches from its begin to that
 * position, so a token is made only after its last character has been passed. Unknown characters
 * leave a warning and scanning goes on, while a text that ends inside a comment, string or message
 * throws.
 */
#include "script/compiler/BCLexer.h"
#include "base/Convert.h"
#include "base/Text.h"
#include <stdexcept>

static bool isDigit(char16_t c) { return c >= u'0' && c <= u'9'; }
static bool isLetter(char16_t c) { return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || c == u'_'; }
static bool isBlank(char16_t c) { return c == u' ' || c == u'\t'; }

// What a message can't hold: control characters, some signs, and half-width kana.
static bool isForbidden(char16_t c) {
    // A carriage return counts as forbidden here, so message has to test for a whole newline
    // first.
    return (c < 0x20 && !isBlank(c) && c != u'\n') || c == 0x7F || c == 0x203E || (c >= 0xFF61 && c <= 0xFF9F) ||
           std::u16string_view(u";^`~]|:\"{[}").find(c) != std::u16string_view::npos;
}

BCLexer::BCLexer(std::string_view text) : text_(base::toUtf16(text)) {}

BCLexer::Token BCLexer::token(int code, size_t begin, std::optional<std::string> value) const {
    return {code, std::move(value), text_.substr(begin, at_ - begin), tokenLine_};
}

// Both lists grow together, so that a warning and its line have the same index.
void BCLexer::warn(const std::string& text) {
    warnings_.push_back("line: " + base::toText(line_) + text);
    warningLines_.push_back(line_);
}

// A carriage return counts only together with the line feed behind it.
bool BCLexer::isNewline(size_t at) const { return look(at) == u'\n' || (look(at) == u'\r' && look(at + 1) == u'\n'); }

BCLexer::Token BCLexer::yylex() {
    for (;;) {
        while (isBlank(look(at_))) ++at_;
        // Taken before the token is read, so a message over several lines, or a newline itself,
        // has the line on which it begins.
        tokenLine_ = line_;
        if (at_ == text_.size()) return token(EndOfText, at_);
        // Nothing comes back after a comment or an unknown character; the search then goes on
        // behind it.
        if (std::optional<Token> found = program()) return *found;
    }
}

// For "[ab cd]" at 0 the answer is 7. "[]", "[a,b]" and a list without its closing bracket give
// `at` back.
size_t BCLexer::nameList(size_t at) const {
    size_t to = at + 1;
    bool any = false;
    for (;; any = true) {
        while (isBlank(look(to))) ++to;
        if (!isLetter(look(to))) break;
        while (isLetter(look(to)) || isDigit(look(to))) ++to;
    }
    return any && look(to) == u']' ? to + 1 : at;
}

// --- the program

static int keyword(std::u16string_view name) {
    static constexpr std::pair<std::u16string_view, int> keywords[] = {
        {u"if", IF},     {u"elif", ELIF},     {u"else", ELSE},     {u"end", FUNCTION_END}, {u"func", FUNCTION_START},
        {u"goto", GOTO}, {u"jumpto", JUMPTO}, {u"return", RETURN}, {u"import", IMPORT},
    };
    for (auto& [text, code] : keywords) {
        if (text == name) return code;
    }
    return name == u"true" || name == u"false" ? BOOLEAN : IDENTIFIER;
}

std::optional<BCLexer::Token> BCLexer::program() {
    size_t begin = at_;
    char16_t c = text_[at_], next = look(at_ + 1);
    // Reads the position at the time of the call, so it is called only after the position has
    // moved.
    auto written = [&] { return base::toUtf8(std::u16string_view(text_).substr(begin, at_ - begin)); };

    if (isNewline(at_)) {
        at_ += newlineLength(at_);
        // The line moves on as soon as the newline is read. Whoever asks for Line() after this
        // token gets the next line.
        ++line_;
        lineStart_ = at_;
        return token(u'\n', begin);
    }
    if (isLetter(c)) {
        while (isLetter(look(at_)) || isDigit(look(at_))) ++at_;
        int code = keyword(std::u16string_view(text_).substr(begin, at_ - begin));
        if (code == IDENTIFIER || code == BOOLEAN) return token(code, begin, written());
        return token(code, begin);
    }
    if (isDigit(c)) {
        ++at_;
        while (c != u'0' && isDigit(look(at_))) ++at_; // a leading zero is a number of its own
        if (look(at_) != u'.') return token(INTEGER, begin, written());
        ++at_;
        while (isDigit(look(at_))) ++at_;
        std::string number = written();
        if (look(at_) != u'f') return token(NUMBER, begin, number);
        ++at_;
        // The added zero gives "1.f" a digit behind its point: the value becomes "1.0", and "1.5f"
        // becomes "1.50".
        return token(FLOAT, begin, number + "0");
    }
    // A list of names in brackets is one identifier. Any other "[" falls through to the single
    // signs below.
    if (size_t end = c == u'[' ? nameList(at_) : at_; end != at_) {
        at_ = end;
        return token(IDENTIFIER, begin, written());
    }
    static constexpr std::pair<std::u16string_view, int> pairs[] = {{u"||", LOGOR}, {u"&&", LOGAND}, {u"==", EQ},
                                                                    {u"!=", NE},    {u">=", GE},     {u"<=", LE}};
    // Pairs come before single signs; otherwise ">=" would be read as ">" and "=".
    for (auto& [text, code] : pairs) {
        if (text[0] != c || text[1] != next) continue;
        at_ += 2;
        return token(code, begin);
    }
    ++at_;
    if (c == u'/' && next == u'/') return skipComment(), std::nullopt;
    if (c == u'"') return string();
    if (c == u'{') return message();
    if (c == u':') return token(NAMESPACE, begin);
    if (std::u16string_view(u".]%()*+,-[/|&=><").find(c) != std::u16string_view::npos) return token(c, begin);
    // Takes the second half of a surrogate pair along, or it would give a warning of its own.
    if (c >= 0xD800 && c < 0xDC00 && at_ < text_.size()) ++at_; // the whole character
    warn(" : 識別子として認識できません。:" + (c == 0x3000 ? std::string("（全角スペース）") : written()));
    return std::nullopt;
}

static std::runtime_error endsInside(const char* what) {
    return std::runtime_error(std::string("the text ends inside a ") + what);
}

// Stops before the newline, so the parser still gets the token that ends the statement.
void BCLexer::skipComment() {
    while (at_ < text_.size() && !isNewline(at_)) ++at_;
    if (at_ == text_.size()) throw endsInside("comment");
}

BCLexer::Token BCLexer::string() {
    size_t begin = at_ - 1;
    std::u16string value;
    while (look(at_) != u'"') {
        // Past the end look gives a zero character, which isn't a quote, so the loop is still
        // entered and this test is reached.
        if (at_ == text_.size()) throw endsInside("string");
        if (isNewline(at_)) {
            warn(" :　文字列の途中での改行はできません。:\n");
            at_ += newlineLength(at_);
        } else {
            value += text_[at_++];
        }
    }
    ++at_;
    return token(STRING, begin, base::toUtf8(value));
}

// --- lines that somebody says

// A group in brackets has commas between its names.
static std::u16string normalized(std::u16string_view group) {
    // "[a  b ]" becomes "[a,b]": the second blank finds a comma already there, and the comma from
    // the last blank is taken off at the end.
    std::u16string out = u"[";
    for (size_t i = 1; i + 1 < group.size(); ++i) {
        if (!isBlank(group[i])) {
            out += group[i];
        } else if (out.back() != u',' && out.back() != u'[') {
            out += u',';
        }
    }
    if (out.back() == u',') out.pop_back();
    return out + u']';
}

BCLexer::Token BCLexer::message() {
    size_t begin = at_ - 1;
    std::optional<std::u16string> value; // none, where nothing but blanks was written
    for (;;) {
        if (at_ == text_.size()) throw endsInside("message");
        if (text_[at_] == u'}') break;
        // Only a list of names may stand in brackets. Another "[" ends the run below and is warned
        // about.
        if (size_t end = text_[at_] == u'[' ? nameList(at_) : at_; end != at_) {
            value = value.value_or(u"") + normalized(std::u16string_view(text_).substr(at_, end - at_));
            at_ = end;
            continue;
        }
        std::u16string run;
        bool isAllBlank = true;
        size_t from = at_;
        // The newline is tested first, since its carriage return alone would be forbidden.
        while (at_ < text_.size() && (isNewline(at_) || !isForbidden(text_[at_]))) {
            char16_t c = text_[at_++];
            // A newline isn't a blank here, so "{  }" has no value, but an empty line does count
            // as text. A run of blanks between two groups is dropped.
            isAllBlank = isAllBlank && isBlank(c);
            if (c == u'\n') {
                ++line_;
                lineStart_ = at_;
            }
            if (c == u'\t')
                run += u"    ";
            else if (c != u'\r')
                run += c;
        }
        // No progress means a forbidden character. It is passed over here, or the loop would never
        // end.
        if (at_ == from) {
            char16_t c = text_[at_++];
            warn(" : 使用できない文字です。:" + base::toUtf8(std::u16string_view(&c, 1)));
        } else if (!isAllBlank) {
            value = value.value_or(u"") + run;
        }
    }
    ++at_;
    return token(MESSAGE, begin, value ? std::optional(base::toUtf8(*value)) : std::nullopt);
}
