/*
 * Runs the animations by which a window comes and goes, and carries the opacity they write over to
 * the canvas group. setup() must come before playing; the first one in the program also measures
 * the states' lengths into tables that all instances share. playAnim() hands a state to
 * AnimatorRapper, eachUpdate() counts down a delayed start, and callers poll isAnimComplete(),
 * which switches the animator off at the end.
 */
#include "ui/windows/FadingObject.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"

namespace Sub::UI::SimpleWindow {

COMPONENT(FadingObject)

using engine::NameId;

static constexpr NameId fadeInComplete("FadeIn_Complete"), fadeOutComplete("FadeOut_Complete");

struct AnimStateInfo {
    NameId nameHash;
    float length = 0; // seconds
};
// The order follows the enum, whose number infoOf() takes as the index; a new animation needs the
// enum, the table and the bound there changed together.
static AnimStateInfo fadeInAnimStatesInfo_g[] = {
    {"FadeIn_SlideUp1"}, {"FadeIn_SlideRight1"}, {"FadeIn_SlideRollUp1"}, {"FadeIn_ZoomOut1"}};
static AnimStateInfo fadeOutAnimStatesInfo_g[] = {
    {"FadeOut_SlideDown1"}, {"FadeOut_SlideRight1"}, {"FadeOut_SlideRollDown1"}, {"FadeOut_ZoomOut1"}};
static bool animStatesInfoIsInitialized_g = false;

template <class Anim>
static const AnimStateInfo& infoOf(const AnimStateInfo (&all)[4], Anim anim) {
    if (int(anim) < 0 || int(anim) > 3) throw std::out_of_range("no such window animation");
    return all[int(anim)];
}

// --- the animator

FadingObject::AnimatorRapper::AnimatorRapper(engine::Animator* animator) : animator_(animator) {}

void FadingObject::AnimatorRapper::play(NameId state) {
    animator_->setEnabled(true);
    animator_->play(state, -1, 0);
}

void FadingObject::AnimatorRapper::playAnim(NameId state, float delayTimeSpan) {
    nextAnim_ = {};
    delayTimeLeft_ = 0;
    if (!animator_->hasState(state)) { // its window must not wait for ever
        Diagnostics::Error::stop("a window's animator lacks a state");
        // isAnimComplete() takes a disabled animator for a finished one.
        animator_->setEnabled(false);
    } else if (delayTimeSpan <= 0) {
        play(state);
        // Applies the state at once, so that current() doesn't still tell of an earlier, completed
        // one.
        animator_->update(0);
    } else {
        nextAnim_ = state;
        delayTimeLeft_ = delayTimeSpan;
    }
}

void FadingObject::AnimatorRapper::update(float deltaTime) {
    // The start comes one update after the delay has run out: 0.01 s at 0.016 s a frame falls to
    // -0.006 in the first update, and the second plays.
    if (delayTimeLeft_ > 0)
        delayTimeLeft_ -= deltaTime;
    else if (nextAnim_)
        play(std::exchange(nextAnim_, {}));
}

bool FadingObject::AnimatorRapper::isAnimComplete() {
    // Comes before the checks of the animator, which may still be off or in a completed state from
    // the last animation.
    if (nextAnim_) return false;
    if (!animator_->isEnabled()) return true;
    const engine::StateInfo now = animator_->current();
    if (!now.is(fadeInComplete) && !now.is(fadeOutComplete)) return false;
    // Once off, it writes alpha_ no more, and later calls return true above.
    animator_->setEnabled(false);
    return true;
}

// --- the object

void FadingObject::fields(engine::Fields& f) { f("alpha_", alpha_); }

void FadingObject::created() {
    canvasGroup_ = get<engine::CanvasGroup>();
    animator_ = AnimatorRapper(get<engine::Animator>());
    alpha_ = 1;
}

void FadingObject::started() {
    if (!isInitialized_) setup();
}

void FadingObject::setup() {
    if (isInitialized_) throw std::logic_error("a fading object is set up once");
    canvasGroup_->setAlpha(alpha_);
    if (!std::exchange(animStatesInfoIsInitialized_g, true)) {
        engine::Animator& animator = *animator_.Animator();
        // Playing the states below can overwrite alpha_, so it is kept here and put back at the
        // end.
        const float alpha = alpha_;
        for (auto* all : {&fadeInAnimStatesInfo_g, &fadeOutAnimStatesInfo_g})
            for (AnimStateInfo& each : *all) {
                animator.play(each.nameHash);
                animator.update(0);
                each.length = animator.current().length;
            }
        animator.play(fadeOutComplete);
        animator.update(0);
        setAlpha(alpha);
    }
    isInitialized_ = true;
}

void FadingObject::mustBeSetUp() const {
    if (!isInitialized_) throw std::logic_error("the fading object isn't set up yet");
}

void FadingObject::setAlpha(float alpha) {
    alpha_ = alpha;
    canvasGroup_->setAlpha(alpha);
}

void FadingObject::playAnim(FadeInAnim anim) {
    mustBeSetUp();
    animator_.playAnim(infoOf(fadeInAnimStatesInfo_g, anim).nameHash, 0.01f);
}

void FadingObject::playAnim(FadeOutAnim anim) {
    mustBeSetUp();
    animator_.playAnim(infoOf(fadeOutAnimStatesInfo_g, anim).nameHash);
}

bool FadingObject::isAnimComplete() {
    mustBeSetUp();
    return animator_.isAnimComplete();
}

float FadingObject::getTimeLength(FadeInAnim anim) const {
    mustBeSetUp();
    return infoOf(fadeInAnimStatesInfo_g, anim).length;
}
float FadingObject::getTimeLength(FadeOutAnim anim) const {
    mustBeSetUp();
    return infoOf(fadeOutAnimStatesInfo_g, anim).length;
}

void FadingObject::eachUpdate() {
    animator_.update(Timer::Statics::unscaledFixedDeltaT(2, false));
    // The animations change just the field; this brings it to the canvas group.
    setAlpha(alpha_);
}

}
