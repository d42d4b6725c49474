/*
 * Names the keys for development functions in two groups, one for everywhere and one for battle.
 * No key occurs twice across both groups, so they can be polled together; a new entry should keep
 * that.
 */
#pragma once
#include "engine/machine/Input.h"

// Keys that development functions may use.
namespace Common::DebugKeyCode {

struct Global {
    using Key = engine::Key;
    static constexpr Key toggleDebugMenu_g = Key::D, slowdown_g = Key::Comma;
    // Not in order of speed: 3 is zero and stands between slow (2) and fast (4).
    static constexpr Key timeScale_VerySlow_g = Key::Alpha1, timeScale_Slow_g = Key::Alpha2,
                         timeScale_Zero_g = Key::Alpha3, timeScale_Fast_g = Key::Alpha4,
                         timeScale_VeryFast_g = Key::Alpha5;
};

struct Battle {
    using Key = engine::Key;
    static constexpr Key changeInput_g = Key::Backspace, mouseButton0_g = Key::X, mouseButton0Repeat_g = Key::C,
                         attack_g = Key::Z;
    static constexpr Key forceDisconnect_g = Key::Q, clear_g = Key::A, exit_g = Key::E, retry_g = Key::R,
                         autopilot_g = Key::T, showInvActWarn_g = Key::O, unlimitSkill_g = Key::S;
};

}
