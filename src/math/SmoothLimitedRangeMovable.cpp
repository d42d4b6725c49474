/*
 * Moves a value by the caller's shift plus its own speed, and eases it back once it is left
 * outside its range. update hands one frame to updateStatic, which works on state passed by
 * reference, so the scalar class and each axis of the vector class run the same step. isInside and
 * calcSpeedOld, both from the frame before, choose between moving freely and easing back.
 */
#include "math/SmoothLimitedRangeMovable.h"
#include "math/Statics.h"

namespace PMath {

template <typename T>
std::unique_ptr<SmoothLimitedRangeMovable<T>>
SmoothLimitedRangeMovable<T>::create(T rangeBottom, T rangeTop, T overLimitMarginBottom, T overLimitMarginTop,
                                     float shiftSpeedHalfLife, float clampSnapEaseTimeLength) {
    auto make = [&]<class Movable>() {
        return std::make_unique<Movable>(rangeBottom, rangeTop, overLimitMarginBottom, overLimitMarginTop,
                                         shiftSpeedHalfLife, clampSnapEaseTimeLength);
    };
    if constexpr (std::same_as<T, engine::Vector2>)
        return make.template operator()<SmoothLimitedRangeMovableVector2>();
    else if constexpr (std::same_as<T, engine::Vector3>)
        return make.template operator()<SmoothLimitedRangeMovableVector3>();
    else
        return make.template operator()<SmoothLimitedRangeMovableScalar<T>>();
}

template <typename T>
void SmoothLimitedRangeMovableScalar<T>::updateStatic(float deltaT, T shiftPosValue, bool calcSpeed,
                                                      float shiftSpeedHalfLife, float clampSnapEaseTimeLength,
                                                      const SmoothLimitedRange<T>& range, bool& isInside,
                                                      bool& calcSpeedOld, T& speed, T& pos,
                                                      float& snapTweenElapsedTime) {
    using O = NumericalOperators<T>;
    auto move = [&] { return range.calc(pos, O::Add(shiftPosValue, O::MultFloat(speed, deltaT)), pos); };
    // A continuing drag moves freely even outside the range. So does the first frame after letting
    // go: if it ends outside, it starts the snap clock at 0, and the next frame begins to ease
    // back.
    if (isInside || !calcSpeedOld) { // free
        if (!calcSpeed)
            speed = T{};
        else if (shiftSpeedHalfLife > 0)
            speed = O::MultFloat(speed, Statics::calcRateByHalfLife(shiftSpeedHalfLife, deltaT));
        isInside = move();
        if (!isInside && calcSpeed) snapTweenElapsedTime = 0;
    } else { // back into the range
        // The half-life is 6% of the snap time, so over the whole time the distance halves nearly
        // 17 times, down to about a hundred-thousandth. With a snap time of 0.5 and a deltaT of
        // 0.03 the rate is 0.5: in a range up to 10, a pos of 14 goes to 12, before the remaining
        // speed and the shift move it.
        float snapRate = Statics::calcRateByHalfLife(clampSnapEaseTimeLength * 0.06f, deltaT);
        T target = O::Min(O::Max(pos, range.RangeBottom()), range.RangeTop());
        pos = O::Add(target, O::MultFloat(O::Minus(pos, target), snapRate));
        speed = O::MultFloat(O::MultFloat(speed, snapRate), Statics::calcRateByHalfLife(shiftSpeedHalfLife, deltaT));
        isInside = move();
        snapTweenElapsedTime += deltaT;
        // Ends the easing exactly on the limit, which halving alone only approaches. isInside is
        // set by hand so that the next frame moves freely.
        if (snapTweenElapsedTime >= clampSnapEaseTimeLength) {
            pos = target;
            speed = T{};
            isInside = true;
        }
    }
    calcSpeedOld = calcSpeed;
}

template <typename T>
void SmoothLimitedRangeMovableScalar<T>::update(float deltaT, T shiftPosValue, bool calcSpeed) {
    updateStatic(deltaT, shiftPosValue, calcSpeed, this->shiftSpeedHalfLife, this->clampSnapEaseTimeLength,
                 *this->range_, this->isInside_, calcSpeedOld_, this->speed_, this->pos, snapTweenElapsedTime_);
}

template <typename T>
void SmoothLimitedRangeMovableScalar<T>::resetSnapTweenElapsedTime() {
    // Counts as inside until the next update, so a new speed from Speed(value) gets a free frame
    // even when pos lies outside.
    this->isInside_ = true;
    snapTweenElapsedTime_ = 0;
}

template <typename V, int N>
void SmoothLimitedRangeMovableVector<V, N>::update(float deltaT, V shiftPosValue, bool calcSpeed) {
    // The axes are needed one by one; the cast throws std::bad_cast if Range() was given another
    // class of range.
    auto& range = dynamic_cast<SmoothLimitedRangeVector<V, N>&>(*this->range_);
    this->isInside_ = true;
    for (int i = 0; i < N; ++i) {
        Axis& axis = axes_[i];
        SmoothLimitedRangeMovableScalar<float>::updateStatic(
            deltaT, shiftPosValue[i], calcSpeed, this->shiftSpeedHalfLife, this->clampSnapEaseTimeLength, range.axis(i),
            axis.isInside, axis.calcSpeedOld, this->speed_[i], this->pos[i], axis.snapTweenElapsedTime);
        // Joined after the step, so an axis that is outside does not keep later ones from moving.
        this->isInside_ = this->isInside_ && axis.isInside;
    }
}

template <typename V, int N>
void SmoothLimitedRangeMovableVector<V, N>::resetSnapTweenElapsedTime() {
    this->isInside_ = true;
    for (Axis& axis : axes_) axis.snapTweenElapsedTime = 0;
}

template class SmoothLimitedRangeMovable<int32_t>;
template class SmoothLimitedRangeMovable<float>;
template class SmoothLimitedRangeMovable<double>;
template class SmoothLimitedRangeMovable<engine::Vector2>;
template class SmoothLimitedRangeMovable<engine::Vector3>;
template class SmoothLimitedRangeMovableScalar<int32_t>;
template class SmoothLimitedRangeMovableScalar<float>;
template class SmoothLimitedRangeMovableScalar<double>;
template class SmoothLimitedRangeMovableVector<engine::Vector2, 2>;
template class SmoothLimitedRangeMovableVector<engine::Vector3, 3>;

}
