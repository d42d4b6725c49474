/*
 * Fades a frame in and out and lets it pulse in between, handing show() one value per update.
 * setVisible() picks the state, transition() enters it and eachUpdate() moves it on by time. A
 * wish made before created() waits in firstState_.
 */
#include "ui/lists/PulsingFrame.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "math/NTweener.h"
#include <cmath>

namespace Sub::UI {

using PMath::NTweener;

float PulsingFrame::curveAt(const engine::Curve& curve, float timeLength, float delay) {
    // The delay counts in periods, not seconds. fmod keeps the sign, so a negative result is
    // wrapped: 0.5 - 0.75 = -0.25 becomes 0.75.
    double at = std::fmod(engine::Time::fixedTime() / timeLength - delay, 1.);
    return curve.evaluate(float(at < 0 ? at + 1 : at));
}

void PulsingFrame::created() {
    isInitialized_ = true;
    if (firstState_ == State::Hidden)
        object()->setActive(false);
    else
        transition(firstState_);
}

void PulsingFrame::setVisible(bool visible, bool isImmediate) {
    const State wanted =
        visible ? (isImmediate ? State::Idle : State::FadeIn) : (isImmediate ? State::Hidden : State::FadeOut);
    if (!isInitialized_)
        firstState_ = wanted;
    else if (isImmediate || IsVisible() != visible)
        transition(wanted);
}

void PulsingFrame::transition(State next) {
    const bool wasHidden = std::exchange(state_, next) == State::Hidden;
    stateTimeCount_ = 0;
    if (next == State::Hidden) return object()->setActive(false);
    if (wasHidden) {
        object()->setActive(true);
        show(0);
    }
    if (next == State::FadeIn) show(1);
    // Taken once, so that the fade starts from a fixed value.
    if (next == State::FadeOut) fadingOutSrc_ = fadeOutSource();
}

void PulsingFrame::eachUpdate() {
    stateTimeCount_ += Timer::Statics::fixedDeltaT(2, false);
    const float rate = stateTimeCount_ / FADE_IN_TIME_LENGTH;
    if (rate > 1 && state_ == State::FadeOut) return transition(State::Hidden);
    if (rate > 1 && state_ == State::FadeIn) return transition(State::Idle);
    if (state_ == State::FadeOut) show(NTweener::easeOutCubic(1, 0, rate) * fadingOutSrc_);
    // The target is the pulse of this moment, so the change to Idle makes no jump.
    if (state_ == State::FadeIn) show(NTweener::easeInQuad(1, pulse(), rate));
    if (state_ == State::Idle) show(pulse());
}

}
