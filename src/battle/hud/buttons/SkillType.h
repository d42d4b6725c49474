#pragma once

namespace BattleUI {

// The buttons of active skills.
enum class SkillType : int { Special, First, Second };

}
