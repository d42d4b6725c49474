#pragma once

namespace UnitCtrl::Skill {

// What a detail of a skill does. The table names the numbers: a hundred for each kind of effect; as a rule 1 is in
// percent and 2 comes on top.
enum class SkillDetailType : int {
#define DETAIL(name, number, what) name = number,
#include "battle/skills/SkillDetailTypes.def"
#undef DETAIL
};

}
