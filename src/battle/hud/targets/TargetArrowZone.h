#pragma once

namespace BattleUI {

// Where the targets are that an arrow at the picture's edge leads to.
enum class TargetArrowZone : int { Left, Right, Back };

}
