/*
 * Builds a row of dots from a template, one per page, and lights the one nearest to the current
 * value. setValue moves lightIndex_ and enlarges the new dot at once, while eachUpdate rebuilds
 * the row when the handle size implies another count, then fades lights and eases scales.
 */
#include "ui/lists/ScrollbarDots.h"
#include "core/time/TimerStatics.h"
#include "ui/UIImageEx.h"
#include <cmath>

namespace Sub::UI::PagingScrollHolder {

COMPONENT(ScrollbarDots)

void ScrollbarDots::fields(engine::Fields& f) {
    f("dotBase_", dotBase_);
    f("dotSpUnlight_", dotSpUnlight_);
    f("dotSpLight_", dotSpLight_);
    f("dotIntervalX_", dotIntervalX_);
    f("anchorX_", anchorX_);
}

// The template stays hidden; makeDots activates each copy itself.
void ScrollbarDots::started() { dotBase_->object()->setActive(false); }

static void setScale(const engine::Ref<::UI::UIImageEx>& image, float scale) {
    if (image) image->transform()->setLocalScale({scale, scale, scale});
}

void ScrollbarDots::setValue(float value) {
    value_ = value;
    const int last = std::max(0, int(dots_.size()) - 1);
    // Rounds to the nearest dot and clamps: with 5 dots, 0.6 gives int(4 * 0.6 + 0.5) = 2, and 1.3
    // gives 4.
    const int index = std::max(0, std::min(int(float(last) * value + 0.5f), last));
    if (index == lightIndex_) return;
    // After a rebuild with fewer dots the old index may lie past the end.
    if (size_t(lightIndex_) < dots_.size()) setScale(dots_[size_t(lightIndex_)].baseImg, DOT_DESELECT_SCALE);
    if (!dots_.empty()) setScale(dots_[size_t(index)].baseImg, DOT_SELECT_SCALE);
    lightIndex_ = index;
}

void ScrollbarDots::makeDots(int count) {
    for (const Dot& dot : dots_)
        if (dot.baseImg) engine::destroyNow(dot.baseImg->object()); // the light hangs below it
    dots_.clear();
    rectTransform()->setSizeDelta({float(count) * dotIntervalX_, 0});
    auto make = [this](engine::Transform* parent, float x, engine::Sprite* sprite) {
        auto* image = engine::instantiate(dotBase_, parent);
        image->rectTransform()->setAnchoredPosition({x, 0});
        image->setSprite(sprite);
        image->object()->setActive(true);
        return image;
    };
    for (int i = 0; i < count; ++i) {
        // Centres of equal cells: 3 dots at interval 10 and anchor 0.5 stand at -10, 0 and 10;
        // anchor 1 gives 5, 15 and 25.
        const float x = dotIntervalX_ * (float(i) + float(count) * (anchorX_ - 1) + 0.5f);
        auto* base = make(transform(), x, dotSpUnlight_);
        dots_.push_back({base, make(base->transform(), 0, dotSpLight_)});
    }
    setValue(value_);
}

void ScrollbarDots::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    if (handleSize_ > 0.001f) {
        // A handle of 0.25 means 4 pages. The threshold above keeps a size of 0 from being divided
        // by.
        const int count = int(1 / handleSize_ + 0.5f);
        if (count != int(dots_.size())) makeDots(count);
    }
    for (size_t i = 0; i < dots_.size(); ++i) {
        auto& light = *dots_[i].lightImg;
        light.setAlpha(int(i) == lightIndex_ ? 1 : light.colour().a * std::pow(0.5f, dt / DOT_CFADE_TIME_LENGTH));
        const float scale = dots_[i].baseImg->transform()->localScale().x;
        // The distance from 1 halves every DOT_SFADE_TIME_LENGTH: 1.7 becomes 1.35, then 1.175,
        // whatever the frame length.
        setScale(dots_[i].baseImg, 1 + (scale - 1) * std::pow(0.5f, dt / DOT_SFADE_TIME_LENGTH));
    }
}

}
