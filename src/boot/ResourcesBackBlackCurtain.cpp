/*
 * Fades a coloured image in behind a window and out again. reset() starts the fade in,
 * eachUpdate() moves the colour by the time since the last transition() and goes on to Idle, and
 * close() fades the alpha out and then calls back once. Only a close without a length destroys the
 * curtain here.
 */
#include "boot/ResourcesBackBlackCurtain.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "ui/UIImageEx.h"

namespace Title {

COMPONENT(ResourcesBackBlackCurtain)

static float toFifth(float v) { return v * v * v * v * v; }

void ResourcesBackBlackCurtain::fields(engine::Fields& f) {
    f("bgImage_", bgImage_);
    f("bgStartColor_", bgStartColor_);
    f("bgColor_", bgColor_);
}

void ResourcesBackBlackCurtain::created() { bgImage_->setColour(bgColor_.withAlpha(0)); }

void ResourcesBackBlackCurtain::transition(State nextState) {
    switch (nextState) {
    case State::FadeIn: bgImage_->setColour(bgColor_.withAlpha(0)); break;
    case State::Idle:
    // Idle lands on the exact colour, whatever the last frame of the fade reached. A fade out
    // starts from it too, even if the fade in was unfinished.
    case State::FadeOut: bgImage_->setColour(bgColor_); break;
    default: throw Diagnostics::SystemError();
    }
    state_ = nextState;
    stateTimeCount_ = 0;
}

void ResourcesBackBlackCurtain::reset(engine::RectTransform* parent) {
    transition(State::FadeIn);
    transform()->setParent(parent, false);
}

void ResourcesBackBlackCurtain::close(float fadeOutTimeLength, std::function<void()> onClosedCallback) {
    // A fade out that is running keeps its length and its callback.
    if (state_ == State::FadeOut) return;
    if (fadeOutTimeLength <= 0) {
        engine::destroyNow(object());
        // The callback is a parameter and not the field, so it outlasts the destroyed object.
        if (onClosedCallback) onClosedCallback();
        return;
    }
    onClosedCallback_ = std::move(onClosedCallback);
    fadeOutTimeLength_ = fadeOutTimeLength;
    transition(State::FadeOut);
}

void ResourcesBackBlackCurtain::eachUpdate() {
    if (state_ == State::Idle) return;
    stateTimeCount_ += Timer::Statics::fixedDeltaT(2, false);
    if (state_ == State::FadeIn) {
        const float rate = stateTimeCount_ / FADE_IN_TIME_LENGTH;
        if (rate >= 1) return transition(State::Idle);
        // Fast at first, then slowing: half way q is 1 + (-0.5)^5 = 0.96875.
        const float q = 1 + toFifth(rate - 1);
        auto between = [q](float from, float to) { return from + (to - from) * q; };
        bgImage_->setColour({between(bgStartColor_.r, bgColor_.r), between(bgStartColor_.g, bgColor_.g),
                             between(bgStartColor_.b, bgColor_.b), between(bgStartColor_.a, bgColor_.a)});
        return;
    }
    // Slow at first: half way the alpha is still 0.96875 of the full one. At the end the callback
    // is taken out of its field before the call, so later frames don't call it again.
    const float rate = stateTimeCount_ / fadeOutTimeLength_;
    if (rate < 1)
        bgImage_->setColour(bgColor_.withAlpha(bgColor_.a * (1 - toFifth(rate))));
    else if (auto callback = std::exchange(onClosedCallback_, nullptr))
        callback();
}

}
