#pragma once
#include <cstdint>

namespace UnitCtrl::Skill {

enum class ActiveSkillCategory : int { Shot = 10, ShotSupport, Attack = 20, AttackSupport, Buff = 30 };

// What one of the skill buttons does.
class ActiveSkill {
public:
    using Category = ActiveSkillCategory;

    bool isCategory(Category category) const { return category_ == category; }
    float EffectRestTime() const { return 0; } // below 0: endless
    uint8_t Attribute1st() const { return 0; }
    float NeedSkillPoint() const { return 0; }
    void setSkillPoint(float) {}
    void endCoolTime() {}

private:
    Category category_{};
};

}
