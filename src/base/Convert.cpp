/*
 * Reads numbers from text and writes them as text, independent of the current locale. Integers and
 * floats have separate readers that report an Outcome, which parse turns into an exception and
 * tryParse into an empty optional. Floats are written by way of Decimal, whose digits and point
 * `general` joins in plain or exponent form. Decimal can also be rounded and asked for its whole
 * and fraction parts.
 */
#include "base/Convert.h"
#include "base/Text.h"
#include <charconv>
#include <clocale>
#include <cmath>
#include <cstdlib>
#include <locale.h>

namespace base {
namespace {

enum class Outcome { Good, Format, Overflow };

template <typename T>
Outcome readInteger(std::string_view text, T& out) {
    text = trimmed(text);
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    if (text.empty()) return Outcome::Format;
    for (char c : text) {
        if (!isDigit(c)) return Outcome::Format;
    }
    uint64_t size = 0;
    // Only digits are left by now, so the one possible failure is a number beyond 64 bits.
    if (std::from_chars(text.data(), text.data() + text.size(), size).ec != std::errc()) return Outcome::Overflow;
    uint64_t limit = static_cast<uint64_t>(std::numeric_limits<T>::max());
    // A signed type reaches one further below zero: for int8_t, -128 has size 128 and the limit is
    // 127 + 1. An unsigned type takes no negative but -0.
    if (negative) limit = std::is_signed_v<T> ? limit + 1 : 0;
    if (size > limit) return Outcome::Overflow;
    // Negating in unsigned arithmetic avoids signed overflow: 0 - 128 has the low byte 0x80, which
    // is -128 as int8_t.
    out = static_cast<T>(negative ? 0 - size : size);
    return Outcome::Good;
}

template <typename T>
Outcome readFloat(std::string_view text, T& out) {
    text = trimmed(text);
    if (text == "NaN") return out = std::numeric_limits<T>::quiet_NaN(), Outcome::Good;
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    if (text == "Infinity") {
        out = negative ? -std::numeric_limits<T>::infinity() : std::numeric_limits<T>::infinity();
        return Outcome::Good;
    }
    std::string plain;
    size_t at = 0;
    bool digits = false;
    // Commas are dropped wherever they follow a digit, whatever the grouping: "1,0,0" reads as
    // 100, while ",5" is refused.
    for (; at < text.size() && (isDigit(text[at]) || (text[at] == ',' && digits)); ++at) {
        if (text[at] != ',') plain += text[at], digits = true;
    }
    if (at < text.size() && text[at] == '.') {
        plain += text[at++];
        for (; at < text.size() && isDigit(text[at]); ++at) plain += text[at], digits = true;
    }
    // "5." and ".5" both have a digit and pass; "." alone doesn't.
    if (!digits) return Outcome::Format;
    if (at < text.size() && (text[at] == 'e' || text[at] == 'E')) {
        plain += text[at++];
        if (at < text.size() && (text[at] == '+' || text[at] == '-')) plain += text[at++];
        if (at == text.size()) return Outcome::Format;
        for (; at < text.size() && isDigit(text[at]); ++at) plain += text[at];
    }
    if (at != text.size()) return Outcome::Format;

    T value = 0;
    // from_chars reports too large and too small alike and leaves the value alone. The second
    // reading tells them apart: 1e400 is an overflow, 1e-400 becomes 0.
    if (std::from_chars(plain.data(), plain.data() + plain.size(), value).ec != std::errc()) {
        static const locale_t none = newlocale(LC_ALL_MASK, "C", nullptr);
        double wide = strtod_l(plain.c_str(), nullptr, none); // tells too large from too small
        if (std::abs(wide) > static_cast<double>(std::numeric_limits<T>::max())) return Outcome::Overflow;
        value = static_cast<T>(wide);
    }
    out = negative ? -value : value;
    return Outcome::Good;
}

template <typename T>
Outcome read(std::string_view text, T& out) {
    if constexpr (std::is_floating_point_v<T>)
        return readFloat(text, out);
    else
        return readInteger(text, out);
}

std::string general(Decimal d, int digits) {
    if (d.digits.empty()) return "0";
    std::string out = d.negative ? "-" : "";
    int exponent = d.point - 1;
    // With 15 digits, 1E+15 has exponent 15 and takes this form; 0.0001 has -4 and stays plain,
    // while 0.00001 becomes 1E-05.
    if (exponent >= digits || exponent <= -5) {
        out += d.digits[0];
        if (d.digits.size() > 1) out += "." + d.digits.substr(1);
        std::string size = std::to_string(std::abs(exponent));
        return out + (exponent < 0 ? "E-" : "E+") + (size.size() < 2 ? "0" : "") + size;
    }
    out += d.whole(1);
    int places = static_cast<int>(d.digits.size()) - d.point;
    return places > 0 ? out + "." + d.fraction(places) : out;
}

std::string floatText(double value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    return general(Decimal::of(value, digits), digits);
}

void dropZeros(std::string& digits) {
    while (!digits.empty() && digits.back() == '0') digits.pop_back();
}

}

double roundHalfToEven(double value) {
    double below = std::floor(value);
    double rest = value - below;
    if (rest < 0.5) return below;
    if (rest > 0.5) return below + 1;
    // 2.5 gives 2 and 3.5 gives 4. For -2.5 the floor is -3, which is odd, so the result is -2.
    return std::fmod(below, 2) == 0 ? below : below + 1;
}

template <typename T>
    requires std::is_arithmetic_v<T>
T parse(std::string_view text) {
    T value{};
    switch (read(text, value)) {
    case Outcome::Format: throw NumberFormatError();
    case Outcome::Overflow: throw NumberOverflow();
    case Outcome::Good: break;
    }
    return value;
}

template <typename T>
    requires std::is_arithmetic_v<T>
std::optional<T> tryParse(std::string_view text) {
    T value{};
    if (read(text, value) != Outcome::Good) return std::nullopt;
    return value;
}

// The template bodies are in this source file alone, so each type that callers use has to be
// instantiated here.
#define PARSE(T)                                                                                                       \
    template T parse<T>(std::string_view);                                                                             \
    template std::optional<T> tryParse<T>(std::string_view);
PARSE(int8_t)
PARSE(int16_t)
PARSE(int32_t)
PARSE(int64_t)
PARSE(uint8_t)
PARSE(uint16_t)
PARSE(uint32_t)
PARSE(uint64_t)
PARSE(float)
PARSE(double)
#undef PARSE

std::string toText(int64_t value) { return std::to_string(value); }
std::string toText(uint64_t value) { return std::to_string(value); }
std::string toText(double value) { return floatText(value, 15); }
std::string toText(float value) { return floatText(static_cast<double>(value), 7); }

Decimal Decimal::of(double value, int digits) {
    Decimal d;
    if (value == 0) return d;
    char text[64]; // d.ddde±dd
    // One digit stands before the point, so `digits - 1` behind it makes `digits` in all.
    auto end = std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific, digits - 1).ptr;
    std::string_view all(text, end - text);
    size_t e = all.find('e');
    for (char c : all.substr(0, e)) {
        if (c != '.') d.digits += c;
    }
    // The digits here start behind the point, hence the 1: 1500 is written 1.5e+03 and becomes
    // "15" with point 4.
    d.point = 1 + tryParse<int>(all.substr(e + 1)).value_or(0);
    d.negative = value < 0;
    dropZeros(d.digits);
    return d;
}

