/*
 * Samples bound keys and pads, and keeps the last two samples of a binding so that presses and
 * releases show up as changes between them.
 */
#include "battle/hud/buttons/InputParam.h"
#include "core/ServiceLocator.h"

namespace BattleUI {

bool InputDevice::getKey() const {
    // A pad button that has a key code is read like a key; GameInput is asked for the rest, such
    // as axis directions.
    if (code != engine::Key::None) return engine::Input::key(code);
    const auto pads = ServiceLocator<GameInput>::InstanceOrNull();
    return peripheral != Peripheral::None && pads && pads->getKey(peripheral);
}
std::string_view InputDevice::Axis() const {
    return code == engine::Key::None ? GameInput::getPeriferal(peripheral).axis : std::string_view();
}
float InputDevice::AxisValue() const {
    return code == engine::Key::None ? GameInput::getPeriferal(peripheral).value : 0;
}

InputParam::InputParam(InputDevice padDevice, engine::Key key)
    : pad(isZAVTest_g ? InputDevice() : padDevice), keyboard(InputDevice::key(key)) {}

void InputParam::update() {
    lastSw_ = sw_;
    sw_ = pad.getKey() || keyboard.getKey();
}

}
