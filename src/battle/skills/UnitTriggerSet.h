#pragma once
#include "base/OrderedMap.h"
#include "battle/skills/SkillTrigger.h"
#include <memory>

// Conditions that attacks ask for by name.
class UnitTriggerSet {
public:
    void setup(UnitBase* parentUnit, const std::string& triggerSetId);
    void presetTriggers(UnitBase* parentUnit);                               // once she has all her skills
    bool check(UnitBase* parentUnit, const std::string& triggerSetId) const; // false where there are none

private:
    base::OrderedMap<std::string, std::unique_ptr<UnitCtrl::Skill::SkillTrigger>>
        triggerSetList_; // null: without a row
};
