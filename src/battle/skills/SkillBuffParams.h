#pragma once
#include "base/OrderedMap.h"
#include "battle/skills/EndureDeathData.h"
#include "battle/skills/SkillBuffStepParams.h"
#include "battle/skills/SkillBuffWeightDivisionParams.h"
#include <map>
#include <memory>
#include <vector>

class UnitBase;

namespace UnitCtrl::Skill {

struct SkillBuffBulletParams;
struct ValueRange;

struct InvincibleFlags {
    enum : uint8_t { SkillActive = 1, DisableShining = 2 };
};

// Sums that begin anew with each rebuild. `Pct` is a fraction of the unbuffed value, `Add` comes on top.
struct SkillBuffSums {
    float hitPointPct = 0, hitPointAdd = 0;
    int wrapAddingHitPoint = 0; // healed once, or taken
    float longAttackPct = 0, longAttackAdd = 0, shortAttackPct = 0, shortAttackAdd = 0;
    float defencePct = 0, defenceAdd = 0;
    float skillPointPct = 0, defeatSkillPointPct = 0;
    float staminaConsumptionPct = 0;
    float moveSpeedPct = 0, moveSpeedAdd = 0;
    float chargeShotTimePct = 0, multiLockDelayPct = 0;
    float finallyGivenDamagePct = 0, finallyGivenDamageAdd = 0;
    float finallyReceiveDamagePct = 0, finallyReceiveDamageAdd = 0;
    float absorbGivenDamagePct = 0;
    float damageCutPct = 0; // hits of at most so many percent of her hit points do 1

    SkillBuffWeightDivisionParams weightParams; // these two of player units only
    SkillBuffStepParams stepParams;
    bool isExArmShot = false, isExLegShot = false, isExArmAttack = false;
    uint8_t shotCommandVariationFlg = 0; // a bit for each category that isn't as it was
    bool isSuperArmor = false;
    bool isExcludePerfectCheck = false;
    uint8_t isInvincible = 0; // InvincibleFlags
};

// All buffs of a unit, added up. Details of active skills add, the skill controller begins anew whenever one comes or
// goes, everybody else reads.
class SkillBuffParams : public SkillBuffSums {
public:
    void setup(bool isPlayerUnit) { isPlayerUnit_ |= isPlayerUnit; }
    bool isPlayerUnit() const { return isPlayerUnit_; }
    void reset();
    void clampRangeValue();
    void paramPostProcessing();

    float damageOnDamage(float damage, UnitBase* unit) const; // what a hit of that damage does to a player unit

    // By attribute; empty until one is added to. Others read 0 for what a list doesn't have.
    using AttributeList = std::vector<float>;
    float getAttackAttributeResist(int index) const { return getListFloatValue(attackAttributeResistList, index); }
    void addAttackAttributeResist(int index, float value) {
        addListFloatValue(attackAttributeResistList, index, value);
    }
    float getAttackAttributeAggressivityPct(int index) const {
        return getListFloatValue(attackAttributeAggressivityPctList, index);
    }
    void addAttackAttributeAggressivityPct(int index, float value) {
        addListFloatValue(attackAttributeAggressivityPctList, index, value);
    }
    float getAttackAttributeAggressivityAdd(int index) const {
        return getListFloatValue(attackAttributeAggressivityAddList, index);
    }
    void addAttackAttributeAggressivityAdd(int index, float value) {
        addListFloatValue(attackAttributeAggressivityAddList, index, value);
    }
    float getFinallyAttributeGivenDamagePct(int index) const {
        return getListFloatValue(finallyAttributeGivenDamagePct, index);
    }
    void addFinallyAttributeGivenDamagePct(int index, float value) {
        addListFloatValue(finallyAttributeGivenDamagePct, index, value);
    }
    float getFinallyAttributeReceiveDamagePct(int index) const {
        return getListFloatValue(finallyAttributeReceiveDamagePct, index);
    }
    void addFinallyAttributeReceiveDamagePct(int index, float value) {
        addListFloatValue(finallyAttributeReceiveDamagePct, index, value);
    }

    // Speed of melee motions.
    static int combineCommandIDEventType(int commandId, int eventType) { return commandId * 100 + eventType; }
    static void divideCommandIDEventType(int key, int& commandId, int& eventType) {
        commandId = key / 100;
        eventType = key - commandId * 100;
    }
    float getShortAttackMotionSpeedPct(int commandId, int eventType) const;
    void addShortAttackMotionSpeedPct(int commandId, int eventType, float value);

    // By shot command.
    float getShotRecoilForcePct(int commandId) const; // at least -1
    void setShotRecoilForcePct(int commandId, float value) { shotRecoilForcePct[commandId] += value; }
    // Null: nothing, or no command that can be buffed. Good until the next rebuild.
    SkillBuffBulletParams* getShotBulletParams(int commandId, bool createNewInstance);

    EndureDeathData endureDeath;
    base::OrderedMap<int, float> badStatusResistList; // by category × 10000 + type
    base::OrderedMap<std::string, float> badStatusWreakList, badStatusDamageRatioWreakList; // by status id
    AttributeList attackAttributeResistList;
    AttributeList attackAttributeAggressivityPctList, attackAttributeAggressivityAddList;
    AttributeList finallyAttributeGivenDamagePct, finallyAttributeReceiveDamagePct;
    std::map<int, float> shortAttackMotionSpeedPct, shotRecoilForcePct;

private:
    static float getListFloatValue(const AttributeList& list, int index) {
        return index >= 0 && index < int(list.size()) ? list[size_t(index)] : 0;
    }
    static void addListFloatValue(AttributeList& list, int index, float value);

    bool isPlayerUnit_ = false;
    std::map<int, std::shared_ptr<SkillBuffBulletParams>> shotBulletParams_;
};

}
