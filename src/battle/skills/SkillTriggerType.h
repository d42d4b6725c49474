#pragma once

namespace UnitCtrl::Skill {

// What a condition of a skill asks. The table names the numbers.
enum class SkillTriggerType : int {
#define TRIGGER(name, number, what) name = number,
#include "battle/skills/SkillTriggerTypes.def"
#undef TRIGGER
};

}
