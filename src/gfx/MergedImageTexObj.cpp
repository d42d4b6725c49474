/*
 * Puts a texture on the object's raw image and, with fadeIn_, raises its alpha from 0 to 1. The
 * fade is a subscription to the frame updates, kept in fadeInHandle_. Both a new picture and a
 * release go through stopFadeIn(), so an old fade cannot go on over them.
 */
#include "gfx/MergedImageTexObj.h"
#include "core/TimerStatics.h"
#include "engine/Image.h"
#include "math/NTweener.h"

COMPONENT(MergedTex::MergedImageTexObj)

namespace MergedTex {

static constexpr float FadeTime = 0.6f; // seconds

void MergedImageTexObj::fields(engine::Fields& f) {
    f("fixSizeToNativeSize_", fixSizeToNativeSize_);
    f("fadeIn_", fadeIn_);
}

engine::RawImage* MergedImageTexObj::RawImage() const { return object()->get<engine::RawImage>(); }

void MergedImageTexObj::created() {
    // An image that already has a texture stays visible, since no show() need follow to fade it
    // in.
    if (fadeIn_ && RawImage() && !RawImage()->texture()) setImgAlpha(0);
}

void MergedImageTexObj::show(engine::Texture* texture) {
    if (auto* image = RawImage()) {
        image->setTexture(texture);
        image->setUvRect({0, 0, 1, 1});
    }
    beginFadeIn();
}

void MergedImageTexObj::__releaseSpriteCore__() {
    if (auto* image = RawImage()) image->setTexture(nullptr);
    stopFadeIn(false);
}

void MergedImageTexObj::beginFadeIn() {
    // Ends a fade that still runs and sets the first alpha: 0 before a fade, 1 without one.
    stopFadeIn(!fadeIn_);
    if (!fadeIn_) return;
    fadeInHandle_ = engine::everyUpdate().subscribe([this, t = 0.f](engine::Unit) mutable {
        t += Timer::Statics::unscaledFixedDeltaT(2, false);
        // This drops the subscription from within its own call, so nothing captured may be used
        // afterwards.
        if (t > FadeTime) return stopFadeIn(true);
        setImgAlpha(PMath::NTweener::easeOutQuint(0, 1, t / FadeTime));
    });
}

void MergedImageTexObj::stopFadeIn(bool visible) {
    setImgAlpha(visible ? 1 : 0);
    fadeInHandle_ = nullptr;
}

void MergedImageTexObj::setImgAlpha(float a) {
    auto* image = RawImage();
    if (image) image->setColour(image->colour().withAlpha(a));
}

}
