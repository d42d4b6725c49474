#pragma once
#include "battle/skills/SkillBuffStepParams.h"
#include "battle/skills/SkillBuffWeightDivisionParams.h"
#include <functional>
#include <vector>

class UnitBase;

namespace UnitCtrl::Skill {

// Keeps her alive at her last hit point, so many times.
struct EndureDeathData {
    int activeateNum = 0, invokeNum = 0;
    float invincibleTime = 0;
    bool isInvoke_ = false;
    bool IsEnableInvoke() const { return invokeNum < activeateNum; }
    void invoke() {
        if (IsEnableInvoke()) ++invokeNum;
        isInvoke_ = true;
    }
};

// All buffs of a unit, added up.
class SkillBuffParams {
public:
    float longAttackPct = 0, longAttackAdd = 0, shortAttackPct = 0, shortAttackAdd = 0;
    float defencePct = 0, defenceAdd = 0, moveSpeedPct = 0, moveSpeedAdd = 0;
    float finallyGivenDamagePct = 0, finallyGivenDamageAdd = 0;
    float finallyReceiveDamagePct = 0, finallyReceiveDamageAdd = 0;
    std::vector<float> finallyAttributeGivenDamagePct, finallyAttributeReceiveDamagePct; // by attribute
    bool isExArmShot = false, isExLegShot = false, isExArmAttack = false;
    bool isExcludePerfectCheck = false;
    EndureDeathData endureDeath;
    float staminaConsumptionPct = 0, skillPointPct = 0, multiLockDelayPct = 0, chargeShotTimePct = 0;
    SkillBuffStepParams stepParams;
    SkillBuffWeightDivisionParams weightParams;
    std::function<float(float damage, UnitBase* unit)> damageOnDamage = [](float damage, UnitBase*) { return damage; };

    // Each 0 for an attribute that the list doesn't have.
    std::vector<float> attackAttributeResist, attackAttributeAggressivityPct, attackAttributeAggressivityAdd;
    float getAttackAttributeResist(int attribute) const { return at(attackAttributeResist, attribute); }
    float getAttackAttributeAggressivityPct(int attribute) const {
        return at(attackAttributeAggressivityPct, attribute);
    }
    float getAttackAttributeAggressivityAdd(int attribute) const {
        return at(attackAttributeAggressivityAdd, attribute);
    }

private:
    static float at(const std::vector<float>& list, int attribute) {
        return attribute >= 0 && attribute < int(list.size()) ? list[size_t(attribute)] : 0;
    }
};

}
