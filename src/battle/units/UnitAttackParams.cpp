/*
 * Fills the attack values of a character and of her four pieces from user data.
 * UnitAttackParams::setup() reads them and converts the attributes; WeaponAttackParams::setup()
 * runs it on a temporary, copies the result and adds what depends on the part.
 * WeaponAttackParamSet files the results by part and leaves the attack values of a filled slot
 * alone.
 */
#include "battle/units/UnitAttackParams.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Singleton.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "user/Arma.h"

void UnitAttackParams::setup(const UserData::LvData& lvData) {
    longAtk = lvData.LAtk();
    shortAtk = lvData.SAtk();
    attackParamType = AttackParamType::Default;
    longAttr = UnitBattleParam::convertAttributeList(lvData.LAttr());
    shortAttr = UnitBattleParam::convertAttributeList(lvData.SAttr());
}

AttackParamType WeaponAttackParams::getPartAttackParamType(WeaponPart part) {
    // An arm or leg piece gives Default, so it forces neither melee nor ranged.
    return part == WeaponPart::Long    ? AttackParamType::Long
           : part == WeaponPart::Short ? AttackParamType::Short
                                       : AttackParamType::Default;
}

void WeaponAttackParams::setup(WeaponPart part, const UserData::LvData& lvData) {
    UnitAttackParams attack;
    attack.setup(lvData);
    place = part;
    longAtk = attack.longAtk;
    shortAtk = attack.shortAtk;
    longAttr = attack.longAttr;
    shortAttr = attack.shortAttr;
    skillPoint = 0;
    attackParamType = getPartAttackParamType(part);
}

void WeaponAttackParamSet::setup(Part part, const WeaponAttackParams& params) {
    if (!get(part)) paramSet[size_t(part)] = params;
}
void WeaponAttackParamSet::setup(Part part, const UserData::LvData& lvData) {
    if (!get(part)) paramSet[size_t(part)].emplace().setup(part, lvData);
}
void WeaponAttackParamSet::setup(Part part, const UserData::Wep& weapon) {
    setup(part, weapon.LvData());
    // The call before has made sure that the slot is filled, so it can be dereferenced. It also
    // sets skillPoint to 0 in a new entry, so this has to follow it.
    paramSet[size_t(part)]->skillPoint = float(weapon.SkillPoint());
    paramSet[size_t(part)]->weaponType = Singleton<Weapon_BaseTableAccessor>::Instance()->getType(weapon.Id());
}
void WeaponAttackParamSet::setup(Part part, const UserData::Equip& equip) { setup(part, equip.LvData()); }
