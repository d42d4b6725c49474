/*
 * Turns the warning text of the wave table into one of four scene choices and answers whether a
 * choice includes the appearance, the defeat or either.
 */
#pragma once
#include <string_view>

// Which scenes of a boss an enemy plays.
enum class EnemyDemoType : int { Appear, Defeat, Both, None };

struct EnemyDemoTypeHelper {
    static constexpr bool hasAppear(EnemyDemoType type) {
        return type == EnemyDemoType::Appear || type == EnemyDemoType::Both;
    }
    static constexpr bool hasDefeat(EnemyDemoType type) {
        return type == EnemyDemoType::Defeat || type == EnemyDemoType::Both;
    }
    static constexpr bool hasAny(EnemyDemoType type) { return type != EnemyDemoType::None; }
    // As the wave table writes it.
    static constexpr EnemyDemoType fromWarning(std::string_view warning) {
        // The spelling must match exactly; empty or unknown text gives None, for which hasAny is
        // false.
        return warning == "bossWarning"  ? EnemyDemoType::Both
               : warning == "bossAppear" ? EnemyDemoType::Appear
               : warning == "bossDefeat" ? EnemyDemoType::Defeat
                                         : EnemyDemoType::None;
    }
};
