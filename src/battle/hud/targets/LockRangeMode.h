#pragma once

namespace BattleUI {

// How far a target is, for what the character would do now.
enum class LockRangeMode : int { Short, Middle, Long, OutOfRange };

}
