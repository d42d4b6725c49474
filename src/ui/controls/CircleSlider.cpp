/*
 * Turns a pointer on an elliptical ring into a value and places the handle to match. Each late
 * update reads the finger, and a drag writes the value straight from the angle. A value set from
 * code only marks the dial, and the handle follows at the next late update.
 */
#include "ui/controls/CircleSlider.h"
#include "math/Statics.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include <cmath>
#include <numbers>

namespace UI {

COMPONENT(CircleSlider)

using engine::Vector2;

static constexpr float pi = std::numbers::pi_v<float>;

void CircleSlider::fields(engine::Fields& f) {
    f("handleRect_", handleRect_);
    f("pic_", pic_);
    f("colliderR_", colliderR_);
    f("value_", value_);
    f("minValue_", minValue_);
    f("maxValue_", maxValue_);
    f("interactable", interactable_);
}

void CircleSlider::created() { rtt_.reset(rectTransform()); }
void CircleSlider::parentChanged() { rtt_.reset(rectTransform()); }

void CircleSlider::value(float value) {
    // Wrapped before the comparison, so the present value given a whole turn further on stays
    // silent.
    value = PMath::Statics::wrap(value, minValue_, maxValue_);
    if (value == value_) return;
    value_ = value;
    dirty_ = true;
    onValueChanged_(value);
}

void CircleSlider::handleRect(engine::RectTransform* handle) {
    if (handleRect_ == handle) return;
    handleRect_ = handle;
    dirty_ = true;
}

Vector2 CircleSlider::fromCentre(Vector2 screen) const {
    return rtt_.screenToLocal(screen) - rectTransform()->rect().centre();
}

Vector2 CircleSlider::calcCosSin(Vector2 point) const {
    const Vector2 size = rectTransform()->size();
    // Squeezing x by the aspect makes the ellipse a circle: at 200 by 100, the point (100, 50)
    // counts as (50, 50).
    return Vector2(point.x * size.y / size.x, point.y).normalized();
}

bool CircleSlider::IsPointerInside() const {
    const auto pointer = InputSystem::FingerInput::getPointerPosGlobal();
    if (!pointer || !pic_ || !pic_->IsPointerInside()) return false;
    // Where the ellipse lies in the pointer's direction: at 200 by 100, a pointer at (90, 0) gives
    // (100, 0), and 90 is within 80 to 120.
    const Vector2 point = fromCentre(*pointer), onRing = rectTransform()->size() / 2 * calcCosSin(point);
    const float length = point.lengthSquared();
    return (onRing * colliderR_.x).lengthSquared() < length && length < (onRing * colliderR_.y).lengthSquared();
}

void CircleSlider::eachLateUpdate() {
    if (!pic_ || !handleRect_) return;
    fi_.update(interactable_ && IsPointerInside());
    isDragging_ = interactable_ && fi_.IsLastDragged;
    if (isDragging_) {
        const Vector2 way = calcCosSin(fromCentre(fi_.LastDraggedParam.dstPos));
        const float turn = PMath::Statics::wrap(std::atan2(way.x, way.y) / pi, -1.f, 1.f); // from straight up
        // Straight up is 0 and gives the middle of the range; right is 0.5 and gives three
        // quarters of it.
        value_ = engine::lerpUnclamped(minValue_, maxValue_, (turn + 1) / 2);
        dirty_ = true;
    }
    // Cleared before the handlers run, so a value that one of them sets marks the dial for the
    // next frame.
    if (!std::exchange(dirty_, false)) return;
    refreshHandle();
    if (isDragging_) onValueChanged_(value_);
}

void CircleSlider::refreshHandle() {
    const float angle = ((value_ - minValue_) / (maxValue_ - minValue_) * 2 - 1) * pi;
    // The minimum has the angle -pi and the anchor (0.5, 0), the middle of the range 0 and (0.5,
    // 1).
    const Vector2 anchor(std::sin(angle) / 2 + 0.5f, std::cos(angle) / 2 + 0.5f);
    handleRect_->setAnchors(anchor, anchor);
    handleRect_->setAnchoredPosition({});
}

}
