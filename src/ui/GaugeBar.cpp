/*
 * Turns a share into the length of a rectangle, across or upright. Setting a value just marks the
 * bar; the late update then computes the length once, however often the value changed in that
 * frame. The greatest length is measured at the start, so the rectangle must have its full size by
 * then.
 */
#include "ui/GaugeBar.h"

COMPONENT(UI::GaugeBar)

namespace UI {

void GaugeBarBase::setValue(float value) {
    // NaN fails the comparison as well and becomes 0.
    value_ = value > 0 ? std::min(value, 1.f) : 0;
    needToRefresh_ = true;
}

void GaugeBar::fields(engine::Fields& f) {
    f("minWidth_", minWidth_);
    f("dirHori_", dirHori_);
}

engine::Image* GaugeBar::image() {
    if (!image_) image_ = get<engine::Image>();
    return image_;
}

GaugeBar* GaugeBar::create(engine::RectTransform* parent, engine::Sprite* sprite, float maxWidth, float minWidth,
                           bool dirHori) {
    engine::Object* object = engine::Object::createRect("GaugeBar", parent);
    object->add<engine::Image>()->setSprite(sprite);
    // Both anchors lie in one point at the left or lower edge, so the size delta is the length
    // itself.
    const engine::Vector2 anchor = dirHori ? engine::Vector2(0, 0.5f) : engine::Vector2(0.5f, 0);
    object->rect()->setAnchors(anchor, anchor);
    if (dirHori)
        object->rect()->setWidth(maxWidth);
    else
        object->rect()->setHeight(maxWidth);
    auto* bar = object->add<GaugeBar>();
    bar->maxWidth_ = maxWidth;
    bar->minWidth_ = minWidth;
    bar->dirHori_ = dirHori;
    return bar;
}

void GaugeBar::setBarColor(engine::Colour colour) {
    if (image()) image()->setColour(colour);
}

void GaugeBar::started() {
    const engine::RectTransform& rect = *rectTransform();
    maxWidth_ = dirHori_ ? rect.size().x : rect.size().y;
    const float begin = dirHori_ ? rect.anchorMin().x : rect.anchorMin().y;
    const float end = dirHori_ ? rect.anchorMax().x : rect.anchorMax().y;
    // Between anchors at 0 and 1 the size delta is the difference from the parent's length, so the
    // parent is needed later.
    if (begin == 0 && end == 1) parent_ = dynamic_cast<engine::RectTransform*>(rect.parent());
}

void GaugeBar::eachLateUpdate() {
    if (!std::exchange(needToRefresh_, false)) return;
    // With lengths from 10 to 110, a share of 0.5 gives 60; stretched in a parent of 200, the size
    // delta becomes -140.
    float length = minWidth_ + value_ * (maxWidth_ - minWidth_);
    if (parent_) length -= dirHori_ ? parent_->size().x : parent_->size().y;
    engine::Vector2 size = rectTransform()->sizeDelta();
    (dirHori_ ? size.x : size.y) = length;
    rectTransform()->setSizeDelta(size);
}

}
