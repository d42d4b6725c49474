/*
 * Counts distinct frames and turns them into a rate once half a second has passed.
 */
#include "debug/FPSCounter.h"
#include "engine/Time.h"

namespace Timer {

using engine::Time;

FPSCounter::FPSCounter() {
    if (Time::targetFrameRate() < 0) Time::setTargetFrameRate(60);
    reset();
}

void FPSCounter::reset() {
    count_ = 0;
    lastFrame_ = 0;
    prevTime_ = Time::realtime();
    fps_ = 0;
}

void FPSCounter::step() {
    // A second call within a frame must not count.
    if (Time::frame() == lastFrame_) return;
    lastFrame_ = Time::frame();
    ++count_;
    double elapsed = Time::realtime() - prevTime_;
    if (elapsed < 0.5) return;
    // 31 frames in 0.5 s give 62.
    fps_ = static_cast<float>(count_ / elapsed);
    prevTime_ += elapsed;
    count_ = 0;
}

}
