/*
 * Draws a button's states by swapping sprites, colours and a root scale, and fades the pressed or
 * tapped look out after a press. transition notes the old and new state and calls apply and
 * applyRoot for what changes at once; eachUpdate then moves the rest along for
 * PRESSED_FADE_OUT_TIME_LENGTH. With fading on, created gives each target image a child cover that
 * takes over the old sprite and turns transparent above the new one. The fade runs only while
 * lastState_ is Pressed, so apply, applyRoot and eachUpdate all hang on that field.
 */
#include "ui/controls/UIFlipButton.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/Object.h"
#include "engine/widgets/Image.h"
#include "math/NTweener.h"

namespace UI {

COMPONENT(UIFlipButton)
DATA_ASSET(UIFlipButtonOverwriteParam)

namespace {

template <class Info>
void looks(Info& info, engine::Fields& f) {
    f("normalVisible_", info.visible_[UIFlipButton::Normal]);
    f("pressedVisible_", info.visible_[UIFlipButton::Pressed]);
    f("disabledVisible_", info.visible_[UIFlipButton::Disabled]);
    f("tappedVisible_", info.visible_[UIFlipButton::Tapped]);
    f("useNormalVisible_", info.use_[UIFlipButton::Normal]);
    f("usePressedVisible_", info.use_[UIFlipButton::Pressed]);
    f("useDisabledVisible_", info.use_[UIFlipButton::Disabled]);
    f("useTappedVisible_", info.use_[UIFlipButton::Tapped]);
}

}

void UIFlipButton::ChangeVisibleInfo::ChangeInfo::fields(engine::Fields& f) {
    f("sprite_", sprite_);
    f("color_", color_);
    f("useColor_", useColor_);
}
void UIFlipButton::ChangeVisibleInfo::fields(engine::Fields& f) {
    f("targetObject_", targetObject_);
    looks(*this, f);
}
void UIFlipButton::ChangeRootVisibleInfo::ChangeInfo::fields(engine::Fields& f) {
    f("useScale_", useScale_);
    f("scale_", scale_);
}
void UIFlipButton::ChangeRootVisibleInfo::fields(engine::Fields& f) { looks(*this, f); }

void UIFlipButton::fields(engine::Fields& f) {
    UIButtonEx::fields(f);
    f("animRoot_", animRoot_);
    f("overwriteParam_", overwriteParam_);
    f("changeVisibleObjectList_", changeVisibleObjectList_, 0);
    f("changeRootVisibleInfo_", changeRootVisibleInfo_);
    f("usePressedFadeOut_", usePressedFadeOut_);
}

void UIFlipButtonOverwriteParam::fields(engine::Fields& f) {
    f("changeVisibleObjectList_", changeVisibleObjectList_);
    f("changeRootVisibleInfo_", changeRootVisibleInfo_);
    f("usePressedFadeOut_", usePressedFadeOut_);
    f("tappedParticleMode_", tappedParticleMode_);
    f("tappedParticleType_", tappedParticleType_);
    f("tappedParticleSystem_", tappedParticleSystem_);
    f("tappedSE_", tappedSE_);
}

void UIFlipButton::created() {
    UIButtonEx::created();
    setLook(Look::None);
    if (overwriteParam_) {
        const UIFlipButtonOverwriteParam& shared = *overwriteParam_;
        // Entries pair up by index: with three here and two in the shared list, the third keeps
        // its own look.
        size_t count = std::min(changeVisibleObjectList_.size(), shared.changeVisibleObjectList_.size());
        for (size_t i = 0; i < count; ++i) {
            // The copy overwrites the target as well, so this button's own part is saved and put
            // back.
            auto target = changeVisibleObjectList_[i].targetObject_;
            changeVisibleObjectList_[i] = shared.changeVisibleObjectList_[i];
            changeVisibleObjectList_[i].targetObject_ = target;
        }
        changeRootVisibleInfo_ = shared.changeRootVisibleInfo_;
        usePressedFadeOut_ = shared.usePressedFadeOut_;
        tappedParticleMode_ = shared.tappedParticleMode_;
        tappedParticleType_ = shared.tappedParticleType_;
        tappedParticleSystem_ = shared.tappedParticleSystem_;
    }
    if (currentState_ != Normal) { // it was disabled before it had its looks
        for (auto& info : changeVisibleObjectList_) apply(info, currentState_);
        applyRoot(currentState_);
    }
    if (!usePressedFadeOut_) return;
    for (auto& info : changeVisibleObjectList_) {
        auto* image = dynamic_cast<engine::Image*>(info.targetObject_.get());
        if (!image) continue;
        engine::Object* object = engine::Object::createRect("__UIFlipButton__SubImage", image->transform());
        // First among the children, so that it covers its image but not what lies on top of that.
        object->transform()->setFirst();
        object->rect()->stretch();
        auto* cover = object->add<engine::Image>();
        if (image->hasOwnMaterial()) cover->setMaterial(image->material());
        cover->setType(image->type());
        // The cover must not catch touches meant for the button beneath it.
        cover->setTakesHits(false);
        cover->setEnabled(false);
        fadeSubImages_[image->instanceId()] = cover;
    }
}

engine::RectTransform* UIFlipButton::AnimRootTrans() const { return animRoot_ ? animRoot_.get() : rectTransform(); }

// Shares the other button's targets and covers, so call it after other.created(), which makes
// those covers. The scales aren't copied: this button's own changeRootVisibleInfo_ works on the
// given animRoot.
void UIFlipButton::mimic(const UIFlipButton& other, engine::RectTransform* animRoot) {
    animRoot_ = animRoot;
    changeVisibleObjectList_ = other.changeVisibleObjectList_;
    fadeSubImages_ = other.fadeSubImages_;
}

const std::string& UIFlipButton::TappedSE() const {
    // created doesn't copy the shared sound; it is looked up here, and only for a button without
    // its own.
    return tappedSE_.empty() && overwriteParam_ ? overwriteParam_->tappedSE_ : tappedSE_;
}

void UIFlipButton::apply(const ChangeVisibleInfo& info, LookOf state) {
    const auto* look = info.look(state);
    if (!look || !info.targetObject_) return;
    const bool fading = lastState_ == Pressed && usePressedFadeOut_;
    if (auto* image = dynamic_cast<engine::Image*>(info.targetObject_.get())) {
        if (look->sprite_) {
            // An image without a cover yields null here and simply changes its sprite.
            if (auto cover = fadeSubImages_[image->instanceId()]) {
                if (fading) {
                    // The cover has to take the old sprite and colour before the image gets the
                    // new ones below.
                    cover->setSprite(image->sprite());
                    cover->setColour(image->colour());
                }
                cover->setEnabled(fading);
            }
            image->setSprite(look->sprite_);
        }
        // With a new sprite the cover hides the change, so the colour is set at once; without one,
        // fade blends it.
        if (look->useColor_ && !(fading && !look->sprite_)) image->setColour(look->color_);
    } else if (auto* graphic = dynamic_cast<engine::Graphic*>(info.targetObject_.get())) {
        if (look->useColor_ && !fading) graphic->setColour(look->color_);
    } else {
        throw Diagnostics::SystemError();
    }
}

void UIFlipButton::applyRoot(LookOf state) {
    const auto* look = changeRootVisibleInfo_.look(state);
    // After a press eachUpdate moves the scale, so setting it here would make it jump.
    if (!look || !look->useScale_ || (lastState_ == Pressed && usePressedFadeOut_)) return;
    AnimRootTrans()->setLocalScale({look->scale_.x, look->scale_.y, 1});
}

void UIFlipButton::transition(State state, bool instant) {
    UIButtonEx::transition(state, instant);
    // Every other state of the base counts as Normal, so moves among those end at the next line.
    LookOf now = state == State::Pressed ? Pressed : state == State::Disabled ? Disabled : Normal;
    if (now == currentState_) return;
    // Set before apply and applyRoot, which read lastState_ to tell whether a press is fading.
    lastState_ = std::exchange(currentState_, now);
    for (auto& info : changeVisibleObjectList_) apply(info, now);
    applyRoot(now);
    if (now == Pressed) isTappedFadeOut_ = false;
    stateTimeCount_ = 0;
}

// The tapped look stays above the normal one and fades.
void UIFlipButton::showTappedAnim() {
    isTappedFadeOut_ = true;
    for (auto& info : changeVisibleObjectList_) {
        // When a press has just ended with fading on, the first call gives the image the tapped
        // sprite; the second hands that sprite to the cover and puts the normal one below.
        apply(info, Tapped);
        apply(info, Normal);
    }
    applyRoot(Tapped);
    applyRoot(Normal);
}

void UIFlipButton::pointerClick(engine::PointerEvent& event) {
    if (checkPointerClickIsEnable(event) && isInteractable()) showTappedAnim();
    UIButtonEx::pointerClick(event);
}
void UIFlipButton::forcePress() {
    showTappedAnim();
    UIButtonEx::forcePress();
}
void UIFlipButton::forcePress(engine::Vector2 screenPos) {
    showTappedAnim();
    UIButtonEx::forcePress(screenPos);
}

void UIFlipButton::disabled() {
    UIButtonEx::disabled();
    // At the limit but not past it: eachUpdate tests with >, so one more update runs, at rate 1,
    // and settles the final look.
    stateTimeCount_ = PRESSED_FADE_OUT_TIME_LENGTH;
}

void UIFlipButton::eachUpdate() {
    if (lastState_ != Pressed || !usePressedFadeOut_ || stateTimeCount_ > PRESSED_FADE_OUT_TIME_LENGTH) return;
    stateTimeCount_ += Timer::Statics::unscaledFixedDeltaT(2, false);
    // 0.19 s into the fade this is 0.5; from 0.38 s on the rate is held at 1.
    const float time = stateTimeCount_ / PRESSED_FADE_OUT_TIME_LENGTH;
    const float rate = time < 1 ? PMath::NTweener::easeOutCirc(0, 1, time) : 1;
    for (auto& info : changeVisibleObjectList_) fade(info, rate);

    const auto* tapped = isTappedFadeOut_ ? changeRootVisibleInfo_.look(Tapped) : nullptr;
    const auto* from = tapped ? tapped : changeRootVisibleInfo_.look(Pressed);
    const auto* to = changeRootVisibleInfo_.look(currentState_);
    if (!from || !to || !to->useScale_) return;
    engine::Vector2 scale = to->scale_;
    if (time < 1 && from->useScale_)
        scale = lerp(from->scale_, to->scale_, PMath::NTweener::easeOutPoweredX(0, 1, time, 1000));
    AnimRootTrans()->setLocalScale({scale.x, scale.y, 1});
}

void UIFlipButton::fade(const ChangeVisibleInfo& info, float rate) {
    const auto* tapped = isTappedFadeOut_ ? info.look(Tapped) : nullptr;
    const auto* from = tapped ? tapped : info.look(Pressed);
    const auto* to = info.look(currentState_);
    // A part blends only if both ends have a look; otherwise it stays as apply left it.
    if (!from || !to) return;
    if (!info.targetObject_) return Diagnostics::Error::warn("invalid null is set to target:" + name());
    auto* graphic = dynamic_cast<engine::Graphic*>(info.targetObject_.get());
    if (!graphic) return Diagnostics::Error::warn("invalid object is set to target:" + name());
    auto* image = dynamic_cast<engine::Image*>(graphic);
    if (image && to->sprite_) {
        engine::Ref<engine::Image> cover = fadeSubImages_[image->instanceId()];
        if (!cover) return;
        const engine::Colour colour = from->useColor_ ? from->color_ : image->colour();
        // A cover of alpha 0.8 at rate 0.25 is drawn with 0.6; near 1 it is switched off and waits
        // for the next press.
        if (rate <= 0.999f)
            cover->setColour(colour.withAlpha(colour.a * (1 - rate)));
        else
            cover->setEnabled(false);
    } else if (to->useColor_) {
        const bool blends = rate < 1 && from->useColor_;
        graphic->setColour(blends ? engine::lerpUnclamped(from->color_, to->color_, rate) : to->color_);
    }
}

}
