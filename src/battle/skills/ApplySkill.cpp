/*
 * Plays the ailment's sound and effect while a passive skill is held on the unit, and takes that
 * skill off on reset and on removal.
 */
#include "battle/skills/ApplySkill.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"

void ApplySkill::setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl) {
    BadStatusBase::setup(unit, param, iconCtrl);
    loopEffectActive(true, unit);
    playSe(unit);
}
void ApplySkill::reset(UnitBase* unit) {
    BadStatusBase::reset(unit);
    stopBuff(unit);
}
void ApplySkill::remove(UnitBase* unit) {
    BadStatusBase::remove(unit);
    stopBuff(unit);
}
void ApplySkill::stopBuff(UnitBase* unit) {
    // The number becomes 0 as it is handed over, so a reset followed by a removal doesn't take the
    // same skill off twice.
    if (unit->SkillCtrl()) unit->SkillCtrl()->takeSystemSkill(std::exchange(BuffUniqueNumber, 0));
}
