#pragma once
#include "engine/Component.h"
#include "engine/machine/Input.h"
#include <array>
#include <string>
#include <string_view>

// Game pads: each button and each direction of an axis has one small number, the peripheral code, and a state that is
// kept from frame to frame.
class GameInput : public engine::Component {
public:
    enum class PeripheralCode : int {
        None,
        JoystickButton0,
        JoystickButton1,
        JoystickButton2,
        JoystickButton3,
        JoystickButton4,
        JoystickButton5,
        JoystickButton6,
        JoystickButton7,
        JoystickButton8,
        JoystickButton9,
        JoystickButton10,
        JoystickButton11,
        JoystickButton12,
        JoystickButton13,
        JoystickButton14,
        JoystickButton15,
        JoystickButton16,
        JoystickButton17,
        JoystickButton18,
        JoystickButton19,
        L_Trigger,
        R_Trigger,
        DPad_Up,
        DPad_Down,
        DPad_Left,
        DPad_Right,
        RStick_Up,
        RStick_Down,
        RStick_Left,
        RStick_Right,
        Max
    };

    struct PeripheralData {
        engine::Key code = engine::Key::None; // none for directions of an axis
        std::string_view axis;                // empty for buttons
        float value = 0;                      // which way: 1 or -1
    };

    struct PadStatus {
        bool sw = false;   // pressed in this frame
        bool last = false; // and in the one before
        bool Key() const { return sw; }
        bool KeyDown() const { return sw && !last; }
        bool KeyUp() const { return !sw && last; }
    };

    static constexpr std::string_view AXIS_3RD = "Trigger", AXIS_4TH = "R-Horizontal", AXIS_5TH = "R-Vertical",
                                      AXIS_6TH = "D-Horizontal", AXIS_7TH = "D-Vertical",
                                      AXIS_HORIZONTAL_01 = "Horizontal", AXIS_VERTICAL_01 = "Vertical",
                                      AXIS_HORIZONTAL_02 = "F-Horizontal", AXIS_VERTICAL_02 = "F-Vertical";
    static constexpr float AXIS_ADD_RATE = 1.1f;

    static const PeripheralData& getPeriferal(PeripheralCode code); // that of None for any other number
    static engine::Key getKeyCode(PeripheralCode code);
    static PeripheralCode calcPeripheralCode(engine::Key key);
    static PeripheralCode calcPeripheralCode(std::string_view axis, float value);
    static bool calcState(PeripheralCode code); // as it is now
    static int getPadCount();
    static std::string getPadName(); // of the first one

    bool getKey(PeripheralCode code) const { return status(code).Key(); }
    bool getKeyDown(PeripheralCode code) const { return status(code).KeyDown(); }
    bool getKeyUp(PeripheralCode code) const { return status(code).KeyUp(); }

    void eachUpdate() override { updateMain(); }

private:
    void updateMain();
    PadStatus status(PeripheralCode code) const;

    std::array<PadStatus, int(PeripheralCode::Max)> padStatusList_;
};
