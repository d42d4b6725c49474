/*
 * Moves a shown value towards a target: the update calls set the target and the time left, and
 * `updateValue` covers one frame of it. `run` repeats that and publishes each value until the
 * limit is reached.
 */
#include "core/time/ProgressValue.h"
#include "core/time/TimerStatics.h"
#include <cmath>

namespace Timer {

ProgressValue::ProgressValue(double limit, double minSpeed)
    : limit_(std::max(limit, std::numeric_limits<double>::denorm_min())), minSpeed_(std::min(minSpeed, 0.01)) {}

void ProgressValue::update(double additive, bool isImmediate) {
    target_ = clamp(target_ + additive, 0., limit_);
    if (isImmediate)
        current_ = target_;
    else
        aim();
}

void ProgressValue::updateNext(double nextTarget) {
    target_ = clamp(nextTarget, 0., limit_);
    aim();
}

// At 0.01 per second a distance of 0.002 takes 0.2 seconds; one of 0.5 would take 50 and is cut to
// 0.4.
void ProgressValue::aim() { leftTime_ = std::min(std::abs(target_ - current_) / minSpeed_, timeLength_); }

void ProgressValue::updateValue() {
    double dt = Statics::fixedDeltaT(2, false), next = target_;
    // The share of the remaining way keeps the pace even: from 0 to 1 in 0.4 seconds, steps of 0.1
    // give 0.25, then 0.5. The last step takes the target itself, so the exact comparison in `run`
    // can end.
    if (leftTime_ > dt) next = current_ + (target_ - current_) * dt / leftTime_;
    if (leftTime_ > 0) leftTime_ -= dt;
    current_ = clamp(next, 0., limit_);
}

engine::Stream<double> ProgressValue::start() {
    current_ = 0;
    return engine::Stream<double>::fromRoutine(
        [self = shared_from_this()](engine::Observer<double> observer, engine::CancelFlag cancel) {
            return self->run(std::move(observer), std::move(cancel));
        });
}

engine::Routine ProgressValue::run(engine::Observer<double> observer, engine::CancelFlag cancel) {
    while (current_ != limit_) {
        if (cancel) co_return;
        updateValue();
        valueProperty_.set(Value());
        observer.next(Value());
        co_await engine::nextFrame();
    }
    observer.yield(Value());
}

}
