/*
 * Turns values into text under patterns and sets such texts into messages. formatList walks a
 * pattern and, for an item like "{1:D4}", asks the argument for its text in that form.
 * FormatArg::text answers texts and date-times first, brings numbers into a Decimal, then takes a
 * standard form (a letter with up to two digits) or hands the pattern to custom. That splits it
 * into sections, picks one by the number's sign, and lets Section count the placeholders before it
 * writes digits into them.
 */
#include "base/Format.h"
#include "base/DateTime.h"
#include "base/Text.h"
#include <cmath>

namespace base {
namespace {

// Goes from the right, so that an insertion doesn't shift the places still to come: "1234567" gets
// a comma at 4, then at 1, and becomes "1,234,567".
std::string grouped(std::string whole) {
    for (int at = static_cast<int>(whole.size()) - 3; at > 0; at -= 3) whole.insert(at, ",");
    return whole;
}

std::string fixed(Decimal d, int places, bool groups) {
    // Comes before the digits are read, as rounding can carry into the whole part: 9.996 with two
    // places is 10.00.
    d.round(places);
    std::string whole = d.whole(1);
    if (groups) whole = grouped(whole);
    return (d.negative ? "-" : "") + whole + (places > 0 ? "." + d.fraction(places) : "");
}

std::string hexadecimal(uint64_t value, int bytes, int width, bool capital) {
    // Cuts off the sign bits that a narrow negative integer got when it was widened: -1 of two
    // bytes is ffff. For 8 bytes the shift would be by 64, which is undefined.
    if (bytes < 8) value &= (uint64_t{1} << bytes * 8) - 1;
    std::string out;
    // Digits come lowest first and are turned round at the end, so padding is appended. The test
    // for an empty text gives 0 its one digit.
    for (; value || out.empty(); value >>= 4) out += (capital ? "0123456789ABCDEF" : "0123456789abcdef")[value & 15];
    if (static_cast<int>(out.size()) < width) out.append(width - out.size(), '0');
    return {out.rbegin(), out.rend()};
}

// What stands in a section of a pattern beside its digits: \x, 'text', "text" and all other characters.
size_t skipLiteral(std::string_view form, size_t at) {
    if (form[at] == '\\') return std::min(at + 2, form.size());
    if (form[at] == '\'' || form[at] == '"') return std::min(form.find(form[at], at + 1), form.size() - 1) + 1;
    return at;
}

// A ";" inside a literal doesn't divide. Even an empty form gives one section, so custom can rely
// on the first.
std::vector<std::string_view> sections(std::string_view form) {
    std::vector<std::string_view> out;
    size_t begin = 0;
    for (size_t at = 0; at < form.size();) {
        size_t behind = skipLiteral(form, at);
        if (behind == at && form[at] == ';') {
            out.push_back(form.substr(begin, at - begin));
            begin = at + 1;
        }
        // Without a literal, behind equals at, and this still moves on by one.
        at = std::max(behind, at + 1);
    }
    out.push_back(form.substr(begin));
    return out;
}

// What a section asks for: "#,0.0#" has digits 2, leastDigits 1, places 2, leastPlaces 1, and
// groups.
struct Section {
    int digits = 0, leastDigits = 0; // before the point
    int places = 0, leastPlaces = 0; // behind it
    bool groups = false;

    explicit Section(std::string_view form) {
        bool behindPoint = false;
        for (size_t at = 0; at < form.size();) {
            size_t behind = skipLiteral(form, at);
            char c = behind == at ? form[at] : 0;
            if (c == '0' || c == '#') {
                if (behindPoint) {
                    ++places;
                    if (c == '0') leastPlaces = places;
                } else {
                    ++digits;
                    // After the first 0 a # counts too: "0#" wants two digits.
                    if (c == '0' || leastDigits) ++leastDigits;
                }
            } else if (c == '.') {
                behindPoint = true;
            } else if (c == ',' && digits && !behindPoint) {
                groups = true;
            }
            at = std::max(behind, at + 1);
        }
    }

