/*
 * Builds each named set of conditions once from its table row, and lets attacks ask later whether
 * it holds for the unit.
 */
#include "battle/skills/UnitTriggerSet.h"
#include "core/Singleton.h"
#include "tables/skills/ActiontriggersetTableAccessor.h"

using UnitCtrl::Skill::SkillTrigger;

void UnitTriggerSet::setup(UnitBase* parentUnit, const std::string& triggerSetId) {
    if (triggerSetId.empty() || triggerSetList_.contains(triggerSetId)) return;
    // The entry is made before the table is asked, so a name without a row stays as null and
    // contains() spares it a second search.
    auto& trigger = triggerSetList_[triggerSetId];
    const auto triggerIds = Singleton<ActiontriggersetTableAccessor>::Instance()->getTriggerIds(triggerSetId);
    if (!triggerIds) return;
    trigger = std::make_unique<SkillTrigger>();
    for (base::Hash id : triggerIds) trigger->addCondition(id, parentUnit);
}

void UnitTriggerSet::presetTriggers(UnitBase* parentUnit) {
    for (const auto& [id, trigger] : triggerSetList_)
        if (trigger) trigger->presetTriggers(parentUnit);
}

bool UnitTriggerSet::check(UnitBase* parentUnit, const std::string& triggerSetId) const {
    const auto* trigger = triggerSetList_.find(triggerSetId);
    return trigger && *trigger && (*trigger)->check(parentUnit);
}
