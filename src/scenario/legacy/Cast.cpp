/*
 * Converts values of the first script language into one another and does its sums. operation picks
 * a common type from both operands through calcType, converts them to it and computes there, so
 * the result's type follows from the operands and not from the operator. auto_cast throws
 * CastError for a value with no form in the wanted type, whereas sums go through numeric_cast,
 * where such values count as 0.
 */
#include "scenario/legacy/Cast.h"
#include "base/Convert.h"
#include "base/Text.h"
#include <cmath>

namespace Script {

namespace {

// Only the word itself counts, in any case and with spaces around it: " TRUE " is true, "1" is
// false.
bool parseBool(const std::string& text) { return base::toLower(base::trimmed(text)) == "true"; }

template <class T>
std::string textOf(T number, int digits) {
    char buffer[40];
    // Seven digits for a float hide the noise of widening it to double: 0.1f prints as 0.1, where
    // 15 would give 0.100000001490116.
    std::snprintf(buffer, sizeof buffer, "%.*G", digits, double(number));
    return buffer;
}

[[noreturn]] void refuse(const char* wanted) { throw CastError(std::string("a value is no ") + wanted); }

template <class T>
T number(const Value& value, const char* wanted) {
    return std::visit(
        [&](const auto& v) -> T {
            using From = std::decay_t<decltype(v)>;
            if constexpr (std::is_same_v<From, std::string>) {
                // Text that doesn't parse counts as 0 and isn't refused.
                return base::tryParse<T>(v).value_or(0);
            } else if constexpr (std::is_floating_point_v<From> && std::is_integral_v<T>) {
                // Must come before the arithmetic branch, which would use a plain cast; that is
                // undefined for a float outside the integer's range.
                return base::toInteger<T>(v);
            } else if constexpr (std::is_arithmetic_v<From>) {
                return T(v);
            } else {
                refuse(wanted);
            }
        },
        static_cast<const Value::variant&>(value));
}

}

template <>
int32_t Cast::auto_cast(const Value& value) {
    return number<int32_t>(value, "number");
}
template <>
uint32_t Cast::auto_cast(const Value& value) {
    return number<uint32_t>(value, "number");
}
template <>
float Cast::auto_cast(const Value& value) {
    return number<float>(value, "number");
}
template <>
double Cast::auto_cast(const Value& value) {
    return number<double>(value, "number");
}
template <>
Value Cast::auto_cast(const Value& value) {
    return value;
}

template <>
bool Cast::auto_cast(const Value& value) {
    if (const auto* v = value.as<bool>()) return *v;
    if (const auto* v = value.as<int32_t>()) return *v != 0;
    if (const auto* v = value.as<uint32_t>()) return *v != 0;
    if (const auto* v = value.as<float>()) return std::abs(*v) < 1e-5f;
    if (const auto* v = value.as<double>()) return std::abs(*v) < 1e-5;
    if (const auto* v = value.as<std::string>()) return parseBool(*v);
    refuse("truth value");
}

template <>
std::string Cast::auto_cast(const Value& value) {
    // Nothing becomes an empty text here, though the number conversions refuse it.
    if (value.isAbsent()) return {};
    if (const auto* v = value.as<std::string>()) return *v;
    if (const auto* v = value.as<bool>()) return *v ? "True" : "False";
    if (const auto* v = value.as<int32_t>()) return std::to_string(*v);
    if (const auto* v = value.as<uint32_t>()) return std::to_string(*v);
    if (const auto* v = value.as<float>()) return textOf(*v, 7);
    if (const auto* v = value.as<double>()) return textOf(*v, 15);
    refuse("text");
}

// --- sums

Calc::TypeId Calc::calcType(const Value& left, const Value& right) {
    const auto isInteger = [](const Value& v) { return v.as<bool>() || v.as<int32_t>(); };
    // A double, a text or nothing on either side makes the sum a double: the text "2" plus 3 gives
    // 5.0. An integer and a float make a float.
    if (!(isInteger(left) || left.as<uint32_t>() || left.as<float>())) return TypeId::Number;
    if (!(isInteger(right) || right.as<float>())) return TypeId::Number;
    return left.as<float>() || right.as<float>() ? TypeId::Float : TypeId::Integer;
}

template <class T>
static Value calculate(Calc::OperationType type, const Value& left, const Value& right) {
    using Type = Calc::OperationType;
    const T b = Cast::numeric_cast<T>(right);
    // Checked before the left side is converted; division and remainder by zero give 0 of the
    // chosen type.
    if ((type == Type::Div || type == Type::Mod) && b == 0) return T(0);
    const T a = Cast::numeric_cast<T>(left);
    if constexpr (std::is_integral_v<T>) {
        const int64_t x = a, y = b; // sums wrap, and the lowest number can be divided by −1
        switch (type) {
        case Type::Add: return T(x + y);
        case Type::Sub: return T(x - y);
        case Type::Mul: return T(x * y);
        // Division drops the fraction towards zero: -7 / 2 gives -3, and -7 % 2 gives -1.
        case Type::Div: return T(x / y);
        case Type::Mod: return T(x % y);
        case Type::Neg: return T(-x);
        }
    } else {
        switch (type) {
        case Type::Add: return a + b;
        case Type::Sub: return a - b;
        case Type::Mul: return a * b;
        case Type::Div: return a / b;
        case Type::Mod: return std::fmod(a, b);
        case Type::Neg: return -a;
        }
    }
    return {};
}

Value Calc::operation(OperationType type, const Value& left, const Value& right) {
    switch (calcType(left, right)) {
    case TypeId::Integer: return calculate<int32_t>(type, left, right);
    case TypeId::Float: return calculate<float>(type, left, right);
    case TypeId::Number: return calculate<double>(type, left, right);
    }
    return {};
}

}
