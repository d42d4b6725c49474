/*
 * Puts a whole texture or a part of an atlas page on the raw image beside it, and fades it in
 * through a subscription to the frame update. Both ways of showing end in beginFadeIn, while
 * letting go ends in stopFadeIn, which sets the alpha and drops the subscription.
 */
#include "gfx/textures/MergedImageTexObj.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Image.h"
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
    if (RawImage() && !RawImage()->texture()) setImgAlpha(0);
}

void MergedImageTexObj::show(engine::Texture* texture) {
    if (auto* image = RawImage()) {
        image->setTexture(texture);
        image->setUvRect({0, 0, 1, 1});
    }
    beginFadeIn();
}

// Half a texel less, so that no neighbour on the page shines in.
void MergedImageTexObj::showPart(const Part& part) {
    if (auto* image = RawImage()) {
        // One texel serves both axes because the pages are square. A 32 by 16 part is drawn as 31
        // by 14.5 texels, and the native size below loses the same 1 and 1.5, so the picture isn't
        // stretched.
        const float texel = 1 / float(part.page->height());
        image->setTexture(part.page);
        image->setUvRect(
            {part.uvOffset.x, part.uvOffset.y + 0.5f * texel, part.uvScale.x - texel, part.uvScale.y - 1.5f * texel});
        if (fixSizeToNativeSize_) image->rectTransform()->setSize(part.size - engine::Vector2{1, 1.5f});
    }
    beginFadeIn();
}

void MergedImageTexObj::destroyed() {
    // Comes back into showNothing, so the image is cleared before the fade is stopped here.
    if (manager) manager->deallocObj(this);
    stopFadeIn(false);
}

void MergedImageTexObj::__releaseSpriteCore__() {
    if (auto* image = RawImage()) image->setTexture(nullptr);
    stopFadeIn(false);
}

void MergedImageTexObj::beginFadeIn() {
    // Ends a fade that still runs before another starts. Without fadeIn_ the image is fully
    // visible at once.
    stopFadeIn(!fadeIn_);
    if (!fadeIn_) return;
    fadeInHandle_ = engine::everyUpdate().subscribe([this, t = 0.f](engine::Unit) mutable {
        t += Timer::Statics::unscaledFixedDeltaT(2, false);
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
