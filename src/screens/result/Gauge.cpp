/*
 * Moves a bar and its number in one of two ways. For counting up, setup() takes a Way, countUp()
 * starts the clock, and eachUpdate() feeds step() until the end is reached; forceEnd() jumps
 * there. For following, update() is called with a value each frame and eases the bar towards it.
 * Both share way_.onGaugeMax and setValue().
 */
#include "screens/result/Gauge.h"
#include "engine/Time.h"
#include "ui/GaugeBar.h"
#include "ui/text/CountUpFx.h"
#include <cmath>

namespace Pages::Frame::StageResult::SubPages {

COMPONENT(Gauge)

void Gauge::fields(engine::Fields& f) {
    f("label_", label_);
    f("gauge_", gauge_);
    f("isChangeColorOnMax_", isChangeColorOnMax_);
    f("gaugeMaxCol_", gaugeMaxCol_);
    f("gaugeNormalCol_", gaugeNormalCol_);
}

void Gauge::setValue(float value) {
    if (!gauge_) return;
    // Only the part after the point is shown: 2.5 fills half the bar, and 3 leaves it empty.
    if (way_.isRepeat && value >= 1) value -= std::floor(value);
    gauge_->setValue(std::clamp(value, 0.f, 1.f));
}

void Gauge::setLabel(int64_t value) {
    if (label_) label_->setTargetValue(value);
}

void Gauge::refreshColour() {
    if (!isChangeColorOnMax_ || !gauge_) return;
    gauge_->setBarColor(gauge_->Value() >= 1 && !way_.isRepeat ? gaugeMaxCol_ : gaugeNormalCol_);
}

void Gauge::setup(int64_t srcValue, int64_t desValue, Full onGaugeMax) {
    way_.onGaugeMax = std::move(onGaugeMax);
    setLabel(srcValue);
    // The lower bound of 1 keeps a goal of 0 from dividing by zero.
    setValue(std::abs(float(srcValue) / float(std::max<int64_t>(desValue, 1))));
}

// --- counting up

void Gauge::setup(Way way) {
    if (!label_) return;
    way_ = std::move(way);
    enable_ = false;
    nextIndex_ = int(std::floor(way_.src)) + 1;
    label_->setTargetValue(0, true);
    setValue(way_.src);
    refreshColour();
}

void Gauge::countUp(float time) {
    enable_ = way_.add != 0;
    if (!enable_) {
        if (way_.onEnd) way_.onEnd();
        return;
    }
    elapsedTime_ = 0;
    updateTime_ = time;
    setLabel(way_.add);
}

void Gauge::eachUpdate() {
    if (!enable_ || !gauge_) return;
    elapsedTime_ += engine::Time::delta();
    const float x = updateTime_ > 0 ? std::clamp(elapsedTime_ / updateTime_, 0.f, 1.f) : 1;
    // Starts and ends gently: a quarter of the time gives 0.0625 * 2.5, about 0.16 of the way.
    step(x * x * (3 - 2 * x));
}

void Gauge::step(float t) {
    setLabel(int64_t(std::floor(float(way_.add) * t)));
    // The end is taken as it is, so rounding can't leave the bar just short of a whole number.
    const float position = t < 1 ? way_.src + (way_.dst - way_.src) * t : way_.dst;
    setValue(position);
    if (position >= float(nextIndex_)) {
        const int next = int(std::floor(position)) + 1;
        // One frame may pass several whole numbers: from nextIndex_ 1, position 3.2 gives next 4
        // and reports 3 turns in a single call.
        const int times = next - std::exchange(nextIndex_, next);
        if (way_.onGaugeMax) way_.onGaugeMax(times);
    }
    refreshColour();
    if (t < 1) return;
    if (way_.onEnd) way_.onEnd();
    enable_ = false;
}

void Gauge::forceEnd() {
    step(1);
    if (label_) label_->reset(true);
}

// --- following

void Gauge::update(float dt, int64_t value, std::optional<int64_t> maxValue) {
    setLabel(value);
    if (!gauge_ || !maxValue) return;
    const float target = std::clamp(float(value) / float(std::max<int64_t>(*maxValue, 1)), 0.f, 1.f);
    // The gap halves every GAUGE_EASING_HL seconds, whatever the frame rate: after 0.4 seconds a
    // quarter of it is left.
    setValue(target + (gauge_->Value() - target) * std::pow(0.5f, dt / GAUGE_EASING_HL));
    const bool isFull = gauge_->Value() >= 1;
    gauge_->setBarColor(isFull ? gaugeMaxCol_ : gaugeNormalCol_);
    // Reported in each update while the bar is full, not just once.
    if (isFull && way_.onGaugeMax) way_.onGaugeMax(1);
}

}
