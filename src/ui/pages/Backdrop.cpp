#include "ui/pages/Backdrop.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "engine/Image.h"
#include "engine/Screen.h"
#include "engine/Texture.h"
#include "engine/Time.h"
#include "ui/pages/FramePages.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages {

COMPONENT(Backdrop)

constexpr float FadeTime = 0.2f;

void Backdrop::Leader::fields(engine::Fields& f) {
    f("actress", actress);
    f("picture", picture);
}

void Backdrop::fields(engine::Fields& f) {
    f("picture_", picture_);
    f("leaders_", leaders_);
}

engine::Sprite* Backdrop::Picture() const { return picture_; }

void Backdrop::parentChanged() {
    auto* frame = shown_ ? nullptr : getInParent<FramePage>(true);
    if (!frame) return;
    shown_ = frame->addPicture(picture_);
    if (shown_) showLeader();
}

const Backdrop::Leader* Backdrop::leader() const {
    if (leaders_.empty()) return nullptr;
    const auto party = UserStatus::Instance()->partySetting.getParty(UserData::PlayerParty::Mode::Normal, 0);
    const auto first = party ? party->getPlayerSetting(0) : nullptr;
    if (!first || !first->Character()) return nullptr;
    const base::Hash actress = first->Character()->ActressId();
    const auto known = std::find_if(leaders_.begin(), leaders_.end(),
                                    [&](const Leader& one) { return base::hashName(one.actress) == actress; });
    return known == leaders_.end() ? nullptr : &*known;
}

void Backdrop::showLeader() {
    const Leader* leads = leader();
    if (!leads) return;
    alpha_ = 0;
    isAwaited_ = true;
    const std::string& name = leads->picture;
    shown_->setName(name);
    IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Sprite>(
        Configs::AssetPathConverter()->convertAssetBundlePath(name), name)
        .bindTo(*this)
        .subscribe(
            [this](const engine::Ref<engine::Sprite>& picture) {
                isAwaited_ = false;
                if (auto* image = shown_ && picture ? shown_->get<engine::Image>() : nullptr) image->setSprite(picture);
            },
            [this](std::exception_ptr) { isAwaited_ = false; }); // whoever is in the picture stays there
}

// The pictures are upright. A wide screen shows a strip of them, much larger: there they step back behind the page.
void Backdrop::eachUpdate() {
    auto* image = shown_ ? shown_->get<engine::Graphic>() : nullptr;
    if (!image) return;
    const bool isWide = engine::Screen::width() > engine::Screen::height();
    if (!isAwaited_) alpha_ = std::min(1.f, alpha_ + engine::Time::unscaledDelta() / FadeTime);
    engine::Colour colour = isWide ? engine::Colour(0.5f, 0.53f, 0.62f, 1) : engine::Colour::white();
    colour.a = alpha_;
    image->setColour(colour);
}

void Backdrop::destroyed() {
    if (shown_) engine::destroyNow(shown_);
}

}
