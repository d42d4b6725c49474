/*
 * Names the shared effects by constant identifiers.
 */
#pragma once

// Effects that all player units share.
namespace Common::EffectName {

inline constexpr const char* PLAYER_HIT = "eff1_0146_01";
inline constexpr const char* PLAYER_HIT_02 = "eff1_0199_01";
inline constexpr const char* PLAYER_APPEAR = "eff1_1022_01";
// Tied to PLAYER_APPEAR, so a new value there changes both.
inline constexpr const char* PLAYER_EXIT = PLAYER_APPEAR;
inline constexpr const char* PLAYER_JUSTATTACK = "eff1_1313_01";

}
