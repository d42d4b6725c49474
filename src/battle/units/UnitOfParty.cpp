// What a party's slot is worth in battle.
#include "battle/units/UnitBattleParam.h"
#include "core/Singleton.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "user/CalcCharacterParameter.h"
#include "user/Unit.h"

namespace UserData {

std::shared_ptr<UnitBattleParam> Unit::GetBattleParam() const {
    checkInit();
    const Common::Helper::CalcCharacterParameter worth(*this);
    // Refers into `worth`, which must outlive every use of `with`.
    const auto& with = worth.setting;
    auto params = std::make_shared<UnitBattleParam>();
    // Maximum HP takes the total, where defence and speed below take only the basis.
    params->maxHitPoint = float(worth.Hp().Total());
    params->attackParams.setup(with.chara->LvData());
    // An empty slot is skipped and leaves its part of weaponParams as make_shared created it.
    if (with.wepL) params->weaponParams.setup(WeaponPart::Long, *with.wepL);
    if (with.wepS) params->weaponParams.setup(WeaponPart::Short, *with.wepS);
    if (with.equA) params->weaponParams.setup(WeaponPart::Arm, *with.equA);
    if (with.equL) params->weaponParams.setup(WeaponPart::Leg, *with.equL);
    // Skills that raise these two act in the battle itself.
    params->baseDefence = float(worth.Def().basis);
    params->baseMoveSpeed = float(worth.Spd().basis);
    // Looked up by the character's id alone, so neither level nor equipment enters into it.
    params->spDamageRatio = Singleton<Chara_BaseTableAccessor>::Instance()->getSpDamageRatio(with.chara->Id());
    return params;
}

}
