/*
 * Moves and fades its object by one time counter. playAnim() sets the counter to 0, and
 * eachUpdate() adds time and places the object until the length is reached. setup() must come
 * before playAnim(), as it ends whatever runs.
 */
#include "boot/ResourcesFadingObject.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Canvas.h"

namespace Title {

COMPONENT(ResourcesFadingObject)

void ResourcesFadingObject::fields(engine::Fields& f) {
    f("alpha_", alpha_);
    f("fadeInLength_", fadeInLength_);
    f("fadeOutLength_", fadeOutLength_);
}

void ResourcesFadingObject::created() { canvasGroup_ = get<engine::CanvasGroup>(); }

void ResourcesFadingObject::started() {
    if (!isInitialized_) setup();
}

void ResourcesFadingObject::setup() {
    if (isInitialized_) throw std::logic_error("a fading object is set up once");
    isInitialized_ = true;
    // Far beyond the default lengths of 0.35 and 0.1.
    timeCnt_ = 100; // nothing runs
}

void ResourcesFadingObject::setAlpha(float alpha) {
    alpha_ = alpha;
    canvasGroup_->setAlpha(alpha);
}

void ResourcesFadingObject::place(float y, float alpha) {
    rectTransform()->setAnchoredPosition({rectTransform()->anchoredPosition().x, y});
    setAlpha(alpha);
}

void ResourcesFadingObject::eachUpdate() {
    // A length of 0 is complete at once, so it never becomes the divisor below.
    if (isAnimComplete()) return;
    timeCnt_ += Timer::Statics::fixedDeltaT(2, false);
    // Cut off at 1, so the last step lands exactly on the end.
    const float t = std::min(timeCnt_ / (isFadeIn_ ? fadeInLength_ : fadeOutLength_), 1.0f);
    if (isFadeIn_) {
        const float rest = t - 1;
        // Half way y is -83 * 0.25 = -20.75 and alpha 1 - 0.03125 = 0.96875.
        place(SLIDE_OFFSET_Y * (1 - t * (2 - t)), 1 + rest * rest * rest * rest * rest);
    } else {
        // Half way y is -41.5 and alpha 0.5.
        place(SLIDE_OFFSET_Y * t, 1 - t);
    }
}

}
