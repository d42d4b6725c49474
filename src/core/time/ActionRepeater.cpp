/*
 * Advances through the steps by elapsed time, cycle after cycle, while cycles remain.
 */
#include "core/time/ActionRepeater.h"
#include <cmath>

namespace Sub {

void ActionRepeater::update(float deltaT) {
    if (!isRunning_) return;
    timeCnt_ += deltaT;
    // One call may finish several steps, each with a last 1. With steps of 1 and 2 seconds, 1.5
    // seconds give the first 1 and the second 0.25.
    for (; step_ < actionParams_.size(); ++step_) {
        const Param& step = actionParams_[step_];
        float rate = step.time > 0 ? std::min((timeCnt_ - stepStart_) / step.time, 1.f) : 1;
        if (step.action) step.action(rate);
        if (step.time > 0 && timeCnt_ < stepStart_ + step.time) return;
        stepStart_ += step.time;
    }
    timeCnt_ = stepStart_ > 0 ? std::fmod(timeCnt_, stepStart_) : 0; // what ran over goes into the next cycle
    step_ = 0;
    stepStart_ = 0;
    cycleCnt_ = std::max(cycleCnt_ - 1, 0);
    isRunning_ = cycleCnt_ > 0;
}

void ActionRepeater::addCycle(int addVal) {
    cycleCnt_ = std::max(cycleCnt_ + addVal, 0);
    if (cycleCnt_ > 0) isRunning_ = true;
}

}
