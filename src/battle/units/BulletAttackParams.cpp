/*
 * Works out what a bullet carries into a hit. The three setups start from a unit alone, a unit
 * with its weapon, or an enemy; each fills in the basic values and then calls addingBuffParam.
 * That call must come last and only once, because it changes atk and attr2nd in place and a second
 * one would count the buffs again.
 */
#include "battle/units/BulletAttackParams.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/units/UnitAttackParams.h"
#include "battle/units/UnitBattleParam.h"

void BulletAttackParams::copyParam(const BulletAttackParams* other) {
    // Without another bullet the values stay as they are.
    if (other) *this = *other;
}

bool BulletAttackParams::attackParamSwitch(AttackParamType type, bool defaultFlag) {
    // Default follows the flag, which the setups take from shot.isShot. Any other type overrides
    // the shot, and only Long gives true.
    return type == AttackParamType::Default ? defaultFlag : type == AttackParamType::Long;
}

void BulletAttackParams::setupBulletAttackParams(const Shot& shot, const UnitAttackParams& unit,
                                                 const SkillBuffParams* buffs, float scale) {
    const bool isLong = attackParamSwitch(unit.attackParamType, shot.isShot);
    // scale touches the basic attack only, so what buffs add as a fixed amount isn't scaled.
    atk = (isLong ? unit.longAtk : unit.shortAtk) * scale;
    attr1st = shot.attr1st;
    attr2nd = isLong ? unit.longAttr : unit.shortAttr;
    ratio = shot.damageRatio;
    weaponType = 0;
    skillPoint = 0;
    addingBuffParam(buffs, isLong);
}

void BulletAttackParams::setupBulletAttackParams(const Shot& shot, const UnitAttackParams& unit,
                                                 const WeaponAttackParams& weapon, const SkillBuffParams* buffs) {
    const bool isLong = attackParamSwitch(weapon.attackParamType, shot.isShot);
    // The attack is the sum of unit and weapon, but the second attributes below come from the
    // weapon alone.
    atk = isLong ? unit.longAtk + weapon.longAtk : unit.shortAtk + weapon.shortAtk;
    attr1st = shot.attr1st;
    attr2nd = isLong ? weapon.longAttr : weapon.shortAttr;
    ratio = shot.damageRatio;
    weaponType = weapon.weaponType;
    skillPoint = getBaseSPpoint(weapon.place, buffs, weapon.skillPoint);
    addingBuffParam(buffs, isLong);
}

void BulletAttackParams::setupBulletAttackParams(const Shot& shot, const EnemyAttackParams& enemy, uint8_t second,
                                                 const SkillBuffParams* buffs) {
    constexpr uint8_t nothing = 255;
    atk = enemy.atk;
    attr1st = shot.attr1st;
    // Old entries must go first, or a reused object would keep the attribute of an earlier setup.
    attr2nd.clear();
    if (second != nothing) attr2nd[second] = enemy.attrAtk;
    ratio = shot.damageRatio;
    weaponType = 0;
    addingBuffParam(buffs, shot.isShot);
}

float BulletAttackParams::getBaseSPpoint(WeaponPart part, const SkillBuffParams* buffs, float defaultPoint) {
    if (!buffs) return defaultPoint;
    // While a buff flag for the same part is set, a fixed 1 replaces the weapon's own points.
    // Parts other than arm and leg keep theirs.
    const bool isExtended = part == WeaponPart::Arm   ? buffs->isExArmShot || buffs->isExArmAttack
                            : part == WeaponPart::Leg ? buffs->isExLegShot
                                                      : false;
    return isExtended ? 1 : defaultPoint;
}

void BulletAttackParams::addingBuffParam(const SkillBuffParams* buffs, bool isShot) {
    if (!buffs) return;
    const float pct = isShot ? buffs->longAttackPct : buffs->shortAttackPct;
    const float add = isShot ? buffs->longAttackAdd : buffs->shortAttackAdd;
    // Both bonuses start from the same atk and are added, not multiplied. With atk 100, 0.2 and 5
    // for the range, 0.1 and 3 for the attribute, it is 100 + 25 + 13 = 138.
    atk = atk + (atk * pct + add) +
          (atk * buffs->getAttackAttributeAggressivityPct(attr1st) + buffs->getAttackAttributeAggressivityAdd(attr1st));

    for (int k = 0; k < UnitBattleParam::getAttackAttributeNum(); k++) {
        const float attrPct = buffs->getAttackAttributeAggressivityPct(k);
        const float attrAdd = buffs->getAttackAttributeAggressivityAdd(k);
        if (attrPct == 0 && attrAdd == 0) continue;
        // An attribute that the bullet has grows: 40 with 0.5 and 10 becomes 40 + 20 + 10 = 70.
        // One that it lacks gets the fixed amount alone, as there is nothing to take a percentage
        // of.
        if (const float* value = attr2nd.find(uint8_t(k)))
            attr2nd[uint8_t(k)] = *value + *value * attrPct + attrAdd;
        else if (attrAdd > 0)
            attr2nd[uint8_t(k)] = attrAdd;
    }
    // These are only carried along and don't enter atk here.
    finallyDamagePct = buffs->finallyGivenDamagePct;
    finallyDamageAdd = buffs->finallyGivenDamageAdd;
    if (!buffs->finallyAttributeGivenDamagePct.empty())
        finallyAttributeDamagePct = buffs->finallyAttributeGivenDamagePct;
}