Decimal Decimal::of(uint64_t value) {
    Decimal d;
    if (value == 0) return d;
    d.digits = std::to_string(value);
    d.point = static_cast<int>(d.digits.size());
    dropZeros(d.digits);
    return d;
}

Decimal Decimal::of(int64_t value) {
    // Negating as unsigned also works for the smallest int64_t, which has no positive counterpart.
    Decimal d = of(value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value));
    d.negative = value < 0;
    return d;
}

void Decimal::round(int places) {
    // The index of the first digit to drop: 2.675 is "2675" with point 1, so two places keep 3,
    // and the '5' there rounds up to "268".
    int keep = point + places;
    if (keep >= static_cast<int>(digits.size())) return;
    bool up = keep >= 0 && digits[keep] >= '5';
    digits.resize(std::max(keep, 0));
    if (up) {
        int i = keep - 1;
        while (i >= 0 && digits[i] == '9') digits[i--] = '0';
        if (i >= 0) {
            ++digits[i];
        } else {
            // Every kept digit was a 9, or none was kept: 9.99 to one place turns "99" into "100"
            // and the point into 2, which is 10.
            digits.insert(0, "1");
            ++point;
        }
    }
    dropZeros(digits);
    // What rounds to nothing becomes plain zero and loses its minus sign too.
    if (digits.empty()) *this = {};
}

std::string Decimal::whole(int width) const {
    std::string out = point > 0 ? digits.substr(0, point) : "";
    // Dropped zeros come back here: "12" with point 4 is 1200.
    if (point > static_cast<int>(out.size())) out.append(point - out.size(), '0');
    if (width > static_cast<int>(out.size())) out.insert(0, width - out.size(), '0');
    return out;
}

std::string Decimal::fraction(int places) const {
    // Zeros between the point and the first digit: 0.05 is "5" with point -1, so one zero goes in
    // front. Surplus digits are cut, not rounded; call round first where that matters.
    std::string out(std::clamp(-point, 0, places), '0');
    if (static_cast<int>(digits.size()) > point) out += digits.substr(std::max(point, 0));
    out.resize(places, '0');
    return out;
}

}
