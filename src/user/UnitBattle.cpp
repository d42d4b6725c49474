// What a party's slot is worth in battle.
#include "battle/units/UnitBattleParam.h"
#include "core/Singleton.h"
#include "tables/Chara_BaseTableAccessor.h"
#include "user/Unit.h"

namespace UserData {

// Hit points, defence and speed are sums over the character and her pieces. Attack isn't summed
// here: her own values go to attackParams and each piece's to weaponParams, under its part.
std::shared_ptr<UnitBattleParam> Unit::GetBattleParam() const {
    checkInit();
    const Chara& chara = *chara_;
    // Without what passive skills add.
    auto total = [&](int16_t (LvData::*value)() const) {
        // Summed as int, since five 16-bit values can exceed 32767. 900 of her own with pieces of
        // 50 and 30 and two empty places gives 980.
        int sum = (chara.LvData().*value)();
        // The casts give the four pointers one type, which the braced list needs.
        for (const Arma* piece :
             {static_cast<const Arma*>(chara.ArmEquip().get()), static_cast<const Arma*>(chara.LegEquip().get()),
              static_cast<const Arma*>(chara.WepLong().get()), static_cast<const Arma*>(chara.WepShort().get())})
            if (piece) sum += (piece->LvData().*value)();
        return float(sum);
    };
    auto params = std::make_shared<UnitBattleParam>();
    params->maxHitPoint = total(&LvData::Hp);
    params->attackParams.setup(chara.LvData());
    // A part that isn't worn is not set up and stays as UnitBattleParam made it.
    if (chara.WepLong()) params->weaponParams.setup(WeaponPart::Long, *chara.WepLong());
    if (chara.WepShort()) params->weaponParams.setup(WeaponPart::Short, *chara.WepShort());
    if (chara.ArmEquip()) params->weaponParams.setup(WeaponPart::Arm, *chara.ArmEquip());
    if (chara.LegEquip()) params->weaponParams.setup(WeaponPart::Leg, *chara.LegEquip());
    params->baseDefence = total(&LvData::Def);
    params->baseMoveSpeed = total(&LvData::Spd);
    params->spDamageRatio = Singleton<Chara_BaseTableAccessor>::Instance()->getSpDamageRatio(chara.Id());
    return params;
}

}
