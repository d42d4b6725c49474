/*
 * Counts the shown number up or down to a target over several updates. A new target fixes how long
 * the run takes; each update then covers a part of the remaining distance that depends on its
 * share of the remaining time, and the last one lands exactly on the target. The starting point is
 * read once from the number component beside it, so reset may only be called after that setup.
 */
#include "ui/text/CountUpFx.h"
#include "base/Convert.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "ui/text/NumericText.h"
#include <cmath>

namespace UI::NumericText {

COMPONENT(CountUpFx)

void CountUpFx::fields(engine::Fields& f) {
    f("timeLength_", timeLength_);
    f("minSpeed_", minSpeed_);
    f("easingRate_", easingRate_);
}

void CountUpFx::setup() {
    if (isInitialized_) return Diagnostics::Error::stop("");
    isInitialized_ = true;
    text_ = get<Root>();
    if (const auto shown = text_ ? text_->Value() : std::nullopt) targetValue_ = int64_t(*shown + 0.5);
    currentValue_ = targetValue_.value_or(0);
}

Root* CountUpFx::NumericText() {
    trySetup();
    return text_;
}
CountUpFx::Value CountUpFx::TargetValue() {
    trySetup();
    return targetValue_;
}
CountUpFx::Value CountUpFx::CurrentValue() {
    trySetup();
    return targetValue_ ? Value(currentValue_) : std::nullopt;
}

void CountUpFx::setColor(engine::Colour colour) { NumericText()->setColour(colour); }

void CountUpFx::setTargetValue(Value value, bool isImmediate) {
    trySetup();
    if (value == targetValue_) return;
    targetValue_ = value;
    if (isImmediate) return reset(true);
    // The distance at the least speed gives the time, capped by the longest one. With 200 a second
    // and 0.4 s, a distance of 50 takes 0.25 s, while 1000 takes 0.4 s instead of 5.
    animLeftTime_ = value ? std::min(std::abs(float(*value) - float(currentValue_)) / minSpeed_, timeLength_) : 0;
    text_->setValue(value ? std::optional(double(currentValue_)) : std::nullopt, false);
}

void CountUpFx::reset(bool isImmediate) {
    if (!isInitialized_) throw Diagnostics::SystemError();
    animLeftTime_ = 0;
    currentValue_ = targetValue_.value_or(0);
    text_->setValue(targetValue_ ? std::optional(double(*targetValue_)) : std::nullopt, isImmediate);
}

void CountUpFx::created() { trySetup(); }

void CountUpFx::enabled() {
    if (!playFromValue) return;
    // Kept aside because the jump to the starting value overwrites the target; the second call
    // then counts from there to it.
    const Value target = targetValue_;
    setTargetValue(playFromValue, true);
    setTargetValue(target, false);
}

void CountUpFx::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    if (!targetValue_ || !(animLeftTime_ > 0)) return;
    if (dt >= animLeftTime_) {
        currentValue_ = *targetValue_;
    } else {
        const float share = dt / animLeftTime_;
        const int64_t rest = *targetValue_ - currentValue_;
        if (easingRate_ == 0)
            currentValue_ += int64_t(share * float(rest) + 0.5f);
        else
            currentValue_ +=
                int64_t((std::pow(2., share * easingRate_) - 1) / (std::pow(2., easingRate_) - 1) * double(rest));
    }
    animLeftTime_ -= dt;
    text_->setValue(double(currentValue_), false);
}

}
