/*
 * Names the animation state for the skill of an arm or leg piece, from the equipment and skill
 * tables.
 */
#include "avatar/AnimationRule.h"
#include "core/Singleton.h"
#include "tables/Equipment_BaseTableAccessor.h"
#include "tables/SkillactiveTableAccessor.h"

namespace Common::Avatar {

// Some pieces have a motion of their own.
static std::string skillState(base::Hash equipmentId, const char* own, const char* common) {
    const auto equipment = Singleton<Equipment_BaseTableAccessor>::Instance();
    const std::string skill = equipment->getActiveSkill(equipmentId);
    // A skill without an enter motion has no state. Otherwise bit 0 of the mask decides: for an
    // arm, 1 gives v01 and 2 gives r01.
    if (Singleton<SkillactiveTableAccessor>::Instance()->getEnterMotionId(skill).empty()) return "";
    return equipment->getUniqueMotionMask(equipmentId) & 1 ? own : common;
}
std::string AnimationRule::getArmSkillState(base::Hash equipmentId) { return skillState(equipmentId, "v01", "r01"); }
std::string AnimationRule::getLegSkillState(base::Hash equipmentId) { return skillState(equipmentId, "w01", "r02"); }

}
