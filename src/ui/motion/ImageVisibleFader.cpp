#include "ui/motion/ImageVisibleFader.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "math/NTweener.h"

namespace Sub::UI {

COMPONENT(ImageVisibleFader)

void ImageVisibleFader::fields(engine::Fields& f) {
    f("setOffGOActiveWhenHidden_", setOffGOActiveWhenHidden_);
    f("useCanvasGroup_", useCanvasGroup_);
    f("fadeInTimeLength_", fadeInTimeLength_);
    f("fadeOutTimeLength_", fadeOutTimeLength_);
}

void ImageVisibleFader::created() {
    if (useCanvasGroup_) canvasGroup_ = object()->getOrAdd<engine::CanvasGroup>();
    resetTargetObjects();
    initialized_ = true;
    if (state_ != initializedFirstState_) transition(initializedFirstState_);
}

void ImageVisibleFader::resetTargetObjects() {
    if (canvasGroup_) return;
    imageDatas_.clear();
    for (auto* each : object()->getAllInChildren<engine::Image>(true)) imageDatas_.push_back({each, each->colour()});
    for (auto* each : object()->getAllInChildren<engine::Text>(true)) imageDatas_.push_back({each, each->colour()});
    if (initialized_) transition(state_);
}

void ImageVisibleFader::setVisible(bool visible, bool isImmediate) {
    const bool isGoing = state_ == State::FadeOut || state_ == State::Hidden;
    State next = state_;
    if (isImmediate)
        next = visible ? State::Idle : State::Hidden;
    else if (visible == isGoing)
        next = visible ? State::FadeIn : State::FadeOut;
    if (!initialized_)
        initializedFirstState_ = next;
    else if (next != state_)
        transition(next);
}

void ImageVisibleFader::transition(State next) {
    if (state_ == State::Hidden && next != State::Hidden) {
        if (setOffGOActiveWhenHidden_) object()->setActive(true);
        if (canvasGroup_) canvasGroup_->setTakesHits(true);
    }
    state_ = next;
    fadeTimeCount_ = 0;
    if (next == State::Idle) setAlpha(1);
    if (next == State::FadeIn || next == State::Hidden) setAlpha(0);
    if (next != State::Hidden) return;
    if (canvasGroup_) canvasGroup_->setTakesHits(false);
    if (setOffGOActiveWhenHidden_) object()->setActive(false);
}

void ImageVisibleFader::setAlpha(float rate) {
    if (canvasGroup_) canvasGroup_->setAlpha(rate);
    for (const ImageData& each : imageDatas_)
        if (each.target) each.target->setColour(each.ColorDefault.withAlpha(each.ColorDefault.a * rate));
}

void ImageVisibleFader::eachUpdate() {
    if (state_ != State::FadeIn && state_ != State::FadeOut) return;
    const bool isIn = state_ == State::FadeIn;
    const float length = isIn ? fadeInTimeLength_ : fadeOutTimeLength_;
    const float rate = length > 0 ? fadeTimeCount_ / length : 1;
    setAlpha(isIn ? PMath::NTweener::easeOutQuart(0, 1, rate) : 1 - rate);
    fadeTimeCount_ += Timer::Statics::fixedDeltaT(2, false);
    if (fadeTimeCount_ >= length) transition(isIn ? State::Idle : State::Hidden);
}

}
