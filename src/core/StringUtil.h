#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine {
struct Colour;
}

class StringUtil {
public:
    static bool isEmpty(const std::optional<std::string>& v) { return !v || v->empty(); }
    static bool isNotEmpty(const std::optional<std::string>& v) { return !isEmpty(v); }

    // Digits and commas in full width. With `digit` 0 the number is grouped by thousands, else it has leading zeros.
    static std::string toZenkakuNumber(int number, int digit);
    static std::string toZenkakuNumber(std::string_view str);
    static char16_t getZenkakurChar(char16_t ch);

    static std::string getColorTag(const engine::Colour& color); // "RGBA(1,0.5,0,1)"
    static std::string getPlusMinusNumber(int number);           // "+3", "+0", "-5"
    static std::string removeLineBreak(std::string_view str);

    // Whether a character of a story text is a control character.
    static constexpr bool isEscape(int code) { return code == 0 || (code >= 7 && code <= 13); }

    // For writers that put a separator behind every item.
    static void removeOverflowSplitCode(std::string& sb, char splitCode) {
        if (!sb.empty() && sb.back() == splitCode) sb.pop_back();
    }
};
