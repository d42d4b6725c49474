/*
 * Gives the names of animator states and blends as compile-time constants, so that callers share
 * one spelling. The views point at string literals, which live as long as the program, so they can
 * be kept without a copy.
 */
#pragma once
#include <array>
#include <string_view>

// States of a character's animator, as the battle asks for them.
struct UnitAnimId {
    static constexpr std::string_view BLEND_SHOOTING_ID = "shootingMove", BLEND_COMBAT_ID = "combatMove",
                                      BLEND_INTERLOCK_COMBAT_ID = "interlockCombat", BLEND_SP_COMBO = "spCombo";
    static constexpr std::string_view LONG_STAY_ID = "b18", STEP_FOR_ID = "d06", STEP_BACK_ID = "d12",
                                      STEP_LEFT_ID = "b20", STEP_RIGHT_ID = "b21";
    static constexpr std::string_view VERNIER_IDLE_ID = "a01", VERNIER_FOR_ID = "a02", VERNIER_BACK_ID = "a03",
                                      VERNIER_LEFT_ID = "a04", VERNIER_RIGHT_ID = "a05";
    static constexpr std::string_view CHANGE_FOR_ID = "b17", CHANGE_BACK_ID = "b36", BAD_STAGGER_ID = "b22";
    static constexpr std::string_view WEAPON_OPEN_ID = "g02", WEAPON_CLOSE_ID = "g04";
    static constexpr std::string_view FINISH_SP_COMBO_ID = "x99", FINISH_SP_ALTSHOT_ID = "y99";
    // Holds the state names themselves, not hashes. Index 0 is v50 and index 4 is v54, so an index
    // has to stay below 5.
    static constexpr std::array<std::string_view, 5> armChangeBodyAnimStateHash_g{"v50", "v51", "v52", "v53", "v54"};
    static constexpr std::array<std::string_view, 5> legChangeBodyAnimStateHash_g{"w50", "w51", "w52", "w53", "w54"};
};
