/*
 * Turns numbers and colours into display text and strips line breaks. Conversion to full width
 * goes through UTF-16, where each digit or comma is a single unit.
 */
#include "core/StringUtil.h"
#include "base/Format.h"
#include "base/Text.h"
#include "engine/Math.h"

std::string StringUtil::toZenkakuNumber(int number, int digit) {
    // 1234 with `digit` 0 becomes "1,234" first, and 7 with `digit` 3 becomes "007".
    return toZenkakuNumber(base::FormatArg(number).text(digit == 0 ? "N0" : "D" + std::to_string(digit)));
}

std::string StringUtil::toZenkakuNumber(std::string_view str) {
    std::u16string text = base::toUtf16(str);
    for (char16_t& ch : text) ch = getZenkakurChar(ch);
    return base::toUtf8(text);
}

char16_t StringUtil::getZenkakurChar(char16_t ch) {
    // Full-width forms lie 0xFEE0 above ASCII: '0' is 0x30 and becomes 0xFF10.
    return (ch >= u'0' && ch <= u'9') || ch == u',' ? char16_t(ch + 0xFEE0) : ch;
}

std::string StringUtil::getColorTag(const engine::Colour& color) {
    return base::format("RGBA({0},{1},{2},{3})", color.r, color.g, color.b, color.a);
}

std::string StringUtil::getPlusMinusNumber(int number) { return (number < 0 ? "" : "+") + std::to_string(number); }

std::string StringUtil::removeLineBreak(std::string_view str) {
    std::string text(str);
    std::erase_if(text, [](char c) { return c == '\r' || c == '\n'; });
    return text;
}
