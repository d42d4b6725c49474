#include "screens/hangar/hud/Fadable.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "math/NTweener.h"
#include "ui/UIImageEx.h"

namespace Pages::Frame::Hanger::FxHUD {

COMPONENT(SmplFadeCG)
COMPONENT(BgPlane)

using PMath::NTweener;

void Fadable::setupCore() {
    lastVis_ = visible;
    isAnimEnd_ = true;
    visible ? setIdle() : setHidden();
    isInitialized_ = true;
}

void Fadable::update(float dt) {
    if (!isInitialized_) return Diagnostics::Error::warn("");
    timeCnt_ += dt;
    const float length = visible ? FadeInTLen() : FadeOutTLen();
    if (visible != lastVis_) {
        timeCnt_ = 0;
        isAnimEnd_ = false;
        visible ? setHidden() : setIdle();
    } else if (isAnimEnd_) {
        return;
    } else if (timeCnt_ > length) {
        visible ? setIdle() : setHidden();
    } else {
        visible ? fadeInProc(timeCnt_ / length) : fadeOutProc(timeCnt_ / length);
    }
    isAnimEnd_ = length < timeCnt_;
    lastVis_ = visible;
}

// --- flickers

void SmplFadeCG::fields(engine::Fields& f) { f("cg_", cg_); }
void SmplFadeCG::setAlpha(float alpha) const { cg_->setAlpha(alpha); }

float SmplFadeCG::flicker(float t) {
    constexpr std::pair<float, float> steps[] = {{0.2f, 0},      {0.4f, 0.32f},  {0.63f, 0.09f}, {0.8f, 0.61f},
                                                 {0.89f, 0.21f}, {0.96f, 0.79f}, {1, 0.6f}};
    for (const auto& [until, alpha] : steps)
        if (t < until) return alpha;
    return 1;
}

// --- opens

void BgPlane::fields(engine::Fields& f) { f("img_", img_); }

void BgPlane::setup() {
    const auto* rect = img_->rectTransform();
    height_ = rect->sizeDelta().y;
    y_ = rect->anchoredPosition().y;
    alpha_ = img_->colour().a;
    setupCore();
}

void BgPlane::place(float height, float shift, float pivotY, float alpha) const {
    auto* rect = img_->rectTransform();
    rect->setPivot({rect->pivot().x, pivotY});
    rect->setAnchoredPosition({rect->anchoredPosition().x, y_ + height_ * shift * rect->localScale().y});
    grow(height, alpha);
}

void BgPlane::grow(float height, float alpha) const {
    auto* rect = img_->rectTransform();
    rect->setSizeDelta({rect->sizeDelta().x, height});
    img_->setAlpha(alpha);
}

void BgPlane::fadeInProc(float t) {
    grow(NTweener::easeOutQuint(0, height_, t), t < 0.3f ? NTweener::easeInOutCubic(0, alpha_, t / 0.3f) : alpha_);
}
void BgPlane::fadeOutProc(float t) {
    grow(NTweener::easeInQuint(height_, 0, t),
         t < 0.7f ? alpha_ : NTweener::easeInOutCubic(alpha_, 0, (t - 0.7f) / 0.3f));
}

}
