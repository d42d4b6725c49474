/*
 * Shows how long it is until an end time on the server's clock, worked out anew from that clock at
 * each refresh. Base holds the end and decides when to refresh: in each update while the power is
 * on, otherwise when a new end is set. Simple splits the seconds into units and blinks the
 * separators. CountUpFx keeps its own end and target, and hands Base an end that moves closer to
 * the target with the updates.
 */
#include "ui/text/CountdownTimer.h"
#include "core/Diagnostics.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "math/NTweener.h"
#include "ui/UIImageEx.h"
#include "ui/text/NumericText.h"
#include <cmath>

namespace Sub::UI::CountdownTimer {

COMPONENT(Simple)
COMPONENT(CountUpFx)

static int64_t now() { return Timer::ServerClock::CurrentUTS(); }

// --- the time

void Base::trySetup() {
    if (isInitialized_) return;
    tgtUTS_ = now();
    isInitialized_ = true;
}

void Base::created() { trySetup(); }

int64_t Base::TargetUTS() {
    trySetup();
    return tgtUTS_;
}

int64_t Base::TotalSeconds() { return std::max<int64_t>(0, TargetUTS() - now()); }

void Base::setPower(bool power, bool isImmediate) {
    trySetup();
    if (power == power_) return;
    // Refreshed a last time before it stops, so that the standing display shows what is left at
    // this moment.
    if (!power) refresh(isImmediate);
    power_ = power;
}

void Base::setTargetUTS(int64_t uts, bool isImmediate) {
    trySetup();
    tgtUTS_ = uts;
    if (!power_) refresh(isImmediate);
}

void Base::setTotalSeconds(int64_t seconds, bool isImmediate) { setTargetUTS(now() + seconds, isImmediate); }

void Base::eachUpdate() {
    if (power_) refresh(false);
}

// --- the display

void Simple::fields(engine::Fields& f) {
    f("dayNT_", dayNT_);
    f("hoursNT_", hoursNT_);
    f("minNT_", minNT_);
    f("secNT_", secNT_);
    f("separators_", separators_, 3);
}

void Simple::refresh(bool isImmediate) {
    const int64_t left = TotalSeconds();
    auto show = [&](::UI::NumericText::Root* number, int64_t value) {
        if (number) number->setValue(double(value), isImmediate);
    };
    // A unit wraps only if the next larger one has a display. 90000 seconds are 1 day and 1 hour,
    // but 25 hours where there is no day number.
    show(dayNT_, left / 86400);
    show(hoursNT_, dayNT_ ? left / 3600 % 24 : left / 3600);
    show(minNT_, hoursNT_ ? left / 60 % 60 : left / 60);
    show(secNT_, minNT_ ? left % 60 : left);
}

void Simple::eachUpdate() {
    Base::eachUpdate();
    float alpha = 1;
    if (Power()) {
        // Of each 2 s, the first 0.4 s brighten the marks from 0.1 to 1 and the other 1.6 s dim
        // them again.
        const float at = float(std::fmod(timeCount_, double(SEP_ANIM_TIME_LENGTH))) / SEP_ANIM_TIME_LENGTH,
                    top = SEP_ANIM_MID_TIME_RATE;
        alpha = at < top ? PMath::NTweener::easeOutCubic(SEP_ANIM_MIN_ALPHA, 1, at / top)
                         : PMath::NTweener::easeInCubic(1, SEP_ANIM_MIN_ALPHA, (at - top) / (1 - top));
    }
    for (auto& each : separators_)
        if (each) each->setAlpha(alpha);
    timeCount_ += Timer::Statics::fixedDeltaT(2, false);
}

// --- running to another end

void CountUpFx::fields(engine::Fields& f) {
    f("timeLength_", timeLength_);
    f("minSpeed_", minSpeed_);
}

void CountUpFx::trySetup() {
    if (isInitialized_) return;
    timer_ = get<Base>();
    targetTUTS_ = currentTUTS_ = timer_->TargetUTS();
    beginUTS_ = now();
    isInitialized_ = true;
}

Base* CountUpFx::CountdownTimer() {
    trySetup();
    return timer_;
}
int64_t CountUpFx::TargetUTS() {
    trySetup();
    return targetTUTS_;
}
int64_t CountUpFx::TargetTotalSeconds() { return std::max<int64_t>(0, TargetUTS() - now()); }
void CountUpFx::setTargetTotalSeconds(int64_t seconds) { setTargetUTS(now() + seconds); }

void CountUpFx::setTargetUTS(int64_t uts) {
    trySetup();
    beginUTS_ = now();
    if (uts == targetTUTS_) return;
    targetTUTS_ = uts;
    // An end 60 s later takes 0.3 s at 200 a second; from 80 s on, the longest time of 0.4 s
    // holds.
    animLeftTime_ = std::min(std::abs(float(targetTUTS_ - currentTUTS_)) / minSpeed_, timeLength_);
}

void CountUpFx::reset(bool isImmediate) {
    if (!isInitialized_) throw Diagnostics::SystemError();
    animLeftTime_ = 0;
    currentTUTS_ = targetTUTS_;
    timer_->setTargetUTS(targetTUTS_, isImmediate);
}

void CountUpFx::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    if (!(animLeftTime_ > 0)) return;
    if (dt < animLeftTime_)
        currentTUTS_ += int64_t(dt / animLeftTime_ * float(targetTUTS_ - currentTUTS_) + 0.5f);
    else
        currentTUTS_ = targetTUTS_;
    animLeftTime_ -= dt;
    // A standing timer gets its seconds counted from the start of the run, so the clock moving on
    // meanwhile doesn't lower the number.
    if (timer_->Power())
        timer_->setTargetUTS(currentTUTS_);
    else
        timer_->setTotalSeconds(currentTUTS_ - beginUTS_);
}

}
