/*
 * Works out how well and in what manner a character's auto-pilot plays. Skill comes from a table
 * of five levels, manner from trends looked up by actress, and the weapon type settles how long a
 * charge is held. A unit without a main control keeps trends of 0.
 */
#include "battle/control/ai/AIParameter.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Singleton.h"
#include "tables/battle/Battle_Ai_ParameterTableAccessor.h"

namespace BattleAI {

AILevelParameter AILevelParameter::create(const UnitBase& unit) {
    // Units below level 20 get 1, those from 20 to 39 get 2, and from 60 on it is 4, so 5 comes
    // only through the other overload.
    return create(std::min(unit.getLevel(), 79) / 20 + 1);
}

AILevelParameter AILevelParameter::create(int level) {
    constexpr AILevelParameter levels[] = {{1, false, false, 0.5f, 0.5f, 0.55f, 0.8f, 0.9f},
                                           {2, false, false, 0.6f, 0.6f, 0.65f, 0.6f, 0.7f},
                                           {3, true, false, 0.7f, 0.7f, 0.75f, 0.4f, 0.5f},
                                           {4, true, false, 0.8f, 0.8f, 0.85f, 0.2f, 0.3f},
                                           {5, true, true, 1, 1, 1, 0, 0}};
    // Clamped, so 0 gives the first row and 9 the last.
    return levels[std::clamp(level, levelMin_g, levelMax_g) - 1];
}

AIParameter::AIParameter(UnitBase& unit) : Unit(unit), Map(unit), Level(AILevelParameter::create(unit)) {
    if (unit.MainCtrl()) {
        auto table = Singleton<Battle_Ai_ParameterTableAccessor>::Instance();
        const base::Hash actress = unit.MainCtrl()->ActressId();
        trendDistance = table->getTrendDistance(actress);
        trendStyle = table->getTrendStyle(actress);
        trendAggress = table->getTrendAggress(actress);
    }
    const UnitBattleParam* params = unit.getBattleParam();
    const WeaponAttackParams* weapon = params ? params->getWeaponParams(WeaponPart::Long) : nullptr;
    const int type = weapon ? weapon->weaponType : 0;
    if (type == 1 || type == 4) addChargeShotTime_ = 0.8f;
    if (type == 2 || type == 3) addChargeShotTime_ = 0;
}

float AIParameter::getShotChargeTime() const {
    constexpr float LONG_TAP_BUFFER = 0.7f;
    const UnitChargeCtrl* charge = Unit.ChargeCtrl();
    // With weapon type 1 and a charge complete after 1 s this is 1 + 0.8 + 0.7 = 2.5 s.
    return charge ? charge->getChargeCompleteSec() + addChargeShotTime_ + LONG_TAP_BUFFER : 1;
}

}
