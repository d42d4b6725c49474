#pragma once
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// Numbers that come from outside, and numbers as text. Nothing here looks at the locale.
namespace base {

// Towards zero; what doesn't fit becomes the nearest number that does, and not-a-number 0.
template <std::integral T, std::floating_point F>
constexpr T toInteger(F value) {
    if (value != value) return 0;
    if (value >= static_cast<F>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
    if (value <= static_cast<F>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
    return static_cast<T>(value);
}

// To the nearest, halves to the even neighbour; what doesn't fit as above.
double roundHalfToEven(double value);
template <std::integral T>
T toNearest(double value) {
    return toInteger<T>(roundHalfToEven(value));
}

// The low bits alone: 300 as a byte is 44, and -1 is 255.
template <std::integral T, std::integral From>
constexpr T lowBits(From value) {
    return static_cast<T>(value);
}

struct NumberFormatError : std::runtime_error {
    NumberFormatError() : std::runtime_error("The text is not a number of this form.") {}
};
struct NumberOverflow : std::runtime_error {
    NumberOverflow() : std::runtime_error("The number is too large or too small.") {}
};

// A whole text read as a number. Blanks around it and a sign are fine. An integer has digits alone ("1.5" and "1,000"
// are none); a float may have commas between its digits, a full stop, an exponent, or be NaN, Infinity or -Infinity.
template <typename T>
    requires std::is_arithmetic_v<T>
T parse(std::string_view text); // throws NumberFormatError or NumberOverflow
template <typename T>
    requires std::is_arithmetic_v<T>
std::optional<T> tryParse(std::string_view text);

// In general form: 0.1, -12, 1E+15. A double shows at most 15 digits, a float 7.
std::string toText(int64_t value);
std::string toText(uint64_t value);
std::string toText(double value);
std::string toText(float value);
template <std::integral T>
std::string toText(T value) {
    if constexpr (std::same_as<T, bool>)
        return value ? "True" : "False";
    else if constexpr (std::is_signed_v<T>)
        return toText(static_cast<int64_t>(value));
    else
        return toText(static_cast<uint64_t>(value));
}

// A number taken apart: 0.DIGITS × 10^point. Zero has no digits.
struct Decimal {
    std::string digits;
    int point = 0;
    bool negative = false;

    static Decimal of(double value, int digits); // of a finite number, rounded to so many digits
    static Decimal of(float value) { return of(static_cast<double>(value), 7); }
    static Decimal of(int64_t value);
    static Decimal of(uint64_t value);

    void round(int places);                 // halves away from zero, so that 2.675 to two places is 2.68
    std::string whole(int width) const;     // the digits before the point, with zeros in front up to `width`
    std::string fraction(int places) const; // exactly so many digits behind the point
};

}
