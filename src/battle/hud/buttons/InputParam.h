#pragma once
#include "app/GameInput.h"
#include <string>

namespace BattleUI {

// One thing that can be pressed: a key, a button of a pad, or a direction of one of its axes.
struct InputDevice {
    using Peripheral = GameInput::PeripheralCode;

    static InputDevice key(engine::Key key) { return {Peripheral::None, key}; }
    static InputDevice pad(engine::Key joystickButton) { // also nothing
        return {GameInput::calcPeripheralCode(joystickButton), joystickButton};
    }
    static InputDevice pad(Peripheral code) { return {code, GameInput::getKeyCode(code)}; }
    static InputDevice axis(std::string_view name, float value) {
        return {GameInput::calcPeripheralCode(name, value), engine::Key::None};
    }

    bool getKey() const;
    std::string_view Axis() const; // empty for keys and buttons
    float AxisValue() const;

    Peripheral peripheral = Peripheral::None;
    engine::Key code = engine::Key::None;
};

// What a button of the battle is bound to, and whether that is pressed.
class InputParam {
public:
    static inline bool isZAVTest_g = true; // pads aren't used

    InputParam() = default;
    InputParam(InputDevice padDevice, engine::Key key);
    void setup(InputDevice padDevice, engine::Key key) { *this = InputParam(padDevice, key); }

    void update(); // once a frame
    bool getKey() const { return sw_; }
    bool getKeyDown() const { return sw_ && !lastSw_; }
    bool getKeyUp() const { return !sw_ && lastSw_; }

    InputDevice pad, keyboard;

private:
    bool sw_ = false, lastSw_ = false;
};

}
