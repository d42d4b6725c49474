#pragma once
#include "engine/Math.h"
#include <concepts>

namespace PMath {

template <typename T>
concept Numerical = std::same_as<T, int32_t> || std::same_as<T, int64_t> || std::same_as<T, float> ||
                    std::same_as<T, double> || std::same_as<T, engine::Vector2> || std::same_as<T, engine::Vector3>;

// The arithmetic of a number type under names, for code that is written once for all of them. Whole numbers wrap; what
// has no result there is 0. Vectors go component by component.
template <typename T>
class NumericalOperators {
    static_assert(Numerical<T>, "定義されていない型です。定義を追加してください。");

public:
    static const NumericalOperators& Instance() {
        static const NumericalOperators instance_g;
        return instance_g;
    }

    static T CreateFromInt(int32_t a);
    static T CreateFromFloat(float a);
    static T CreateFromDouble(double a);
    static T SwitchSign(T a);
    static T Add(T a, T b);
    static T Minus(T a, T b);
    static T Mult(T a, T b);
    static T MultInt(T a, int32_t b);
    static T MultFloat(T a, float b);
    static T MultDouble(T a, double b);
    static T Div(T a, T b);
    static T DivInt(T a, int32_t b);
    static T DivFloat(T a, float b);
    static T DivDouble(T a, double b);
    static T Mod(T a, T b);
    static T ModInt(T a, int32_t b);
    static T ModFloat(T a, float b);
    static T ModDouble(T a, double b);
    static T Max(T a, T b);
    static T Min(T a, T b);
    static T Abs(T a); // the most negative whole number has none and throws base::NumberOverflow
    static T Sqrt(T a);
    static int32_t CompareTo(T a, T b); // the sign tells; for 32 bits it is the wrapping difference
};

using NumericalOperatorsInt = NumericalOperators<int32_t>;
using NumericalOperatorsLong = NumericalOperators<int64_t>;
using NumericalOperatorsFloat = NumericalOperators<float>;
using NumericalOperatorsDouble = NumericalOperators<double>;
using NumericalOperatorsVector2 = NumericalOperators<engine::Vector2>;
using NumericalOperatorsVector3 = NumericalOperators<engine::Vector3>;

extern template class NumericalOperators<int32_t>;
extern template class NumericalOperators<int64_t>;
extern template class NumericalOperators<float>;
extern template class NumericalOperators<double>;
extern template class NumericalOperators<engine::Vector2>;
extern template class NumericalOperators<engine::Vector3>;

}
