/*
 * Declares a control whose value is chosen by angle, for callers that know it as an ISliderEx. Its
 * setters change the state at once, while the handle and the drag flag are brought up to date in
 * the late update; dirty_ carries the request to move the handle from one to the other.
 */
#pragma once
#include "core/ComponentEx.h"
#include "ui/controls/SliderEx.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"

namespace UI {

class UIGraphicPointerInsideChecker;

// A dial: the handle runs around an ellipse, clockwise from the bottom.
class CircleSlider : public ComponentEx, public ISliderEx {
public:
    bool interactable() const override { return interactable_; }
    void interactable(bool on) override { interactable_ = on; }
    float value() const override { return value_; }
    void value(float value) override; // wrapped into the range: the maximum is the minimum
    float minValue() const override { return minValue_; }
    // Leaves the value as it is, even where it now lies outside, and tells no listener.
    void minValue(float value) override { minValue_ = value, dirty_ = true; }
    float maxValue() const override { return maxValue_; }
    void maxValue(float value) override { maxValue_ = value, dirty_ = true; }
    SliderEvent& onValueChanged() override { return onValueChanged_; }
    engine::RectTransform* handleRect() const override { return handleRect_; }
    void handleRect(engine::RectTransform* handle) override;
    // As the last late update found it, so switching interactable off shows here only after the
    // next one.
    bool IsDragging() const override { return isDragging_; }
    bool IsPointerInside() const; // on the ring

    void created() override;
    void parentChanged() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Vector2 fromCentre(engine::Vector2 screen) const;
    engine::Vector2 calcCosSin(engine::Vector2 point) const;
    void refreshHandle();

    engine::Ref<engine::RectTransform> handleRect_;
    engine::Ref<UIGraphicPointerInsideChecker> pic_;
    engine::Vector2 colliderR_{0.8f, 1.2f}; // the ring, in halves of the size
    float value_ = 0, minValue_ = -1, maxValue_ = 1;
    // dirty_ starts true so that the handle is placed once even if nothing is ever set.
    bool interactable_ = true, isDragging_ = false, dirty_ = true;
    SliderEvent onValueChanged_;
    InputSystem::FingerInput fi_{false};
    RectTransTransformer rtt_{nullptr};
};

}
