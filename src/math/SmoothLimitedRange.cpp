/*
 * Limits a value to a range with a soft edge: inside it passes unchanged, and beyond a limit the
 * excess is bent along a parabola and capped. The helper shown bends the excess and pulled undoes
 * it, and the scalar class applies them at either end. The vector class holds one scalar range for
 * each axis and sends each component through its own.
 */
#include "math/SmoothLimitedRange.h"

namespace PMath {
namespace {

// The part of a pull `d` beyond a limit that is shown: slope 1 at the limit, flat where it reaches the margin.
template <typename T>
T shown(T d, T margin) {
    using O = NumericalOperators<T>;
    // The curve x - x * x / (4 * margin) is level at twice the margin and would fall after it,
    // hence the cap. In floating point a margin of 10 turns a pull of 10 into 7.5, and one of 20
    // or more into 10.
    T most = O::Mult(O::CreateFromInt(2), margin);
    T x = O::CompareTo(d, most) < 0 ? d : most;
    return O::Minus(x, O::Mult(x, O::Div(x, O::Mult(O::CreateFromInt(4), margin))));
}

// Solves the curve of shown for the pull, 2 * (margin - sqrt(margin * (margin - d))). In floating
// point, margin 10 and d 7.5 make rest 25, and the result is 10.
template <typename T>
T pulled(T d, T margin) {
    using O = NumericalOperators<T>;
    T rest = O::Mult(margin, O::Minus(margin, d));
    // From the full margin on, rest is 0 or less. The pull is then twice the margin, and no root
    // of a negative number is taken.
    T c = O::CompareTo(rest, O::CreateFromInt(0)) < 1 ? margin : O::Minus(margin, O::Sqrt(rest));
    return O::Mult(O::CreateFromInt(2), c);
}

}

template <typename T>
std::unique_ptr<SmoothLimitedRange<T>> SmoothLimitedRange<T>::create(T rangeBottom, T rangeTop, T overLimitMarginBottom,
                                                                     T overLimitMarginTop) {
    auto make = [&]<class Range>() {
        return std::make_unique<Range>(rangeBottom, rangeTop, overLimitMarginBottom, overLimitMarginTop);
    };
    if constexpr (std::same_as<T, engine::Vector2>)
        return make.template operator()<SmoothLimitedRangeVector2>();
    else if constexpr (std::same_as<T, engine::Vector3>)
        return make.template operator()<SmoothLimitedRangeVector3>();
    else
        return make.template operator()<SmoothLimitedRangeScalar<T>>();
}

template <typename T>
bool SmoothLimitedRangeScalar<T>::isInside(T value) const {
    using O = NumericalOperators<T>;
    return O::CompareTo(value, rangeBottom_) >= 0 && O::CompareTo(value, rangeTop_) < 1;
}

template <typename T>
T SmoothLimitedRangeScalar<T>::transUnLimitedToLimited(T src) const {
    using O = NumericalOperators<T>;
    T none = O::CreateFromInt(0);
    if (O::CompareTo(src, rangeBottom_) < 0) {
        // A margin of 0 or less makes a hard stop and keeps shown from dividing by 0.
        if (O::CompareTo(overLimitMarginBottom_, none) < 1) return rangeBottom_;
        return O::Minus(rangeBottom_, shown(O::Minus(rangeBottom_, src), overLimitMarginBottom_));
    }
    if (O::CompareTo(src, rangeTop_) < 1) return src;
    if (O::CompareTo(overLimitMarginTop_, none) < 1) return rangeTop_;
    // In a float range of 0 to 100 with margins of 10, 110 gives 107.5 and 500 gives 110.
    return O::Add(rangeTop_, shown(O::Minus(src, rangeTop_), overLimitMarginTop_));
}

template <typename T>
T SmoothLimitedRangeScalar<T>::transLimitedToUnLimited(T src) const {
    using O = NumericalOperators<T>;
    T none = O::CreateFromInt(0);
    if (O::CompareTo(src, rangeBottom_) < 0) {
        if (O::CompareTo(overLimitMarginBottom_, none) < 1) return rangeBottom_;
        return O::Minus(rangeBottom_, pulled(O::Minus(rangeBottom_, src), overLimitMarginBottom_));
    }
    if (O::CompareTo(src, rangeTop_) < 1) return src;
    if (O::CompareTo(overLimitMarginTop_, none) < 1) return rangeTop_;
    // In the same float range 107.5 goes back to 110, but 110 and more give 120, so a pull beyond
    // twice the margin isn't recovered.
    return O::Add(rangeTop_, pulled(O::Minus(src, rangeTop_), overLimitMarginTop_));
}

template <typename V, int N>
SmoothLimitedRangeVector<V, N>::SmoothLimitedRangeVector(V rangeBottom, V rangeTop, V overLimitMarginBottom,
                                                         V overLimitMarginTop) {
    for (int i = 0; i < N; ++i) {
        // Axis i serves component i, which the loops below rely on.
        axes_.emplace_back(rangeBottom[i], rangeTop[i], overLimitMarginBottom[i], overLimitMarginTop[i]);
    }
}

// Writes a getter and a setter that share one name and pass each component to the scalar method of
// that name.
#define EACH_AXIS(name)                                                                                                \
    template <typename V, int N>                                                                                       \
    V SmoothLimitedRangeVector<V, N>::name() const {                                                                   \
        V out;                                                                                                         \
        for (int i = 0; i < N; ++i) out[i] = axes_[i].name();                                                          \
        return out;                                                                                                    \
    }                                                                                                                  \
    template <typename V, int N>                                                                                       \
    void SmoothLimitedRangeVector<V, N>::name(V value) {                                                               \
        for (int i = 0; i < N; ++i) axes_[i].name(value[i]);                                                           \
    }
EACH_AXIS(RangeBottom)
EACH_AXIS(RangeTop)
EACH_AXIS(OverLimitMarginBottom)
EACH_AXIS(OverLimitMarginTop)
#undef EACH_AXIS

template <typename V, int N>
bool SmoothLimitedRangeVector<V, N>::isInside(V value) const {
    for (int i = 0; i < N; ++i) {
        if (!axes_[i].isInside(value[i])) return false;
    }
    return true;
}

template <typename V, int N>
V SmoothLimitedRangeVector<V, N>::transUnLimitedToLimited(V src) const {
    // The axes don't influence each other, and src is a copy, so it can be overwritten in place.
    for (int i = 0; i < N; ++i) src[i] = axes_[i].transUnLimitedToLimited(src[i]);
    return src;
}

template <typename V, int N>
V SmoothLimitedRangeVector<V, N>::transLimitedToUnLimited(V src) const {
    for (int i = 0; i < N; ++i) src[i] = axes_[i].transLimitedToUnLimited(src[i]);
    return src;
}

// These templates are defined in a .cpp, so other files can link only the types listed. A new
// scalar type needs a line for SmoothLimitedRange and one for SmoothLimitedRangeScalar.
template class SmoothLimitedRange<int32_t>;
template class SmoothLimitedRange<float>;
template class SmoothLimitedRange<double>;
template class SmoothLimitedRange<engine::Vector2>;
template class SmoothLimitedRange<engine::Vector3>;
template class SmoothLimitedRangeScalar<int32_t>;
template class SmoothLimitedRangeScalar<float>;
template class SmoothLimitedRangeScalar<double>;
template class SmoothLimitedRangeVector<engine::Vector2, 2>;
template class SmoothLimitedRangeVector<engine::Vector3, 3>;

}
