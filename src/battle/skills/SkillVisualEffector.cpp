/*
 * Keeps one passive skill of a unit as the shown one and plays or stops its effect at each update.
 * That skill holds its place while it is active, even when its effect is held back; after that,
 * the first active skill in the list that has an effect prefab takes over. An update without a
 * shown skill does nothing, so setVisibleEffectPassiveSkill or setupValidPassiveSkillEffect has to
 * choose the first one.
 */
#include "battle/skills/SkillVisualEffector.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/UnitSkillCtrl.h"

namespace UnitCtrl::Skill {

void SkillVisualEffector::setup(UnitBase* unit) {
    passiveSkills_.clear();
    unit_ = unit;
}

void SkillVisualEffector::addControlPassiveSkills(const std::vector<std::shared_ptr<PassiveSkill>>& skills) {
    passiveSkills_.insert(passiveSkills_.end(), skills.begin(), skills.end());
}

void SkillVisualEffector::setVisibleEffectPassiveSkill(const std::shared_ptr<PassiveSkill>& skill) {
    if (!skill || skill == visiblePsvSkill_) return;
    // Acts on the current pointer, so it has to run before the new skill replaces the old one.
    stopPassiveEffect();
    visiblePsvSkill_ = skill;
}

void SkillVisualEffector::stopPassiveEffect() {
    if (visiblePsvSkill_) visiblePsvSkill_->stopEffect();
}

void SkillVisualEffector::updatePassiveSkillEffect() {
    if (!visiblePsvSkill_) return;
    if (isValidPlayEffect()) return visiblePsvSkill_->playEffect();
    stopPassiveEffect();
    // Still active means the effect is only held back, for instance by a special skill, so the
    // skill keeps its turn and can play again later.
    if (visiblePsvSkill_->isActive()) return;
    // Has to be null first, since setupValidPassiveSkillEffect returns at once while a skill is
    // shown. The skill it picks starts to play at the next update.
    visiblePsvSkill_ = nullptr;
    setupValidPassiveSkillEffect();
}

void SkillVisualEffector::setupValidPassiveSkillEffect() {
    if (!unit_ || !unit_->isAlive || visiblePsvSkill_) return;
    for (const auto& skill : passiveSkills_)
        if (skill->isActive() && !skill->EffectPrefabName().empty()) {
            visiblePsvSkill_ = skill;
            return;
        }
}

bool SkillVisualEffector::isValidPlayEffect() const {
    if (!unit_ || !unit_->isAlive || !unit_->MainCtrl() || unit_->MainCtrl()->Reserve) return false;
    const engine::Object* figure = unit_->AvatarCtrl() ? unit_->AvatarCtrl()->getAvatarObj() : nullptr;
    // A unit without a figure passes; only one that is there and inactive holds the effect back.
    if (figure && !figure->isActive()) return false;
    return visiblePsvSkill_->isActive() && visiblePsvSkill_->isAnyExecutedDetails() &&
           !(unit_->SkillCtrl() && unit_->SkillCtrl()->IsExecSpSkill());
}

void SkillVisualEffector::clear() {
    unit_ = nullptr;
    passiveSkills_.clear();
    visiblePsvSkill_ = nullptr;
}

}
