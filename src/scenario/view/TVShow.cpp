/*
 * Shows caption lines that share one animator for coming and going. A text set while they are
 * shown runs a routine that moves the line's plate from its start to its end values; otherwise the
 * text is just put in place. Each line keeps its running opening, which is stopped before another
 * text or hiding takes over.
 */
#include "scenario/view/TVShow.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "scenario/view/TextBgFitter.h"
#include "ui/UIImageEx.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

COMPONENT(TVShow)

template <class T>
void TVShow::TelopAnim<T>::fields(engine::Fields& f) {
    f("enabled", enabled);
    f("curve", curve);
    f("from", from);
    f("to", to);
}

void TVShow::Info::fields(engine::Fields& f) {
    f("uiText", uiText);
    f("uiImage", uiImage);
    f("cg", cg);
    f("fitter", fitter);
    f("speed", speed);
    f("posAnim", posAnim);
    f("scaleAnim", scaleAnim);
    f("rotAnim", rotAnim);
    f("colorAnim", colorAnim);
    f("alphaAnim", alphaAnim);
}

void TVShow::fields(engine::Fields& f) {
    f("anim_", anim_, "ToIn!: In; ToOut!: Out");
    f("telop_", telop_);
}

void TVShow::started() {
    for (Info& line : telop_) line.hide();
    isShow_ = false;
}

void TVShow::setTelop(int index, const std::string& text) {
    if (index < 0 || size_t(index) >= telop_.size()) return;
    Info& line = telop_[size_t(index)];
    if (text.empty()) return line.hide();
    line.opening.stop();
    // The speed is a divisor in open, so a line with 0 must not get there.
    if (isShow_ && line.speed > 0)
        line.opening = start(open(size_t(index), text));
    else
        line.setMsg(text);
}

// Takes the text by value, since the routine can outlive the caller's string.
engine::Routine TVShow::open(size_t index, std::string text) {
    telop_[index].setMsg(text);
    for (float t = 0, share = 0; share < 1;) {
        // The first step follows the text without a frame between, so an enabled alpha curve
        // replaces the full alpha of setMsg at once. With a speed of 0.5, t = 0.1 gives a share of
        // 0.2; the clamp makes the last share exactly 1.
        if (t > 0) co_await engine::nextFrame();
        t += Timer::Statics::fixedDeltaT(2, false);
        share = engine::clamp01(t / telop_[index].speed);
        telop_[index].openTo(share);
    }
}

void TVShow::show() {
    if (!std::exchange(isShow_, true)) anim_->setTrigger("ToIn");
}

void TVShow::hide() {
    if (std::exchange(isShow_, false)) anim_->setTrigger("ToOut");
}

// --- a line

void TVShow::Info::hide() {
    // Stopped first, or the opening's next step could raise the alpha again.
    opening.stop();
    if (cg) cg->setAlpha(0);
}

void TVShow::Info::setMsg(const std::string& text) {
    if (uiText) uiText->setText(text);
    if (fitter) fitter->fit();
    if (cg) cg->setAlpha(1);
}

void TVShow::Info::openTo(float share) {
    const auto at = [share](const auto& anim) {
        // Unclamped, so a curve may overshoot: 1.2 between 0 and 10 gives 12.
        return engine::lerpUnclamped(anim.from, anim.to, anim.curve.evaluate(share));
    };
    if (uiImage) {
        engine::Transform* plate = uiImage->transform();
        if (posAnim.enabled) plate->setLocalPosition(at(posAnim));
        if (scaleAnim.enabled) plate->setLocalScale(at(scaleAnim));
        if (rotAnim.enabled) plate->setLocalAngles(at(rotAnim));
        if (colorAnim.enabled) uiImage->setColour(at(colorAnim));
    }
    if (cg && alphaAnim.enabled) cg->setAlpha(at(alphaAnim));
}

}
