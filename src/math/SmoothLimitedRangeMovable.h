#pragma once
#include "math/SmoothLimitedRange.h"

namespace PMath {

// A value that a finger drags, that glides on when let go, and that eases back into its range when it was left outside.
// The mechanics of scrolling and of cameras with limits:
//
//     while dragged   range->update(deltaT, movement, false);
//     let go          range->Speed(averageSpeed);
//     afterwards      range->update(deltaT, {}, true);
template <typename T>
class SmoothLimitedRangeMovable {
public:
    virtual ~SmoothLimitedRangeMovable() = default;

    // `calcSpeed` false: a finger holds it; true: it glides and may snap back.
    virtual void update(float deltaT, T shiftPosValue, bool calcSpeed) = 0;
    virtual void resetSnapTweenElapsedTime() = 0;

    T Speed() const { return speed_; }
    void Speed(T value) {
        speed_ = value;
        resetSnapTweenElapsedTime();
    }
    SmoothLimitedRange<T>& Range() const { return *range_; }
    void Range(std::unique_ptr<SmoothLimitedRange<T>> range) { range_ = std::move(range); }
    bool IsInside() const { return isInside_; }

    static std::unique_ptr<SmoothLimitedRangeMovable> create(T rangeBottom, T rangeTop, T overLimitMarginBottom,
                                                             T overLimitMarginTop, float shiftSpeedHalfLife,
                                                             float clampSnapEaseTimeLength);

    T pos;                         // as shown; may be written to jump
    float shiftSpeedHalfLife;      // 0: it glides on for ever
    float clampSnapEaseTimeLength; // the longest that it takes back into the range

protected:
    SmoothLimitedRangeMovable(T rangeBottom, T rangeTop, T overLimitMarginBottom, T overLimitMarginTop,
                              float shiftSpeedHalfLife, float clampSnapEaseTimeLength)
        : pos(rangeBottom),
          shiftSpeedHalfLife(shiftSpeedHalfLife),
          clampSnapEaseTimeLength(clampSnapEaseTimeLength),
          range_(SmoothLimitedRange<T>::create(rangeBottom, rangeTop, overLimitMarginBottom, overLimitMarginTop)) {}

    std::unique_ptr<SmoothLimitedRange<T>> range_;
    bool isInside_ = true;
    T speed_{};
};

template <typename T>
class SmoothLimitedRangeMovableScalar : public SmoothLimitedRangeMovable<T> {
public:
    SmoothLimitedRangeMovableScalar(T rangeBottom, T rangeTop, T overLimitMarginBottom, T overLimitMarginTop,
                                    float shiftSpeedHalfLife, float clampSnapEaseTimeLength)
        : SmoothLimitedRangeMovable<T>(rangeBottom, rangeTop, overLimitMarginBottom, overLimitMarginTop,
                                       shiftSpeedHalfLife, clampSnapEaseTimeLength) {}
    void update(float deltaT, T shiftPosValue, bool calcSpeed) override;
    void resetSnapTweenElapsedTime() override;

    // One step of one axis, over state that the caller keeps.
    static void updateStatic(float deltaT, T shiftPosValue, bool calcSpeed, float shiftSpeedHalfLife,
                             float clampSnapEaseTimeLength, const SmoothLimitedRange<T>& range, bool& isInside,
                             bool& calcSpeedOld, T& speed, T& pos, float& snapTweenElapsedTime);

private:
    float snapTweenElapsedTime_ = 0;
    bool calcSpeedOld_ = true;
};

// Each axis for itself: one may snap back while another still glides.
template <typename V, int N>
class SmoothLimitedRangeMovableVector : public SmoothLimitedRangeMovable<V> {
public:
    SmoothLimitedRangeMovableVector(V rangeBottom, V rangeTop, V overLimitMarginBottom, V overLimitMarginTop,
                                    float shiftSpeedHalfLife, float clampSnapEaseTimeLength)
        : SmoothLimitedRangeMovable<V>(rangeBottom, rangeTop, overLimitMarginBottom, overLimitMarginTop,
                                       shiftSpeedHalfLife, clampSnapEaseTimeLength) {}
    void update(float deltaT, V shiftPosValue, bool calcSpeed) override;
    void resetSnapTweenElapsedTime() override;

    bool IsInsideX() const { return axes_[0].isInside; }
    bool IsInsideY() const { return axes_[1].isInside; }
    bool IsInsideZ() const
        requires(N == 3)
    {
        return axes_[2].isInside;
    }

private:
    struct Axis {
        float snapTweenElapsedTime = 0;
        bool calcSpeedOld = true, isInside = true;
    };
    Axis axes_[N];
};

using SmoothLimitedRangeMovableVector2 = SmoothLimitedRangeMovableVector<engine::Vector2, 2>;
using SmoothLimitedRangeMovableVector3 = SmoothLimitedRangeMovableVector<engine::Vector3, 3>;

extern template class SmoothLimitedRangeMovable<int32_t>;
extern template class SmoothLimitedRangeMovable<float>;
extern template class SmoothLimitedRangeMovable<double>;
extern template class SmoothLimitedRangeMovable<engine::Vector2>;
extern template class SmoothLimitedRangeMovable<engine::Vector3>;
extern template class SmoothLimitedRangeMovableScalar<int32_t>;
extern template class SmoothLimitedRangeMovableScalar<float>;
extern template class SmoothLimitedRangeMovableScalar<double>;
extern template class SmoothLimitedRangeMovableVector<engine::Vector2, 2>;
extern template class SmoothLimitedRangeMovableVector<engine::Vector3, 3>;

}
