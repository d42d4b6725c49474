/*
 * Gives sliders of different shapes one interface, and fits the engine's straight slider to it.
 * SliderEx mostly passes calls on to its base class and adds whether a press is under way.
 */
#pragma once
#include "engine/widgets/Selectable.h"

namespace UI {

// What straight and round sliders have in common.
class ISliderEx {
public:
    using SliderEvent = engine::Listeners<float>;
    virtual bool interactable() const = 0;
    virtual void interactable(bool on) = 0;
    virtual float value() const = 0;
    virtual void value(float value) = 0;
    virtual float minValue() const = 0;
    virtual void minValue(float value) = 0;
    virtual float maxValue() const = 0;
    virtual void maxValue(float value) = 0;
    virtual SliderEvent& onValueChanged() = 0;
    virtual engine::RectTransform* handleRect() const = 0;
    virtual void handleRect(engine::RectTransform* handle) = 0;
    virtual bool IsDragging() const = 0;

protected:
    // Protected and not virtual, so nobody can delete a slider through this interface.
    ~ISliderEx() = default;
};

class SliderEx : public engine::Slider, public ISliderEx {
public:
    bool interactable() const override { return interactableFlag(); }
    void interactable(bool on) override { setInteractable(on); }
    // Without the qualifier this would call itself, since the override hides the base method of
    // the same name.
    float value() const override { return Slider::value(); }
    void value(float value) override { setValue(value); }
    float minValue() const override { return minimum(); }
    void minValue(float value) override { setMinimum(value); }
    float maxValue() const override { return maximum(); }
    void maxValue(float value) override { setMaximum(value); }
    SliderEvent& onValueChanged() override { return onChanged; }
    engine::RectTransform* handleRect() const override { return Slider::handleRect(); }
    // The base takes both parts together, so the present fill is handed back unchanged.
    void handleRect(engine::RectTransform* handle) override { setParts(fillRect(), handle); }
    bool IsDragging() const override { return isDragging_; }

    void pointerDown(engine::PointerEvent& event) override;
    void pointerUp(engine::PointerEvent& event) override;

private:
    // Is already true when the base slider handles a left press, and still true while it handles
    // the release.
    bool isDragging_ = false;
};

}
