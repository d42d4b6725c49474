/*
 * Runs a belt of text over a background through fading in, resting, changing text and fading out.
 * Calls from outside pick the next state and each update advances the running fade by time.
 * Changes of state go through transition, which keeps the waiting text, the active objects and the
 * clock in step. Shifts and alphas are measured from the defaults read before the belt is shown.
 */
#include "ui/text/BeltTelop.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "math/NTweener.h"

namespace Sub::UI {

COMPONENT(BeltTelop)

void BeltTelop::fields(engine::Fields& f) {
    f("bg_", bg_);
    f("text_", text_);
}

void BeltTelop::created() {
    textColorDefault_ = text_->colour();
    bgColorDefault_ = bg_->colour();
    textPosDefault_ = text_->transform()->localPosition();
    bg_->object()->setActive(false);
    text_->object()->setActive(false);
}

void BeltTelop::started() {
    // Once shown, the colours may carry a fade's alpha and can't serve as defaults.
    if (state_ != State::Hidden) return; // it has been shown already
    textColorDefault_ = text_->colour();
    bgColorDefault_ = bg_->colour();
}

void BeltTelop::setVisible(bool visible, bool isImmediate) {
    // Asking for what is already under way does nothing, so repeated calls don't restart a fade.
    const bool isGone = state_ == State::FadeOut || state_ == State::Hidden;
    if (isImmediate) {
        const State next = visible ? State::Idle : State::Hidden;
        if (state_ != next) transition(next);
    } else if (visible ? isGone || state_ == State::TextChanging : !isGone) {
        transition(visible ? State::FadeIn : State::FadeOut);
    }
}

void BeltTelop::showText(const std::string& str, bool isImmediate) {
    const bool isGone = state_ == State::FadeOut || state_ == State::Hidden;
    if (!isImmediate && !isGone) {
        // The old text stays until it has faded out; another call meanwhile replaces the waiting
        // one and starts the change over.
        nextText_ = str;
        return transition(State::TextChanging);
    }
    nextText_.reset();
    if (isGone || state_ == State::TextChanging) transition(State::FadeIn);
    text_->setText(str);
}

void BeltTelop::transition(State next) {
    // During a change or a fade-out the old text must remain, so the waiting one is left for
    // later.
    if (next != State::TextChanging && next != State::FadeOut) showNextText();
    if (state_ == State::Hidden) {
        bg_->object()->setActive(true);
        text_->object()->setActive(true);
    }
    state_ = next;
    fadeTimeCount_ = 0;
    if (next == State::Idle) show(0, 1);
    if (next == State::FadeIn) show(0, 0);
    if (next != State::Hidden) return;
    bg_->object()->setActive(false);
    text_->object()->setActive(false);
}

void BeltTelop::showNextText() {
    if (auto text = std::exchange(nextText_, std::nullopt)) text_->setText(*text);
}

void BeltTelop::show(float shift, float alpha, bool bgAlphaIsMax) {
    text_->transform()->setLocalPosition(textPosDefault_ + engine::Vector3(shift, 0, 0));
    text_->setColour(textColorDefault_.withAlpha(textColorDefault_.a * alpha));
    bg_->setColour(bgColorDefault_.withAlpha(bgColorDefault_.a * (bgAlphaIsMax ? 1 : alpha)));
}

void BeltTelop::fadeInCore(float rate, float shift, bool bgAlphaIsMax) {
    const float there = PMath::NTweener::easeOutQuart(0, 1, rate);
    // At 0.75 of the way with a shift of 40, the text stands at -10 with three quarters of its
    // alpha.
    show((there - 1) * shift, there, bgAlphaIsMax);
}

void BeltTelop::eachUpdate() {
    float length = 0;
    State next = State::Idle;
    switch (state_) {
    case State::FadeOut:
        length = FADE_OUT_TIME_LENGTH;
        next = State::Hidden;
        fadeOutCore(fadeTimeCount_ / length, FADE_OUT_SHIFT_LENGTH, false);
        break;
    case State::FadeIn:
        length = FADE_IN_TIME_LENGTH;
        fadeInCore(fadeTimeCount_ / length, FADE_IN_SHIFT_LENGTH, false);
        break;
    case State::TextChanging: {
        constexpr float out = TEXT_CHANGE_FADE_OUT_TIME_LENGTH, in = TEXT_CHANGE_FADE_IN_TIME_LENGTH;
        length = out + in;
        if (fadeTimeCount_ <= out) {
            fadeOutCore(fadeTimeCount_ / out, TEXT_CHANGE_FADE_OUT_SHIFT_LENGTH, true);
        } else {
            // Only the first call in this half finds a text, as showing it empties the slot.
            showNextText();
            fadeInCore((fadeTimeCount_ - out) / in, TEXT_CHANGE_FADE_IN_SHIFT_LENGTH, true);
        }
        break;
    }
    default: return;
    }
    fadeTimeCount_ += Timer::Statics::fixedDeltaT(2, false);
    // The clock moves after drawing, so a fade begins at rate 0 and the next state sets the final
    // look.
    if (fadeTimeCount_ >= length) transition(next);
}

}
