/*
 * Runs a ratio up to 1, holds it and brings it down to 0, as states of a state machine. play sets
 * the intervals and enters onFadeIn; each update lets frame time pass in the current state, which
 * goes on to the next when none is left, until onIdle clears isRunning_.
 */
#include "math/ValueFader.h"
#include "engine/Time.h"

namespace PMath {

using Signal = StateMachineBase::FSMBase::Signal;

void ValueFader::Fader::clear() {
    waitTime = fadeinInterval = fadeoutInterval = fadeRange = 1;
    lastRatio = currentTime = ratio_ = 0;
    go<&Fader::onIdle>();
}

void ValueFader::Fader::play(float fadein, float wait, float fadeout) {
    waitTime = wait;
    lastRatio = ratio_;
    fadeRange = 1 - ratio_;
    fadeinInterval = fadein;
    fadeoutInterval = fadeout;
    // Set before the transition, since onIdle's entry clears it and intervals of 0 can lead
    // straight there.
    isRunning_ = true;
    go<&Fader::onFadeIn>();
}

void ValueFader::Fader::update() {
    if (isRunning_) state.update();
}

bool ValueFader::Fader::onFade() {
    // Time beyond the end is not carried over; the next phase gets its whole interval.
    currentTime = std::max(0.f, currentTime - engine::Time::delta());
    return currentTime > 0;
}

int ValueFader::Fader::onIdle(int signal) {
    if (signal == Signal::ENTER) {
        isRunning_ = false;
        ratio_ = 0;
    }
    return 0;
}

int ValueFader::Fader::onFadeIn(int signal) {
    if (signal == Signal::ENTER) currentTime = fadeinInterval;
    // An interval of 0 is over on entry, so the division below does not meet it.
    bool over = signal == Signal::ENTER ? currentTime <= 0 : signal == Signal::EXECUTE && !onFade();
    if (over) {
        ratio_ = 1;
        go<&Fader::onWait>();
    } else if (signal == Signal::EXECUTE) {
        // Starting at 0.5 with half of the interval gone gives 0.5 + 0.5 * 0.5 = 0.75.
        ratio_ = std::min(lastRatio + fadeRange * std::min(1.f, 1 - currentTime / fadeinInterval), 1.f);
    }
    return 0;
}

int ValueFader::Fader::onWait(int signal) {
    if (signal == Signal::ENTER) currentTime = waitTime;
    bool over = signal == Signal::ENTER ? currentTime <= 0 : signal == Signal::EXECUTE && !onFade();
    if (over) go<&Fader::onFadeOut>();
    return 0;
}

int ValueFader::Fader::onFadeOut(int signal) {
    if (signal == Signal::ENTER) currentTime = fadeoutInterval;
    bool over = signal == Signal::ENTER ? currentTime <= 0 : signal == Signal::EXECUTE && !onFade();
    if (over)
        go<&Fader::onIdle>();
    else if (signal == Signal::EXECUTE)
        ratio_ = std::max(0.f, currentTime / fadeoutInterval);
    return 0;
}

}
