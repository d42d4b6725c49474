/*
 * Raises the dragging flag before the base slider handles a left press, and lowers it after the
 * release.
 */
#include "ui/controls/SliderEx.h"

namespace UI {

COMPONENT(SliderEx)

void SliderEx::pointerDown(engine::PointerEvent& event) {
    if (event.button != engine::PointerButton::Left) return;
    isDragging_ = true;
    Slider::pointerDown(event);
}

void SliderEx::pointerUp(engine::PointerEvent& event) {
    Slider::pointerUp(event);
    isDragging_ = false;
}

}
