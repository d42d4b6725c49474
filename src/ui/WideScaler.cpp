/*
 * Enlarges a branch while its parent is wider than tall, working the layout out anew only when the
 * parent's size changes.
 */
#include "ui/WideScaler.h"
#include "engine/Fields.h"
#include "engine/RectTransform.h"

namespace Common::UI {

COMPONENT(WideScaler)

void WideScaler::fields(engine::Fields& f) { f("scale_", scale_); }

void WideScaler::created() { sizeDelta_ = rectTransform()->sizeDelta(); }

void WideScaler::eachUpdate() {
    engine::RectTransform& rect = *rectTransform();
    const auto* parent = dynamic_cast<const engine::RectTransform*>(rect.parent());
    if (!parent || parent->size() == parentSize_) return;
    parentSize_ = parent->size();
    const float scale = parentSize_.x > parentSize_.y ? scale_ : 1;
    rect.setLocalScale({scale, scale, 1});
    // At a scale of 1.3, a side stretched over 1300 gets 300 less, so its 1000 are drawn as 1300.
    rect.setSizeDelta(sizeDelta_ + parentSize_ * (rect.anchorMax() - rect.anchorMin()) * (1 / scale - 1));
}

}
