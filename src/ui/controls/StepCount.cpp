/*
 * Counts up and down within 1 and a maximum, in steps that grow while a button is held. update()
 * picks the step size that the button callbacks from setup() then use.
 */
#include "ui/controls/StepCount.h"
#include "core/time/TimerStatics.h"
#include "engine/Fields.h"
#include "ui/controls/CountUpButton.h"
#include <algorithm>
#include <limits>

namespace Common::UI {

void StepCount::Accel::fields(engine::Fields& f) {
    f("time", time);
    f("value", value);
}

void StepCount::fields(engine::Fields& f) {
    f("dBtn_", dBtn_);
    f("uBtn_", uBtn_);
    f("acceleration_", acceleration_);
}

void StepCount::setup(int64_t most) {
    // Half the int range leaves room for adding accel_ before the result is cut to maxStep_.
    maxStep_ = int(std::clamp<int64_t>(most, 1, std::numeric_limits<int>::max() / 2));
    dBtn_->onProcess = [this] { step_ = std::max(1, step_ - accel_); };
    uBtn_->onProcess = [this] { step_ = std::min(maxStep_, step_ + accel_); };
    dBtn_->updateIntera = [this] { return step_ >= 2 && step_ <= maxStep_; };
    uBtn_->updateIntera = [this] { return step_ < maxStep_; };
}

void StepCount::update() {
    if (!dBtn_->IsPressedLast() && !uBtn_->IsPressedLast()) {
        accel_ = 1;
        accelTime_ = 0;
        return;
    }
    accelTime_ += Timer::Statics::fixedDeltaT(2, false);
    // The last entry passed wins, so entries belong in order of rising time.
    for (const Accel& each : acceleration_)
        if (accelTime_ > each.time) accel_ = each.value;
}

}
