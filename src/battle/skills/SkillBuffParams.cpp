/*
 * Keeps the sums of a unit's buffs and answers what they come to. They are reset, added up, and
 * then limited by paramPostProcessing before they are read. Values for a single command are held
 * in maps by command, and only for player units; for others those lookups find nothing. The last
 * function decides from the summed homing values how a bullet flies.
 */
#include "battle/skills/SkillBuffParams.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/SkillBuffBulletParams.h"
#include "battle/skills/SkillValueRange.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include <algorithm>

namespace UnitCtrl::Skill {

// Lists keep their length, since bullets and damage walk them by attribute.
void SkillBuffParams::reset() {
    // Assigns only the SkillBuffSums part. Members outside it are cleared one by one below, so a
    // new one needs its own line here.
    static_cast<SkillBuffSums&>(*this) = {};
    endureDeath.clear();
    badStatusResistList.clear();
    badStatusWreakList.clear();
    badStatusDamageRatioWreakList.clear();
    for (AttributeList* list :
         {&attackAttributeResistList, &attackAttributeAggressivityPctList, &attackAttributeAggressivityAddList,
          &finallyAttributeGivenDamagePct, &finallyAttributeReceiveDamagePct})
        std::fill(list->begin(), list->end(), 0.f);
    shortAttackMotionSpeedPct.clear();
    shotRecoilForcePct.clear();
    // Pointers got from getShotBulletParams must not be used after this.
    shotBulletParams_.clear();
}

// Limits the totals, not each buff, so the order of adding does not matter. Were the upper limit
// 1, then 0.8, 0.6 and -0.5 come to 0.9, while limiting at every step would give 0.5.
void SkillBuffParams::clampRangeValue() {
    using Range = SkillValueRange;
    auto clamp = [](float& value, const ValueRange& range) { value = range.clamp(value); };
    clamp(hitPointPct, Range::MaxHitPointPct);
    clamp(hitPointAdd, Range::MaxHitPointAdd);
    clamp(longAttackPct, Range::LongAttackPct);
    clamp(longAttackAdd, Range::LongAttackAdd);
    clamp(shortAttackPct, Range::ShortAttackPct);
    clamp(shortAttackAdd, Range::ShortAttackAdd);
    clamp(defencePct, Range::DefencePct);
    clamp(defenceAdd, Range::DefenceAdd);
    clamp(moveSpeedPct, Range::MoveSpeedPct);
    clamp(moveSpeedAdd, Range::MoveSpeedAdd);
    clamp(finallyGivenDamagePct, Range::FinallyGivenDamagePct);
    clamp(finallyGivenDamageAdd, Range::FinallyGivenDamageAdd);
    clamp(finallyReceiveDamagePct, Range::FinallyReceiveDamagePct);
    clamp(finallyReceiveDamageAdd, Range::FinallyReceiveDamageAdd);
    for (float& value : finallyAttributeGivenDamagePct) clamp(value, Range::FinallyAttributeGivenDamagePct);
    for (float& value : finallyAttributeReceiveDamagePct) clamp(value, Range::FinallyAttributeReceiveDamagePct);
    for (float& value : attackAttributeAggressivityPctList) clamp(value, Range::AttackAttributeAggressivityPct);
    for (float& value : attackAttributeAggressivityAddList) clamp(value, Range::AttackAttributeAggressivityAdd);
}

// Belongs after the last buff: what is added later is not limited.
void SkillBuffParams::paramPostProcessing() {
    clampRangeValue();
    endureDeath.adjustmentCounter();
}

// damageCutPct is in percent of the unit's maximum: with 2000 hit points and 5, damage up to 100
// becomes 1, and 101 passes whole. At 0 or below, the unit is not even asked.
float SkillBuffParams::damageOnDamage(float damage, UnitBase* unit) const {
    if (damageCutPct <= 0 || damage > unit->getMaxHitPoint() * damageCutPct / 100) return damage;
    return 1;
}

// The list gets its length at the first use. An index outside it adds nothing.
void SkillBuffParams::addListFloatValue(AttributeList& list, int index, float value) {
    if (list.empty()) list = UnitBattleParam::createAttackAttributeResistList();
    if (index >= 0 && index < int(list.size())) list[size_t(index)] += value;
}

// Uses find because [] would insert a missing key, and cannot be used on a const map.
static float valueOf(const std::map<int, float>& values, int key) {
    const auto found = values.find(key);
    return found == values.end() ? 0 : found->second;
}
float SkillBuffParams::getShortAttackMotionSpeedPct(int commandId, int eventType) const {
    return valueOf(shortAttackMotionSpeedPct, combineCommandIDEventType(commandId, eventType));
}
void SkillBuffParams::addShortAttackMotionSpeedPct(int commandId, int eventType, float value) {
    if (isPlayerUnit_) shortAttackMotionSpeedPct[combineCommandIDEventType(commandId, eventType)] += value;
}
// Limited only when read: two buffs of -0.7 are stored as -1.4 and give -1, and a later 0.6 brings
// the sum to -0.8.
float SkillBuffParams::getShotRecoilForcePct(int commandId) const {
    return std::max(-1.f, valueOf(shotRecoilForcePct, commandId));
}

// Gives null for units that are not players, for commands that are no shots, and for shots without
// buffs so far unless createNewInstance is set. The map keeps ownership, and later calls for the
// same command get the same object.
SkillBuffBulletParams* SkillBuffParams::getShotBulletParams(int commandId, bool createNewInstance) {
    const bool isShot = (commandId >= 0 && commandId <= int(ShotCommandType::Charge)) ||
                        commandId == int(ShotCommandType::Stand4) || commandId == int(ShotCommandType::Stand5);
    if (!isPlayerUnit_ || !isShot) return nullptr;
    if (const auto found = shotBulletParams_.find(commandId); found != shotBulletParams_.end())
        return found->second.get();
    if (!createNewInstance) return nullptr;
    return (shotBulletParams_[commandId] = std::make_shared<SkillBuffBulletParams>()).get();
}

// Any value other than 0 is enough, a negative one too: correctAccelAdd of 0.1 gives 1 whatever
// the default. Buffs that cancel out to exactly 0 leave the default type.
int SkillBuffBulletParams::getBallisticsTypeId(int defaultTypeId) const {
    constexpr int homing = 1; // BulletBase::Type::Homing
    for (float value :
         {correctRatioPct, correctRatioAdd, correctAccelPct, correctAccelAdd, correctMaxPct, correctMaxAdd,
          correctStartPct, correctStartAdd, correctTimePct, correctTimeAdd, correctEndRangePct, correctEndRangeAdd})
        if (value != 0) return homing;
    return defaultTypeId;
}

}
