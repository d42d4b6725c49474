/*
 * Fades two planes over the picture, a plain colour and a blur, each driven by a Task of its own.
 * play and playBlur first end what runs, then begin a fade that eachUpdate carries on; stop fades
 * whatever is shown to clear. A Task calls its callback when it ends, whether the fade got through
 * or was cut short.
 */
#include "battle/hud/banners/BattleFxFader.h"
#include "core/time/TimerStatics.h"
#include "ui/UIImageEx.h"

COMPONENT(BattleUI::Fx::BattleFxFader)

namespace BattleUI::Fx {

using engine::Colour;

void BattleFxFader::fields(engine::Fields& f) {
    f("collider_", collider_);
    f("img_", img_);
    f("imgPlaneAlterBlur_", imgPlaneAlterBlur_);
}

void BattleFxFader::Task::begin(UI::UIImageEx* image, Colour to, float time, Callback callback, bool isInactiveOnZero) {
    if (!image) return;
    image_ = image;
    // Starting from the present colour lets a new fade take over an unfinished one without a jump.
    from_ = image->colour();
    to_ = to;
    time_ = 0;
    endTime_ = time;
    isInactiveOnZero_ = isInactiveOnZero;
    callback_ = std::move(callback);
    image->object()->setActive(true);
    // With nothing to fade the callback runs now, still inside begin.
    if (from_ == to_) end();
}

void BattleFxFader::Task::update(float dt) {
    if (!image_) return;
    time_ += dt;
    // With an endTime_ of 0.2 and time_ at 0.05 the share is 0.25. An endTime_ of 0 gives 1 at the
    // first update, without a division by zero.
    const float share = endTime_ > 0 ? std::min(1.f, time_ / endTime_) : 1;
    image_->setColour(lerp(from_, to_, share));
    if (share == 1) end();
}

void BattleFxFader::Task::end() {
    // Image and callback are taken out first, so the callback can begin a new fade on this task
    // and a second end() does nothing. The colour stays where the fade has got to.
    const engine::Ref<UI::UIImageEx> image = std::exchange(image_, nullptr);
    if (!image) return;
    const Callback callback = std::exchange(callback_, nullptr);
    if (isInactiveOnZero_ && image->colour().a == 0) image->object()->setActive(false);
    if (callback) callback();
}

bool BattleFxFader::isShown(const engine::Ref<UI::UIImageEx>& plane) const {
    return plane && plane->object()->isActive();
}

void BattleFxFader::play(Colour colour, float time, Callback callback, bool isForceCutOff, bool isInActiveOnZero) {
    onRemove();
    if (!img_) return;
    img_->setForceCutoffRaycast(isForceCutOff);
    imgTask_.begin(img_, colour, time, std::move(callback), isInActiveOnZero);
}

void BattleFxFader::playBlur(Callback callback) {
    onRemove();
    if (!imgPlaneAlterBlur_) return;
    const Colour colour = imgPlaneAlterBlur_->colour();
    imgPlaneAlterBlur_->setColour(colour.withAlpha(0));
    blurTask_.begin(imgPlaneAlterBlur_, colour.withAlpha(0.5f), DEFAULT_FADE_TIME, std::move(callback), true);
}

void BattleFxFader::stop(float time, Callback callback) {
    const int count = isShown(img_) + isShown(imgPlaneAlterBlur_);
    if (count == 0) {
        onRemove();
        if (callback) callback();
        return;
    }
    // Both fades share one counter, so with two planes it goes from 2 to 1 to 0 and the callback
    // runs once, after the later one.
    const auto left = std::make_shared<int>(count);
    const auto countDown = [left, callback = std::move(callback)] {
        if (--*left == 0 && callback) callback();
    };
    if (isShown(img_)) {
        // begin would overwrite the callback of a running fade; ending that fade first still calls
        // it.
        imgTask_.end();
        imgTask_.begin(img_, Colour::clear(), time, countDown, true);
    }
    if (isShown(imgPlaneAlterBlur_)) {
        blurTask_.end();
        blurTask_.begin(imgPlaneAlterBlur_, imgPlaneAlterBlur_->colour().withAlpha(0), time, countDown, true);
    }
}

void BattleFxFader::onRemove() {
    imgTask_.end();
    blurTask_.end();
}

void BattleFxFader::eachUpdate() {
    const float dt = Timer::Statics::unscaledFixedDeltaT(2, false);
    imgTask_.update(dt);
    blurTask_.update(dt);
    if (collider_) collider_->setActive(isShown(img_) || isShown(imgPlaneAlterBlur_));
}

}
