#include "ui/motion/RichLoopAnim.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/widgets/Canvas.h"
#include "ui/UIImageEx.h"
#include <cmath>

namespace Common::UI {

COMPONENT(RichLoopAnim)

template <class T>
void RichLoopAnim::Anim<T>::fields(engine::Fields& f) {
    f("enabled", enabled);
    f("curve", curve);
    f("from", from);
    f("to", to);
}

void RichLoopAnim::Info::fields(engine::Fields& f) {
    f("trans", trans);
    f("uiImage", uiImage);
    f("cg", cg);
    f("speed", speed);
    f("posAnim", posAnim);
    f("scaleAnim", scaleAnim);
    f("rotAnim", rotAnim);
    f("sizeAnim", sizeAnim);
    f("colorAnim", colorAnim);
    f("alphaAnim", alphaAnim);
}

void RichLoopAnim::fields(engine::Fields& f) {
    f("targets_", targets_);
    f("playMode", playMode);
    f("playOnEnable_", playOnEnable_);
}

void RichLoopAnim::Info::update(double time, bool loop) {
    if (speed <= 0) return;
    const float share =
        std::clamp(float((loop ? std::fmod(time, speed) : std::min(time, double(speed))) / speed), 0.f, 1.f);
    const auto at = [share](const auto& anim) {
        return anim.from + (anim.to - anim.from) * anim.curve.evaluate(share); // a curve may go beyond both
    };
    engine::RectTransform* rect = trans ? trans->asRect() : nullptr;
    if (posAnim.enabled && trans) trans->setLocalPosition(at(posAnim));
    if (scaleAnim.enabled && trans) trans->setLocalScale(at(scaleAnim));
    if (rotAnim.enabled && trans) trans->setLocalAngles(at(rotAnim));
    if (sizeAnim.enabled && rect) rect->setSizeDelta(at(sizeAnim));
    if (colorAnim.enabled && uiImage)
        uiImage->setColour(engine::lerpUnclamped(colorAnim.from, colorAnim.to, colorAnim.curve.evaluate(share)));
    if (!alphaAnim.enabled) return;
    if (cg)
        cg->setAlpha(at(alphaAnim));
    else if (uiImage)
        uiImage->setAlpha(at(alphaAnim));
}

void RichLoopAnim::play() {
    isPlaying_ = true;
    localTime_ = 0;
    step();
}
void RichLoopAnim::stop() { isPlaying_ = false; }

void RichLoopAnim::enabled() {
    if (playOnEnable_) play();
}

void RichLoopAnim::eachUpdate() {
    if (!isPlaying_) return;
    localTime_ += Timer::Statics::unscaledFixedDeltaT(2, false);
    step();
}

void RichLoopAnim::step() {
    const double time = playMode == PlayMode::FixedTimeLoop ? engine::Time::unscaledTime() : localTime_;
    for (Info& info : targets_) info.update(time, playMode != PlayMode::Once);
}

}
