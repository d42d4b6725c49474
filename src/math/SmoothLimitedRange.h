/*
 * Maps between where a pull would put a value and where it is shown. SmoothLimitedRange is the
 * interface; its calc turns a shown value into an unlimited one, adds the distance there and turns
 * the sum back. The scalar class holds the four numbers, the vector class one float range for each
 * axis. A changed limit counts from the next call on.
 */
#pragma once
#include "math/NumericalOperators.h"
#include <memory>

namespace PMath {

// Keeps a value between two limits with a rubber band behind each: the further it is pulled beyond a limit, the less it
// follows, until it stands at the limit plus that side's margin. An *unlimited* value is where the pull would put it, a
// *limited* one is what is shown. For int32_t, float, double, and for vectors axis by axis.
template <typename T>
class SmoothLimitedRange {
public:
    virtual ~SmoothLimitedRange() = default;

    virtual T RangeBottom() const = 0;
    virtual void RangeBottom(T value) = 0;
    virtual T RangeTop() const = 0;
    virtual void RangeTop(T value) = 0;
    virtual T OverLimitMarginBottom() const = 0;
    virtual void OverLimitMarginBottom(T value) = 0;
    virtual T OverLimitMarginTop() const = 0;
    virtual void OverLimitMarginTop(T value) = 0;
    virtual bool isInside(T value) const = 0;
    // calc runs both mappings even for a distance of zero, so the two must undo each other, or a
    // resting value would creep from frame to frame.
    virtual T transUnLimitedToLimited(T src) const = 0;
    virtual T transLimitedToUnLimited(T src) const = 0;

    // Moves a limited value by a free distance; tells whether it is inside then.
    bool calc(T limitedSrcValue, T unLimitedSrcValue, T& limitedDstValue) const {
        // The distance is added on the unlimited side, since beyond a limit the shown value
        // follows only in part. The sources come by value, so limitedDstValue may be the same
        // variable as limitedSrcValue; updateStatic passes pos for both.
        limitedDstValue =
            transUnLimitedToLimited(opr_g::Add(transLimitedToUnLimited(limitedSrcValue), unLimitedSrcValue));
        return isInside(limitedDstValue);
    }
    // A hard clamp without the band: in 0 to 10, 14 gives 10 and -3 gives 0. The bottom is applied
    // last, so it wins should it lie above the top.
    T getNearestInsideValue(T src) const { return opr_g::Max(RangeBottom(), opr_g::Min(src, RangeTop())); }

    static std::unique_ptr<SmoothLimitedRange> create(T rangeBottom, T rangeTop, T overLimitMarginBottom,
                                                      T overLimitMarginTop);

protected:
    using opr_g = NumericalOperators<T>;
};

// The setters store one number each and check nothing, so moving both limits can pass through a
// moment with the bottom above the top.
template <typename T>
class SmoothLimitedRangeScalar : public SmoothLimitedRange<T> {
public:
    SmoothLimitedRangeScalar(T rangeBottom, T rangeTop, T overLimitMarginBottom, T overLimitMarginTop)
        : rangeBottom_(rangeBottom),
          rangeTop_(rangeTop),
          overLimitMarginBottom_(overLimitMarginBottom),
          overLimitMarginTop_(overLimitMarginTop) {}

    T RangeBottom() const override { return rangeBottom_; }
    void RangeBottom(T value) override { rangeBottom_ = value; }
    T RangeTop() const override { return rangeTop_; }
    void RangeTop(T value) override { rangeTop_ = value; }
    T OverLimitMarginBottom() const override { return overLimitMarginBottom_; }
    void OverLimitMarginBottom(T value) override { overLimitMarginBottom_ = value; }
    T OverLimitMarginTop() const override { return overLimitMarginTop_; }
    void OverLimitMarginTop(T value) override { overLimitMarginTop_ = value; }
    bool isInside(T value) const override;
    T transUnLimitedToLimited(T src) const override;
    T transLimitedToUnLimited(T src) const override;

private:
    T rangeBottom_, rangeTop_, overLimitMarginBottom_, overLimitMarginTop_;
};

using SmoothLimitedRangeInt = SmoothLimitedRangeScalar<int32_t>;
using SmoothLimitedRangeFloat = SmoothLimitedRangeScalar<float>;
using SmoothLimitedRangeDouble = SmoothLimitedRangeScalar<double>;

// One range for each axis, which may be changed alone.
template <typename V, int N>
class SmoothLimitedRangeVector : public SmoothLimitedRange<V> {
public:
    SmoothLimitedRangeVector(V rangeBottom, V rangeTop, V overLimitMarginBottom, V overLimitMarginTop);

    SmoothLimitedRangeFloat& RangeX() { return axes_[0]; }
    SmoothLimitedRangeFloat& RangeY() { return axes_[1]; }
    // The constraint keeps this out of the two-axis class, which has no third axis, and the
    // explicit instantiation for N = 2 passes over it.
    SmoothLimitedRangeFloat& RangeZ()
        requires(N == 3)
    {
        return axes_[2];
    }
    // Not checked: i must be from 0 to N - 1. It gives the stored axis itself, so a limit set
    // through it lasts.
    SmoothLimitedRangeFloat& axis(int i) { return axes_[i]; }
    bool isInsideX(float value) const { return axes_[0].isInside(value); }
    bool isInsideY(float value) const { return axes_[1].isInside(value); }
    bool isInsideZ(float value) const
        requires(N == 3)
    {
        return axes_[2].isInside(value);
    }

    V RangeBottom() const override;
    void RangeBottom(V value) override;
    V RangeTop() const override;
    void RangeTop(V value) override;
    V OverLimitMarginBottom() const override;
    void OverLimitMarginBottom(V value) override;
    V OverLimitMarginTop() const override;
    void OverLimitMarginTop(V value) override;
    bool isInside(V value) const override;
    V transUnLimitedToLimited(V src) const override;
    V transLimitedToUnLimited(V src) const override;

private:
    std::vector<SmoothLimitedRangeFloat> axes_;
};

using SmoothLimitedRangeVector2 = SmoothLimitedRangeVector<engine::Vector2, 2>;
using SmoothLimitedRangeVector3 = SmoothLimitedRangeVector<engine::Vector3, 3>;

// These stop each including source from instantiating the classes itself; a further value type
// needs an explicit instantiation definition to go with its line here.
extern template class SmoothLimitedRange<int32_t>;
extern template class SmoothLimitedRange<float>;
extern template class SmoothLimitedRange<double>;
extern template class SmoothLimitedRange<engine::Vector2>;
extern template class SmoothLimitedRange<engine::Vector3>;
extern template class SmoothLimitedRangeScalar<int32_t>;
extern template class SmoothLimitedRangeScalar<float>;
extern template class SmoothLimitedRangeScalar<double>;
extern template class SmoothLimitedRangeVector<engine::Vector2, 2>;
extern template class SmoothLimitedRangeVector<engine::Vector3, 3>;

}
