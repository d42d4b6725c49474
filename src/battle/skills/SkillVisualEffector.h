#pragma once
#include "engine/Ref.h"
#include <memory>
#include <vector>

class UnitBase;

namespace UnitCtrl::Skill {

class PassiveSkill;

// Of all the passive skills of a unit that are on, one at a time shows its effect.
class SkillVisualEffector {
public:
    void setup(UnitBase* unit);
    void
    addControlPassiveSkills(const std::vector<std::shared_ptr<PassiveSkill>>& skills); // in the order of their turn
    void setVisibleEffectPassiveSkill(const std::shared_ptr<PassiveSkill>& skill);
    void setupValidPassiveSkillEffect(); // the next one's turn
    void update() {
        if (IsEnableUpdate) updatePassiveSkillEffect();
    }
    void updatePassiveSkillEffect();
    void stopPassiveEffect();
    void clear();

    bool IsEnableUpdate = false; // only while an area is played

private:
    bool isValidPlayEffect() const;

    engine::Ref<UnitBase> unit_;
    std::vector<std::shared_ptr<PassiveSkill>> passiveSkills_;
    std::shared_ptr<PassiveSkill> visiblePsvSkill_;
};

}
