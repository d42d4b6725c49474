/*
 * Runs four tracks, two for position, one for scale and one for alpha, from one shared clock.
 * play() rewinds it and shows the first values at once; eachUpdate() then adds the frame's time
 * and lets updateCore() write the tracks that have not finished. When all have finished, the run
 * either ends with the callback or begins again.
 */
#include "battle/hud/SimpleAnim.h"
#include "base/EnumNames.h"
#include "core/time/AppTime.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Graphic.h"

namespace BattleUI {
ENUM_NAMES(SimpleAnimType, {"Once", 0}, {"Repeat", 1})
}
COMPONENT(BattleUI::SimpleAnim)

namespace BattleUI {

void SimpleAnim::Anim::fields(engine::Fields& f) {
    f("isUse_", isUse_);
    f("curve_", curve_);
    f("from_", from_);
    f("to_", to_);
    f("duration_", duration_);
}

void SimpleAnim::Anim::set(float from, float to) {
    from_ = from;
    to_ = to;
    isUse_ = true;
    isFinish_ = false;
}

// The curve turns the share of the duration that has passed into a factor between from_ and to_.
// From 10 to 30 over 2 seconds, an elapsed 0.5 asks the curve at 0.25; if it answers 0.25, the
// value is 15. Without a positive duration the share is 1 at once.
float SimpleAnim::Anim::get(float elapsedTime) {
    const float share = duration_ > 0 ? engine::clamp01(elapsedTime / duration_) : 1;
    if (share >= 1) isFinish_ = true;
    return from_ + (to_ - from_) * curve_.evaluate(share);
}

void SimpleAnim::fields(engine::Fields& f) {
    f("type_", type_);
    f("autoPlayOnEnable_", autoPlayOnEnable_);
    f("delayFromStartSec_", delayFromStartSec_);
    f("posX_", posX_);
    f("posY_", posY_);
    f("alpha_", alpha_);
    f("scale_", scale_);
    f("img_", img_);
    f("canvas_", canvas_);
    f("onEndAciveObjs_", onEndAciveObjs_);
}

void SimpleAnim::enabled() {
    // The search happens on the first enabling only, and only if alpha is in use by then and
    // nothing was assigned.
    if (!std::exchange(isInitialized_, true) && alpha_.isUse_ && !img_ && !canvas_) {
        canvas_ = get<engine::CanvasGroup>();
        if (!canvas_) img_ = get<engine::Graphic>();
    }
    if (autoPlayOnEnable_) play();
}

void SimpleAnim::play() {
    isPlay_ = true;
    elapsedTime_ = 0;
    setOnEndActiveObjs(false);
    reset();
    updateCore(0);
}

void SimpleAnim::stop(bool isReset) {
    isPlay_ = false;
    if (!isReset) return;
    reset();
    updateCore(0);
}

void SimpleAnim::reset() {
    for (Anim* track : {&posX_, &posY_, &alpha_, &scale_}) track->reset();
}

void SimpleAnim::setOnEndActiveObjs(bool isActive) {
    for (const auto& object : onEndAciveObjs_)
        if (object) object->setActive(isActive);
}

void SimpleAnim::eachUpdate() {
    if (!isPlay_) return;
    // The end is noticed one update after the last values were written.
    if (posX_.IsFinish() && posY_.IsFinish() && alpha_.IsFinish() && scale_.IsFinish()) {
        if (type_ == Type::Once) {
            // Cleared before the callback, which may call play() and keep it running.
            isPlay_ = false;
            if (auto callback = callback_) callback();
            setOnEndActiveObjs(true);
            return;
        }
        // The delay counts once: later rounds start just behind it.
        elapsedTime_ = autoPlayOnEnable_ ? delayFromStartSec_ : 0;
        reset();
    }
    elapsedTime_ += Common::AppTime::DeltaTime();
    updateCore(autoPlayOnEnable_ ? std::max(0.f, elapsedTime_ - delayFromStartSec_) : elapsedTime_);
}

void SimpleAnim::updateCore(float time) {
    engine::Vector2 position = rectTransform()->anchoredPosition();
    // A finished or unused track leaves its axis as it is.
    if (!posX_.IsFinish()) position.x = posX_.get(time);
    if (!posY_.IsFinish()) position.y = posY_.get(time);
    if (!scale_.IsFinish()) {
        const float scale = scale_.get(time);
        transform()->setLocalScale({scale, scale, 0});
    }
    rectTransform()->setAnchoredPosition(position);
    if (!alpha_.IsFinish()) setAlpha(alpha_.get(time));
}

void SimpleAnim::setAlpha(float alpha) {
    if (img_)
        img_->setAlpha(alpha);
    else if (canvas_)
        canvas_->setAlpha(alpha);
}

}
