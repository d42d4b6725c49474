/*
 * Moves a block through its states: set-up, fading in, at rest, fading out and hidden. showCore()
 * and hideCore() decide whether a change is due, trans() leaves the old state and enters the new
 * one, and eachUpdate() moves, scales and fades the block by the time spent in the state, then
 * calls trans() at the end. The canvas group and the mask that a fade needs are put on when it
 * starts and taken off when it ends, so a block at rest carries nothing extra.
 */
#include "ui/motion/FadeIORootBase.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Image.h"
#include "math/NTweener.h"

namespace Common::PageLayout {

using Diagnostics::Error;
using PMath::NTweener;

void FadeIORootBase::created() {
    // A block shown or hidden before its creation has left Setup and needs no group from here.
    if (currentFadingState_ == FadingState::Setup) addFading();
}

void FadeIORootBase::showCore(bool isImmediate, bool fadeDirSign, float chargeRate) {
    if (currentFadingState_ == FadingState::Idle) return;
    if (isImmediate) return trans(FadingState::Idle);
    // A fade that runs already keeps its direction and charge rate; only an immediate call cuts it
    // short.
    if (currentFadingState_ == FadingState::FadeIn) return;
    fadeDirSign_ = fadeDirSign;
    chargeRate_ = chargeRate;
    trans(FadingState::FadeIn);
}

void FadeIORootBase::hideCore(bool isImmediate, bool fadeDirSign, float chargeRate) {
    if (currentFadingState_ == FadingState::Hidden) return;
    // A block still in Setup was never shown, so there is nothing to fade out.
    if (isImmediate || currentFadingState_ == FadingState::Setup) return trans(FadingState::Hidden);
    if (currentFadingState_ == FadingState::FadeOut) return;
    fadeDirSign_ = fadeDirSign;
    chargeRate_ = chargeRate;
    trans(FadingState::FadeOut);
}

void FadeIORootBase::trans(FadingState nextState) {
    // Leaving comes before entering: from FadeIn to FadeOut the old group is removed first, as
    // addFading() stops on one that is still there. Entering Hidden may destroy this object, so
    // callers must return right after trans() and touch no member.
    switch (currentFadingState_) {
    case FadingState::FadeIn:
    case FadingState::FadeOut: removeFading(); break;
    case FadingState::Idle: break;
    case FadingState::Hidden: object()->setActive(true); break;
    case FadingState::Setup:
        if (canvasGroup_) removeFading();
        break;
    }
    // Its callback uses canvasGroup_, which is null outside of a fade, so it must not outlive the
    // fade-in.
    opening_.reset();
    currentFadingState_ = nextState;
    stateTimeCount_ = 0;
    switch (nextState) {
    case FadingState::FadeIn:
        addFading();
        canvasGroup_->setAlpha(0);
        opening_.emplace(AnimRoot(), [this](bool takesHits) { canvasGroup_->setTakesHits(takesHits); });
        break;
    // A fade-out that interrupts a fade-in starts from the place of rest at full size, not from
    // where the block had got to.
    case FadingState::FadeOut: addFading(); [[fallthrough]];
    case FadingState::Idle: place({0, 0}, 1); break;
    case FadingState::Hidden:
        if (DestroyWhenHidden())
            engine::destroyNow(object());
        else
            object()->setActive(false);
        break;
    case FadingState::Setup: Error::stop(""); break;
    }
}

// A group or picture that the object has itself is used, and left as it was.
void FadeIORootBase::addFading() {
    // A second call would take the group added by the first for the object's own, and
    // removeFading() would then leave it behind.
    if (canvasGroup_) return Error::stop("");
    engine::Object* root = AnimRoot()->object();
    canvasGroup_ = root->get<engine::CanvasGroup>();
    if (canvasGroup_)
        ownGroup_ = OwnGroup{canvasGroup_->alpha(), canvasGroup_->takesHits()};
    else
        canvasGroup_ = root->add<engine::CanvasGroup>();
    canvasGroup_->setTakesHits(false);
    // A mask needs a graphic to cut by. If the object has none, a picture is added for it and kept
    // invisible; a graphic of its own stays visible. An object with its own mask gets neither, and
    // mask_ stays null, so that mask is not removed later.
    if (UseMask() && !root->get<engine::Mask>()) {
        const bool hasPicture = root->get<engine::Graphic>();
        if (!hasPicture) maskImage_ = root->add<engine::Image>();
        mask_ = root->add<engine::Mask>();
        mask_->setShowsGraphic(hasPicture);
    }
    if (auto* events = engine::EventSystem::current()) events->enterAnew();
}

void FadeIORootBase::removeFading() {
    if (!canvasGroup_) return Error::stop("");
    if (mask_) engine::destroyNow(mask_);
    if (maskImage_) {
        // Fetched first, since the renderer is reached through the picture that is about to go.
        engine::Ref<engine::CanvasRenderer> renderer = maskImage_->canvasRenderer();
        engine::destroyNow(maskImage_);
        engine::destroyNow(renderer);
    }
    if (ownGroup_) {
        canvasGroup_->setAlpha(ownGroup_->alpha);
        canvasGroup_->setTakesHits(ownGroup_->takesHits);
    } else {
        engine::destroyNow(canvasGroup_);
    }
    ownGroup_.reset();
    canvasGroup_ = nullptr;
}

void FadeIORootBase::place(engine::Vector2 position, float scale) {
    AnimRoot()->setAnchoredPosition(position);
    AnimRoot()->setLocalScale({scale, scale, scale});
}

float FadeIORootBase::eased(float rate) const {
    // Cubic up to the charge rate, linear after it, and the two meet there. With 0.5, a rate of
    // 0.25 gives 0.25 * 0.25 = 0.0625, while 0.5 and above stay as they are. A charge rate near 0
    // would divide by almost nothing, so it means linear throughout.
    return chargeRate_ > 0.0001f ? rate * std::min(rate * rate / (chargeRate_ * chargeRate_), 1.0f) : rate;
}

void FadeIORootBase::eachUpdate() {
    stateTimeCount_ += Timer::Statics::unscaledFixedDeltaT(2, false);
    const float sign = fadeDirSign_ ? 1 : -1;
    if (currentFadingState_ == FadingState::FadeIn) {
        const float rate = stateTimeCount_ / FadeInTimeLength();
        // Written as a negation so that a time length of 0, which gives infinity or NaN, ends the
        // fade too.
        if (!(rate < 1)) return trans(FadingState::Idle);
        // The way left runs from 1 to 0. With a length of 100 and a positive sign, a way of 0.25
        // puts the block 25 along the direction with an alpha of 0.75.
        const float e = eased(rate), way = NTweener::easeOutQuart(1, 0, e);
        place(FadeDirection() * (sign * way * FadeInLength()), NTweener::easeOutQuart(FadeInSrcScale(), 1, e));
        canvasGroup_->setAlpha(1 - way);
    } else if (currentFadingState_ == FadingState::FadeOut) {
        const float rate = stateTimeCount_ / FadeOutTimeLength();
        if (!(rate < 1)) return trans(FadingState::Hidden);
        // Here it runs from 0 to -1, so with the same sign the block leaves on the side opposite
        // to the one it came from, and way + 1 falls from 1 to 0 as the alpha.
        const float e = eased(rate), way = NTweener::easeOutQuart(0, -1, e);
        place(FadeDirection() * (sign * way * FadeOutLength()), NTweener::easeIn(1, FadeOutDstScale(), e));
        canvasGroup_->setAlpha(way + 1);
    } else if (currentFadingState_ == FadingState::Setup) {
        Error::stop("初期化後に表示状態を確定してください : " + name());
    }
}

}
