/*
 * Keeps an on/off state, swaps two pictures to match and tells one callback.
 */
#include "scenario/view/Toggle.h"
#include "ui/controls/UIButtonEx.h"

namespace Scenario {

COMPONENT(Toggle)

void Toggle::fields(engine::Fields& f) {
    f("button_", button_);
    f("onObj_", onObj_);
    f("offObj_", offObj_);
}

void Toggle::onSwitch(bool isOn) {
    isOn_ = isOn;
    if (onObj_) onObj_->setActive(isOn);
    if (offObj_) offObj_->setActive(!isOn);
    // Calls a copy, so the callback may replace onChange_ while it runs.
    if (auto changed = onChange_) changed(isOn);
}

void Toggle::onValueChange(OnChange callback) {
    onChange_ = std::move(callback);
    if (!button_) return;
    // Clears every earlier listener, or a second registration would flip the state twice per
    // click.
    button_->onClick.removeAll();
    button_->onClick.add([this] { onSwitch(!isOn_); });
}

}
