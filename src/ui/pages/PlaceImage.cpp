#include "ui/pages/PlaceImage.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "engine/Time.h"
#include "engine/drawing/Texture.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Layout.h"
#include "ui/covers/UniversalFader.h"

namespace Pages {

COMPONENT(PlaceImage)

constexpr float LeastAspect = 1.3f; // from there on something can be seen beside a page
constexpr float FadeTime = 0.2f;
constexpr float Patience = 0.4f; // s. Who has a slow line sees a strip of the upright picture then, or what lies below

void PlaceImage::created() {
    image_ = object()->get<engine::Image>();
    if (image_) light_ = image_->colour();
}

void PlaceImage::show(Views views) {
    const bool isThere = isWide_ && views.wide == views_.wide; // since it was shown before
    views_ = std::move(views);
    if (!isThere) {
        asked_.reset();
        take(views_.upright, false);
    }
    follow();
    share_ = isAwaited_ ? 0 : 1;
    const engine::Transform* frame = transform()->parent();
    const bool isOverAnother = std::any_of(all_g.begin(), all_g.end(), [&](const PlaceImage* other) {
        return other != this && other->transform()->parent() == frame && other->share_ > 0;
    });
    const auto* cover = Common::UniversalFader::TransitionFade::Instance().Fader();
    const bool isCovered = cover && cover->CurrentTarget(); // nobody has seen the other one
    comes_ = isOverAnother && !isCovered              ? Comes::AtOnce
             : frame && frame->children().size() == 1 ? Comes::Fading
                                                      : Comes::FromDark;
    dark_ = comes_ == Comes::FromDark ? 1 : 0;
    eachUpdate();
}

void PlaceImage::eachUpdate() {
    follow();
    const float dt = engine::Time::unscaledDelta();
    awaited_ = isAwaited_ ? awaited_ + dt : 0;
    if (!isAwaited_ || (awaited_ > Patience && asked_ == views_.wide))
        share_ = comes_ == Comes::AtOnce ? 1 : std::min(1.f, share_ + dt / FadeTime);
    if (!image_) return;
    if (comes_ == Comes::FromDark && awaited_ > Patience && asked_ != views_.wide) { // what lies below shows through
        dark_ = std::max(0.f, 1 - (awaited_ - Patience) / FadeTime);
        if (dark_ == 0) comes_ = Comes::Fading;
    }
    const float alpha = share_ + (1 - share_) * dark_; // from what is seen there now
    const float bright = alpha > 0 ? share_ / alpha : 1;
    const engine::Colour& light = !isWide_ && views_.light.a > 0 ? views_.light : light_;
    image_->setColour({light.r * bright, light.g * bright, light.b * bright, light.a * alpha});
}

void PlaceImage::follow() {
    const bool isWide =
        !views_.wide.empty() && float(engine::Screen::width()) >= LeastAspect * float(engine::Screen::height());
    const std::string& name = isWide ? views_.wide : views_.other;
    if (asked_ == name) return;
    asked_ = name;
    if (!name.empty()) return load(name);
    loading_ = nullptr;
    take(views_.upright, false);
}

void PlaceImage::load(const std::string& name) {
    isAwaited_ = true;
    engine::track<engine::Ref<engine::Sprite>>(
        loading_,
        IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Sprite>(
            Configs::AssetPathConverter()->convertAssetBundlePath(name), name)
            .bindTo(*this),
        [this, isWide = name == views_.wide](const engine::Ref<engine::Sprite>& picture) { take(picture, isWide); },
        [this](std::exception_ptr) { take(views_.upright, false); });
}

void PlaceImage::take(engine::Sprite* picture, bool isWide) {
    isAwaited_ = false;
    isWide_ = isWide;
    if (!image_ || !picture) return;
    object()->setName(picture->name());
    image_->setSprite(picture);
    const engine::Vector2 size = image_->nativeSize();
    if (auto* fitter = object()->get<engine::AspectFitter>(); fitter && size.y > 0) fitter->setRatio(size.x / size.y);
}

}