    std::string write(std::string_view form, const Decimal& d) const {
        std::string whole = d.whole(leastDigits), fraction = d.fraction(places), out;
        while (static_cast<int>(fraction.size()) > leastPlaces && fraction.back() == '0') fraction.pop_back();
        int left = std::max(digits, static_cast<int>(whole.size())); // digits that still have a place before the point
        int given = 0;
        bool behindPoint = false;
        auto put = [&] {
            // Below zero while the pattern has more places than the number has digits; then
            // neither digit nor comma is written.
            int at = static_cast<int>(whole.size()) - left--;
            if (at < 0) return;
            out += whole[at];
            if (groups && left && left % 3 == 0) out += ',';
        };
        for (size_t at = 0; at < form.size();) {
            size_t behind = skipLiteral(form, at);
            if (behind != at) {
                bool quoted = form[at] != '\\';
                // A lone mark at the end of the form has nothing behind it; without the test the
                // length below would wrap round.
                size_t end = quoted && behind - at > 1 ? behind - 1 : behind;
                out += form.substr(at + 1, end - at - 1);
                at = behind;
                continue;
            }
            char c = form[at++];
            if (c == '0' || c == '#') {
                if (!behindPoint) {
                    // Digits in excess of the placeholders come out at the first one: "#,0" with
                    // 1234567 writes "1,234,5" here, and the two placeholders add "67".
                    if (given++ == 0) {
                        while (left > digits) put();
                    }
                    put();
                } else if (given < static_cast<int>(fraction.size())) {
                    out += fraction[given++];
                }
            } else if (c == '.') {
                if (!behindPoint && !fraction.empty()) out += '.';
                // From here on, given is the index into fraction.
                if (!behindPoint) given = 0;
                behindPoint = true;
            } else if (c != ',') {
                out += c;
            }
        }
        return out;
    }
};

std::string custom(Decimal d, std::string_view form) {
    auto all = sections(form);
    size_t zero = all.size() > 2 && !all[2].empty() ? 2 : 0;
    // A missing or empty section leaves its numbers to the first one.
    size_t use = d.digits.empty() ? zero : d.negative && all.size() > 1 && !all[1].empty() ? 1 : 0;
    Decimal rounded = d;
    rounded.round(Section(all[use]).places);
    // A number can vanish in rounding: -0.3 under "0;(0);none" starts with the second section,
    // rounds to zero and is written by the third.
    if (rounded.digits.empty()) use = zero;
    // The second section brings its own sign: -5 is "(5)" under "0;(0)", but "-5" under "0".
    return (rounded.negative && use == 0 ? "-" : "") + Section(all[use]).write(all[use], rounded);
}

// "D4" and the like: a letter and up to two digits. -1 where no digits are given.
std::optional<int> standard(std::string_view form) {
    if (form.empty() || form.size() > 3 || !std::isalpha(static_cast<unsigned char>(form[0]))) return std::nullopt;
    int width = form.size() == 1 ? -1 : 0;
    for (char c : form.substr(1)) {
        if (!isDigit(c)) return std::nullopt;
        width = width * 10 + (c - '0');
    }
    return width;
}

}

std::string FormatArg::text(std::string_view form) const {
    if (auto text = std::get_if<std::string_view>(&value_)) return std::string(*text);
    if (auto time = std::get_if<const DateTime*>(&value_)) {
        return (*time)->text(form.empty() ? "yyyy/MM/dd HH:mm:ss" : form);
    }
    // Relies on the two integer types standing first in the variant.
    bool integer = value_.index() < 2;
    auto plain = [&] {
        return std::visit(
            [](auto value) -> std::string {
                if constexpr (std::is_arithmetic_v<decltype(value)>)
                    return toText(value);
                else
                    return {};
            },
            value_);
    };
    Decimal d;
    if (auto value = std::get_if<int64_t>(&value_)) d = Decimal::of(*value);
    if (auto value = std::get_if<uint64_t>(&value_)) d = Decimal::of(*value);
    if (auto value = std::get_if<float>(&value_)) {
        // Infinity and NaN have no digits for a Decimal, so they take the general form whatever
        // was asked.
        if (!std::isfinite(*value)) return plain();
        d = Decimal::of(*value);
    }
    if (auto value = std::get_if<double>(&value_)) {
        if (!std::isfinite(*value)) return plain();
        d = Decimal::of(*value, 15);
    }
    auto width = standard(form);
    // Must come before the next test: standard gives nothing for an empty form either, and custom
    // would take it for a pattern without placeholders.
    if (form.empty()) return plain();
    if (!width) return custom(d, form);
    switch (form[0]) {
    case 'D':
    case 'd':
        if (!integer) return plain();
        return (d.negative ? "-" : "") + d.whole(std::max(*width, 1));
    case 'X':
    case 'x': {
        if (!integer) return plain();
        auto bits = value_.index() == 0 ? static_cast<uint64_t>(std::get<int64_t>(value_)) : std::get<uint64_t>(value_);
        return hexadecimal(bits, width_, *width, form[0] == 'X');
    }
    case 'N':
    case 'n': return fixed(d, *width < 0 ? 2 : *width, true);
    case 'F':
    case 'f': return fixed(d, *width < 0 ? 2 : *width, false);
    default: return plain();
    }
}

std::string formatList(std::string_view pattern, std::initializer_list<FormatArg> args) {
    std::string out;
    size_t at = 0;
    // An item that is broken or names nothing gives false, and its text stays.
    auto item = [&] {
        size_t end = pattern.find('}', at);
        if (end == std::string_view::npos) return false;
        std::string_view inside = pattern.substr(at + 1, end - at - 1), form;
        // The form is cut off first, so that the comma in "{0:#,0}" isn't taken for a width.
        if (size_t colon = inside.find(':'); colon != std::string_view::npos) {
            form = inside.substr(colon + 1);
            inside = inside.substr(0, colon);
        }
        int width = 0;
        if (size_t comma = inside.find(','); comma != std::string_view::npos) {
            auto wanted = tryParse<int8_t>(inside.substr(comma + 1));
            if (!wanted) return false;
            width = *wanted;
            inside = inside.substr(0, comma);
        }
        auto index = tryParse<uint8_t>(inside);
        if (!index || *index >= args.size()) return false;
        std::string text = args.begin()[*index].text(form);
        // Counts UTF-16 units, not bytes. A positive width puts the blanks in front, a negative
        // one behind: "{0,6}" with 42 gets four blanks before it.
        int blanks = std::abs(width) - static_cast<int>(toUtf16(text).size());
        if (blanks > 0) text.insert(width > 0 ? 0 : text.size(), blanks, ' ');
        out += text;
        at = end + 1;
        return true;
    };
    while (at < pattern.size()) {
        char c = pattern[at];
        bool twice = at + 1 < pattern.size() && pattern[at + 1] == c;
        // Doubled braces are looked for before items, so "{{0}}" gives "{0}".
        if ((c == '{' || c == '}') && twice) {
            out += c;
            at += 2;
        } else if (c != '{' || !item()) {
            // A failed item has moved nothing, so just its brace is copied and the rest is read as
            // ordinary text.
            out += pattern[at++];
        }
    }
    return out;
}

}
