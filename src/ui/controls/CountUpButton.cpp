/*
 * Runs a step when the button is pressed and repeats it at a rising rate while it is held. Each
 * frame advances one clock, then goes to press() or release(); the clock measures the hold while
 * pressed and the fade afterwards, and restarts at each change. The main image switches its sprite
 * at once, while a copy of it fades the pressed look out.
 */
#include "ui/controls/CountUpButton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Texture.h"
#include "gfx/effects/ButtonParticleManager.h"
#include "math/NTweener.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include <cmath>

namespace Common::UI {

COMPONENT(CountUpButton)

void CountUpButton::fields(engine::Fields& f) {
    f("img_", img_);
    f("normalSprite_", normalSprite_);
    f("pressedSprite_", pressedSprite_);
    f("disabledSprite_", disabledSprite_);
    f("processSeName", processSeName);
    f("disableSeName_", disableSeName_);
}

void CountUpButton::created() { initialize(); }

void CountUpButton::initialize() {
    // setIsInteractive() may come before created(), so both lead here and only the first call
    // makes the copy.
    if (std::exchange(isInitialized_, true)) return;
    pic_ = get<::UI::UIGraphicPointerInsideChecker>();
    img_->setSprite(normalSprite_.get());
    engine::Object* copy = engine::instantiate(img_->object(), img_->transform()->parent());
    copy->transform()->setSiblingIndex(img_->transform()->siblingIndex() + 1);
    copy->setActive(false);
    subImg_ = copy->get<::UI::UIImageEx>();
}

void CountUpButton::setIsInteractive(bool isInteractive) {
    initialize();
    if (isInteractive == interactive_) return;
    interactive_ = isInteractive;
    timecount_ = 10000; // nothing fades any more
    isPressedLast_ = false;
    img_->setSprite(isInteractive ? normalSprite_.get() : disabledSprite_.get());
    setScale(img_.get(), 1);
    subImg_->object()->setActive(false);
}

void CountUpButton::setScale(::UI::UIImageEx* img, float scale) {
    const engine::Vector3 now = img->transform()->localScale();
    img->transform()->setLocalScale({std::copysign(scale, now.x), std::copysign(scale, now.y), scale});
}

void CountUpButton::callProcess() {
    if (!processSeName.empty()) Sound::Player::playSE(processSeName);
    // Runs a copy, since the step may replace onProcess or destroy its owner while it is running.
    if (auto step = onProcess) step();
}

void CountUpButton::press() {
    if (!interactive_) {
        // One sound for each press: the flag stays set until release() clears it.
        if (!isDisableSe_ && !isPressedLast_) {
            Sound::Player::playSE(disableSeName_);
            isDisableSe_ = true;
        }
        return;
    }
    const engine::Ref<CountUpButton> self(this); // a step may close the window, or disable the button
    if (!isPressedLast_) {
        timecount_ = 0;
        isPressedLast_ = true;
        img_->setSprite(pressedSprite_.get());
        setScale(img_.get(), PRESSED_SCALE);
        subImg_->object()->setActive(false);
        lastSprintPressTime_ = 0;
        Fx::ButtonParticleManager::tryPlay(Fx::ButtonParticleManager::Type::Default,
                                           fingerInput_.LastDraggedParam.srcPos);
        callProcess();
        if (!self || !interactive_) return;
    }
    const float held = std::clamp(timecount_ / PRESSING_SPRINT_MAX_TIMELENGTH, 0.f, 1.f);
    const float speed = PMath::NTweener::easeInQuad(0, PRESSING_SPRINT_MAX_SPD, held);
    // The speed grows with the square of the hold: 12.5 steps a second after 0.85 s, 50 from 1.7 s
    // on. The first repeat comes after about 0.39 s, when the interval first fits into the time
    // held. The test for 0 guards the division, and a frame runs at most one repeat.
    if (speed > 0 && 1 / speed < timecount_ - lastSprintPressTime_) {
        lastSprintPressTime_ = timecount_;
        callProcess();
    }
}

void CountUpButton::release() {
    if (!interactive_) {
        isDisableSe_ = false;
        return;
    }
    if (std::exchange(isPressedLast_, false)) {
        timecount_ = 0;
        img_->setSprite(normalSprite_.get());
        subImg_->setSprite(pressedSprite_.get());
    }
    // Half-way, at 0.19 s, the copy has half its alpha and both images a scale of about 0.97.
    const float share = timecount_ / PRESSED_FADEOUT_TIMELENGTH;
    const bool isFading = share < 1;
    const float scale = isFading ? PMath::NTweener::easeOutCirc(PRESSED_SCALE, 1, share) : 1;
    subImg_->object()->setActive(isFading);
    subImg_->setColour({1, 1, 1, isFading ? 1 - share : 0});
    setScale(subImg_.get(), scale);
    setScale(img_.get(), scale);
}

void CountUpButton::eachUpdate() {
    // Asked first, so that the answer already holds for this frame's press.
    if (updateIntera) setIsInteractive(updateIntera());
    timecount_ += Timer::Statics::fixedDeltaT(2, false);
    fingerInput_.update(pic_->IsPointerInside());
    // Leaving the image counts as a release even while the finger is still down.
    if (fingerInput_.IsLastDragged && pic_->IsPointerInside())
        press();
    else
        release();
}

}
