#include "ui/pages/Backdrop.h"
#include "engine/Time.h"
#include "engine/drawing/Texture.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/pages/FramePages.h"
#include "ui/pages/PageRoot.h"
#include "ui/pages/SubPageRoot.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages {

COMPONENT(Backdrop)

constexpr float FadeTime = 0.2f;
constexpr float LookEach = 0.2f;       // s
constexpr float Brow = 0.225f;         // how high hers is in her picture, with some hair, in heights of it
constexpr float Below = 100 / 1560.0f; // so much of it lies below a phone's screen

void Backdrop::Leader::fields(engine::Fields& f) {
    f("actress", actress);
    f("picture", picture);
    f("wide", wide);
}

void Backdrop::fields(engine::Fields& f) {
    f("picture_", picture_);
    f("wide_", wide_);
    f("leaders_", leaders_);
    f("light_", light_);
}

PlaceImage::Views Backdrop::Views() const {
    const Leader* leads = leader();
    return {.upright = picture_,
            .other = leads ? leads->picture : "",
            .wide = leads ? leads->wide : wide_,
            .light = light_};
}

void Backdrop::parentChanged() {
    auto* frame = shown_ ? nullptr : getInParent<FramePage>(true);
    if (!frame) return;
    shown_ = frame->addPicture(picture_);
    if (!shown_) return;
    place_ = shown_->getOrAdd<PlaceImage>();
    led_ = leader();
    place_->show(Views());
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

bool Backdrop::isFaceCovered() {
    sinceLook_ += engine::Time::unscaledDelta();
    if ((!list_ || !list_->isActiveAndEnabled()) && sinceLook_ > LookEach) {
        auto* frame = getInParent<FramePage>(true);
        const PageRoot* root = frame ? frame->PageRoot() : nullptr; // parts of a page lie beside it
        list_ = root ? root->getInChildren<Common::PageLayout::BaseHolders::ScrollHolderCore>() : nullptr;
        sinceLook_ = 0;
    }
    if (!list_ || !list_->isActiveAndEnabled()) return false;
    enum { Lowest, Highest };
    const auto edge = [](const engine::Component& part, int which) {
        engine::Vector3 corners[4];
        part.object()->rect()->corners(corners);
        const engine::Canvas* canvas = engine::Canvas::of(part);
        return engine::worldToScreen(corners[which], canvas ? canvas->worldCamera() : nullptr).y;
    };
    const auto lowest = [&](const engine::Component& part) { return edge(part, Lowest); };
    const auto& picture = *shown_->get<engine::Graphic>();
    const float brow = engine::lerp(lowest(picture), edge(picture, Highest), Brow);
    if (lowest(*list_) > brow) return false;
    for (int i = 0; i < list_->ElemNum(); i++)
        if (const auto* row = list_->elemDataAt(i)->ElemObj(); row && lowest(*row) < brow) return true;
    return false;
}

// She sits low in it, and a tablet's screen shows less of its height: that goes from above her.
void Backdrop::keepFace(bool isWide) {
    auto* rect = shown_->rect();
    const float height = rect->size().y, hidden = height - rect->parent()->asRect()->size().y;
    rect->setPivot({0.5f, !isWide && hidden > 0 ? std::min(0.5f, Below * height / hidden) : 0.5f});
}

// Where nobody is in it, a wide place steps back a little, for the page; more so an upright one, of which a wide window
// shows a strip. So does somebody of whom a long list shows only the collar.
void Backdrop::eachUpdate() {
    if (!place_) return;
    const bool isWide = engine::Screen::width() > engine::Screen::height();
    const float step = engine::Time::unscaledDelta() / FadeTime;
    if (!leaders_.empty()) keepFace(isWide);
    if (const Leader* leads = leader(); leads != led_) { // she can be another one when the player comes back
        led_ = leads;
        place_->show(Views());
    }
    seen_ = std::clamp(!isWide && !leaders_.empty() && isFaceCovered() ? 0.f : 1.f, seen_ - step, seen_ + step);
    const engine::Colour strip(0.5f, 0.53f, 0.62f, 1), empty(0.78f, 0.8f, 0.86f, 1), dark(0.24f, 0.27f, 0.38f, 1);
    place_->setLight(isWide && !place_->isWide()  ? strip
                     : isWide && leaders_.empty() ? empty
                                                  : engine::lerp(dark, engine::Colour::white(), seen_));
}

// A sub page goes before the next one has come. Its place stays until then, or another one would flash up between them,
// and is kept for the way back.
void Backdrop::destroyed() {
    using namespace Common::PageLayout;
    if (!shown_) return;
    const engine::Ref<SubPageRootBase> pages = getInParent<SubPageRootBase>(true);
    if (!pages) return engine::destroyNow(shown_);
    engine::untilTrue([pages] { return !pages || pages->getInChildren<SubPageBase>(true); })
        .flatMap([pages, shown = shown_](engine::Unit) {
            if (shown) shown->setActive(false);
            return pages ? engine::onDestroyed(*pages) : engine::unit();
        })
        .subscribe([shown = shown_](engine::Unit) {
            if (shown && !shown->isActive()) engine::destroy(shown);
        });
}

}
