/*
 * Carries out one named set of arithmetic for integers, floats, doubles and vectors. The small
 * overloads and templates at the top fix what happens to one number, each and eachBy spread them
 * over the components of a vector, and the class methods join the two. No state is kept, and the
 * choice between number and vector falls at compile time.
 */
#include "math/NumericalOperators.h"
#include "base/Convert.h"
#include <cmath>

namespace PMath {
namespace {

// What the operations do to one number. Vectors use those of a float for each component.

template <std::integral T>
T times(T a, std::floating_point auto b) {
    // The product is formed in the type of b and then cut: 7 times 0.5f is 3.5 and gives 3. With a
    // float b, an integer beyond 2^24 may already be rounded before the product.
    return base::toInteger<T>(static_cast<decltype(b)>(a) * b);
}
template <std::integral T>
T times(T a, std::integral auto b) {
    return a * static_cast<T>(b);
}
float times(float a, double b) { return static_cast<float>(static_cast<double>(a) * b); }
float times(float a, float b) { return a * b; }
float times(float a, int32_t b) { return a * static_cast<float>(b); }
double times(double a, auto b) { return a * static_cast<double>(b); }

// The processor stops at a division by 0, and of the smallest number by -1.
template <std::integral T>
T over(T a, std::integral auto b) {
    return b == 0 ? 0 : b == -1 ? -a : a / static_cast<T>(b);
}
template <std::integral T>
T over(T a, std::floating_point auto b) {
    return base::toInteger<T>(static_cast<decltype(b)>(a) / b);
}
float over(float a, double b) { return static_cast<float>(static_cast<double>(a) / b); }
float over(float a, float b) { return a / b; }
float over(float a, int32_t b) { return a / static_cast<float>(b); }
double over(double a, auto b) { return a / static_cast<double>(b); }

template <std::integral T>
T rest(T a, std::integral auto b) {
    // The remainder by -1 is 0 for every a, so nothing is lost by skipping the division. Otherwise
    // the sign follows a: -7 by 3 gives -1.
    return b == 0 || b == -1 ? 0 : a % static_cast<T>(b);
}
template <std::integral T>
T rest(T a, std::floating_point auto b) {
    return base::toInteger<T>(std::fmod(static_cast<decltype(b)>(a), b));
}
float rest(float a, double b) { return static_cast<float>(std::fmod(static_cast<double>(a), b)); }
float rest(float a, float b) { return std::fmod(a, b); }
float rest(float a, int32_t b) { return std::fmod(a, static_cast<float>(b)); }
double rest(double a, auto b) { return std::fmod(a, static_cast<double>(b)); }

template <typename T>
T larger(T a, T b) {
    // Only double passes on a NaN from either side. For float a comparison with NaN is false, so b
    // is returned: larger(NaN, 1) is 1, but larger(1, NaN) is NaN.
    if constexpr (std::same_as<T, double>) {
        if (a != a || b != b) return std::nan("");
    }
    return a > b ? a : b;
}
template <typename T>
T smaller(T a, T b) {
    if constexpr (std::same_as<T, double>) {
        if (a != a || b != b) return std::nan("");
    }
    return a < b ? a : b;
}

template <typename T>
T size(T a) {
    if constexpr (std::same_as<T, float>)
        return std::fabs(a);
    else if constexpr (std::integral<T>) {
        if (a == std::numeric_limits<T>::min()) throw base::NumberOverflow();
    }
    return a < 0 ? -a : a; // of the double -0 that is -0
}

template <typename T>
T root(T a) {
    // An integer root is cut to a whole number, 10 giving 3, and a negative integer gives 0. A
    // negative float or double gives NaN.
    if constexpr (std::integral<T>)
        return a < 0 ? 0 : base::toInteger<T>(std::sqrt(static_cast<double>(a)));
    else
        return std::sqrt(a);
}

template <typename T>
int32_t order(T a, T b) {
    // For int32_t the result is the difference, 7 against 3 giving 4, so callers may test only the
    // sign. For the other types a NaN on either side gives 1.
    if constexpr (std::same_as<T, int32_t>)
        return a - b;
    else
        return a == b ? 0 : a < b ? -1 : 1;
}

// 0 marks a plain number. The helpers below branch on it at compile time, so indexing is not
// compiled for one.
template <typename T>
constexpr int dimensions = std::same_as<T, engine::Vector2>   ? 2
                           : std::same_as<T, engine::Vector3> ? 3
                                                              : 0;

// Applies `f` to a number, or to each component together with the matching one of `b`.
template <typename T>
T each(auto f, T a) {
    if constexpr (dimensions<T> == 0)
        return f(a);
    else {
        for (int i = 0; i < dimensions<T>; ++i) a[i] = f(a[i]);
        return a;
    }
}
template <typename T>
T each(auto f, T a, T b) {
    if constexpr (dimensions<T> == 0)
        return f(a, b);
    else {
        for (int i = 0; i < dimensions<T>; ++i) a[i] = f(a[i], b[i]);
        return a;
    }
}
// A vector takes its other operand as a float.
template <typename T, typename S>
T eachBy(auto f, T a, S b) {
    // The cast selects the float overloads for vectors: a double factor is rounded before the
    // product, while a plain float is multiplied by it in double precision.
    if constexpr (dimensions<T> == 0)
        return f(a, b);
    else
        return each([&](float c) { return f(c, static_cast<float>(b)); }, a);
}

// A vector gets the same value in each component, and T{} only supplies something to walk over.
// From float or double to an integer the fraction goes: 2.9 gives 2.
template <typename T, typename From>
T made(From a) {
    if constexpr (dimensions<T> != 0)
        return each([&](float) { return static_cast<float>(a); }, T{});
    else if constexpr (std::integral<T> && std::floating_point<From>)
        return base::toInteger<T>(a);
    else
        return static_cast<T>(a);
}

// An overloaded name can't be passed as an argument, so a lambda wraps it and picks the overload
// at the call.
constexpr auto mult = [](auto a, auto b) { return times(a, b); };
constexpr auto div = [](auto a, auto b) { return over(a, b); };
constexpr auto mod = [](auto a, auto b) { return rest(a, b); };

}

template <typename T>
T NumericalOperators<T>::CreateFromInt(int32_t a) {
    return made<T>(a);
}
template <typename T>
T NumericalOperators<T>::CreateFromFloat(float a) {
    return made<T>(a);
}
template <typename T>
T NumericalOperators<T>::CreateFromDouble(double a) {
    return made<T>(a);
}
template <typename T>
T NumericalOperators<T>::SwitchSign(T a) {
    return -a;
}
template <typename T>
T NumericalOperators<T>::Add(T a, T b) {
    return a + b;
}
template <typename T>
T NumericalOperators<T>::Minus(T a, T b) {
    return a - b;
}
template <typename T>
T NumericalOperators<T>::Mult(T a, T b) {
    return a * b;
}
template <typename T>
T NumericalOperators<T>::MultInt(T a, int32_t b) {
    return eachBy(mult, a, b);
}
template <typename T>
T NumericalOperators<T>::MultFloat(T a, float b) {
    return eachBy(mult, a, b);
}
template <typename T>
T NumericalOperators<T>::MultDouble(T a, double b) {
    return eachBy(mult, a, b);
}
template <typename T>
T NumericalOperators<T>::Div(T a, T b) {
    // Goes through over instead of the plain operator, so that an integer division by 0 gives 0.
    return each(div, a, b);
}
template <typename T>
T NumericalOperators<T>::DivInt(T a, int32_t b) {
    return eachBy(div, a, b);
}
template <typename T>
T NumericalOperators<T>::DivFloat(T a, float b) {
    return eachBy(div, a, b);
}
template <typename T>
T NumericalOperators<T>::DivDouble(T a, double b) {
    return eachBy(div, a, b);
}
template <typename T>
T NumericalOperators<T>::Mod(T a, T b) {
    return each(mod, a, b);
}
template <typename T>
T NumericalOperators<T>::ModInt(T a, int32_t b) {
    return eachBy(mod, a, b);
}
template <typename T>
T NumericalOperators<T>::ModFloat(T a, float b) {
    return eachBy(mod, a, b);
}
template <typename T>
T NumericalOperators<T>::ModDouble(T a, double b) {
    return eachBy(mod, a, b);
}
template <typename T>
T NumericalOperators<T>::Max(T a, T b) {
    return each([](auto l, auto r) { return larger(l, r); }, a, b);
}
template <typename T>
T NumericalOperators<T>::Min(T a, T b) {
    return each([](auto l, auto r) { return smaller(l, r); }, a, b);
}
template <typename T>
T NumericalOperators<T>::Abs(T a) {
    return each([](auto c) { return size(c); }, a);
}
template <typename T>
T NumericalOperators<T>::Sqrt(T a) {
    return each([](auto c) { return root(c); }, a);
}
template <typename T>
int32_t NumericalOperators<T>::CompareTo(T a, T b) {
    if constexpr (dimensions<T> == 0)
        return order(a, b);
    else {
        // The first component that differs decides, from index 0 up: (1, 5) against (1, 3) gives
        // 1.
        for (int i = 0; i < dimensions<T>; ++i) {
            if (int32_t first = order(a[i], b[i])) return first;
        }
        return 0;
    }
}

// The bodies are templates in a .cpp, so a further type needs a line here as well as the extern
// line and the Numerical entry in the header.
template class NumericalOperators<int32_t>;
template class NumericalOperators<int64_t>;
template class NumericalOperators<float>;
template class NumericalOperators<double>;
template class NumericalOperators<engine::Vector2>;
template class NumericalOperators<engine::Vector3>;

}
