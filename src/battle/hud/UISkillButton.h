#pragma once
#include "battle/hud/SkillType.h"

namespace UnitCtrl::Skill {
class ActiveSkill;
}

namespace BattleUI {

class UISkillButton {
public:
    using SkillType = BattleUI::SkillType;
    void set(UnitCtrl::Skill::ActiveSkill*) {}
};

}
