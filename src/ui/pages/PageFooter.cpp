#include "ui/pages/PageFooter.h"
#include "assets/SceneResources.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"

namespace Common::PageLayout {

COMPONENT(PageFooter)

constexpr float VIS_FADE_HL = 0.1f;  // seconds for half of the way
constexpr float VIS_FADE_POS = -120; // below its resting place it can't be seen

void PageFooter::fields(engine::Fields& f) {
    f("backBtn_", backBtn_);
    f("homeBtn_", homeBtn_);
    f("backIcon_", backIcon_);
    f("homeIcon_", homeIcon_);
    f("backBtnCG_", backBtnCG_);
    f("homeBtnCG_", homeBtnCG_);
}

void PageFooter::createDefault(engine::Transform* parent, std::function<void()> onBackBtn, OnComplete onComplete) {
    auto load = SceneResources::loadAsync<engine::Object>("CommonPageFooter");
    if (!load) return;
    engine::Ref<engine::Transform> place = parent;
    load->bindTo(parent).subscribe([=](const engine::Ref<engine::Object>& prefab) {
        if (!prefab || !place) return;
        auto* footer = engine::instantiate(prefab.get(), place.get())->get<PageFooter>();
        if (!footer) return;
        footer->transform()->setLast();
        footer->setup(onBackBtn);
        if (onComplete) onComplete(*footer);
    });
}

// Noted as soon as it is there: it may be hidden before its first frame.
void PageFooter::created() {
    if (backBtn_) backBtnPos0_ = backBtn_->rectTransform()->anchoredPosition();
    if (homeBtn_) homeBtnPos0_ = homeBtn_->rectTransform()->anchoredPosition();
}

void PageFooter::setup(std::function<void()> onBackBtn) {
    auto goHome = [] { Pages::FramePageController::transHomePage(false); };
    if (backBtn_) backBtn_->onClick.add(onBackBtn ? std::move(onBackBtn) : goHome);
    if (homeBtn_) homeBtn_->onClick.add(goHome);
}

void PageFooter::setColor(engine::Colour color) {
    if (backIcon_) backIcon_->setColour(color);
    if (homeIcon_) homeIcon_->setColour(color);
}

void PageFooter::setVisImmediate(bool vis) {
    visible = vis;
    place(0);
}

void PageFooter::eachUpdate() {
    place(PMath::Statics::calcRateByHalfLife(VIS_FADE_HL, Timer::Statics::fixedDeltaT(2, false)));
}

std::vector<PageFooter::Button> PageFooter::buttons() const {
    std::vector<Button> all;
    if (backBtn_) all.push_back({backBtn_, backBtnCG_, backBtnPos0_});
    if (homeBtn_) all.push_back({homeBtn_, homeBtnCG_, homeBtnPos0_});
    return all;
}

// `oldShare`: how much of where it was stays.
void PageFooter::place(float oldShare) {
    for (const Button& each : buttons()) {
        engine::RectTransform& rect = *each.button->rectTransform();
        const float target = each.restingPlace.y + (visible ? 0 : VIS_FADE_POS);
        const engine::Vector2 now = rect.anchoredPosition();
        rect.setAnchoredPosition({now.x, engine::lerp(target, now.y, oldShare)});
        if (!each.group) continue;
        each.group->setTakesHits(visible);
        each.group->setAlpha(engine::lerp(visible ? 1.f : 0.f, each.group->alpha(), oldShare));
    }
}

}
