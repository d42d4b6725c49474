/*
 * Holds the table that leads from the type of a detail to the function that carries it out.
 * `getEffectFunc` looks the function up when a detail is set up, and `SkillDetail::apply` calls it
 * later with the owner, the unit, her buffs and the effect. Many functions only add to
 * SkillBuffParams, whose sums begin anew with each rebuild; others go on to the active skills or
 * the shot controller. Templates take the field to change as an argument, so that one body serves
 * many types. A result of false means that the effect could not be applied.
 */
#include "battle/skills/SkillDetailEvent.h"
#include "base/Convert.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/SkillBuffBulletParams.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/SkillDetailType.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/Attribute.h"
#include "core/Singleton.h"
#include "tables/skills/Attack_AttributeTableAccessor.h"
#include <unordered_map>

namespace UnitCtrl::Skill {

namespace SkillDetailEvent {

// Without the check for empty, a row with no category would match all skills that have none
// either.
bool checkSameDetailCategory(const std::string& skillCategory, const std::string& category) {
    return !category.empty() && skillCategory == category;
}

}

namespace {

using namespace SkillDetailEvent;
using Psv = PassiveSkill;
using Unit = UnitBase;
using Buff = SkillBuffParams;
using Bullet = SkillBuffBulletParams;

// Each value is rounded by itself before it is added, so a sum is made of fractions that are
// already cut to five digits.
float ratioOf(const Effect& effect) { return SkillDetail::percentRatio(effect.value); }

// For None, which is a known type without an effect. It reports success, whereas a type that isn't
// in the table has no function at all.
bool effectDefault(Psv*, Unit*, Buff&, Effect&) { return true; }

// --- sums

template <auto field>
bool addPct(Psv*, Unit*, Buff& buff, Effect& effect) {
    // Fractions add up and don't multiply: details of 10 and 20 percent make 0.3, so
    // `calcTotalPercentAdding` turns a base of 200 into 260 and not 264.
    buff.*field += ratioOf(effect);
    return true;
}
template <auto field>
bool add(Psv*, Unit*, Buff& buff, Effect& effect) {
    // Taken as it is and not scaled by the fractions: a base of 200 with 0.1 and an addition of 5
    // gives 225.
    buff.*field += effect.value;
    return true;
}
// The first pointer picks the record within the buffs, the second the field within that record, so
// steps and leg weight share this body.
template <auto record, auto field> // of how a player unit moves
bool addMovePct(Psv*, Unit*, Buff& buff, Effect& effect) {
    // `SkillBuffParams::setup` must have marked the buffs as those of a player unit before details
    // are applied. For other units both records stay as they were.
    if (!buff.isPlayerUnit()) return false;
    (buff.*record).*field += ratioOf(effect);
    return true;
}
template <auto flag>
bool set(Psv*, Unit*, Buff& buff, Effect&) {
    // Assigns and returns true in one go. The value of the detail plays no part, so even 0
    // switches the flag on; no detail can switch it off again.
    return buff.*flag = true;
}

// --- hit points that come or go once, as the skill comes on

bool effectWrapAddingMaxHPPct(Psv*, Unit* unit, Buff& buff, Effect& effect) {
    // Rounded for each detail and not for the sum: with a maximum of 104, two details of 10
    // percent give 10 each, 20 together, where 20.8 would have made 21. A negative value takes hit
    // points.
    buff.wrapAddingHitPoint += base::toNearest<int>(unit->getMaxHitPoint() * ratioOf(effect));
    return true;
}
bool effectWrapAddingCurrentHPPct(Psv*, Unit* unit, Buff& buff, Effect& effect) {
    // Only collects the amount and leaves the unit alone. Two such details in a row therefore read
    // the same hit points, unlike `effectRecoveryCurrentHPPct`, which heals at once.
    buff.wrapAddingHitPoint += base::toNearest<int>(unit->getHitPoint() * ratioOf(effect));
    return true;
}
bool effectWrapAddingHPAdd(Psv*, Unit*, Buff& buff, Effect& effect) {
    // Shares its sum with the two above, so what all three kinds give or take is settled as one
    // amount.
    buff.wrapAddingHitPoint += base::toNearest<int>(effect.value);
    return true;
}

// --- attributes

enum class Family { Any, First, Second };

// `adder` decides which list grows, `family` which attributes are let in, and `isPercent` whether
// the value is turned into a fraction first.
template <void (Buff::*adder)(int, float), Family family = Family::Any, bool isPercent = true>
bool addAttribute(Psv*, Unit*, Buff& buff, Effect& effect) {
    using Common::Attribute;
    if (effect.valueStr.empty()) return false;
    // The text names the attribute, and its place in the attribute table is the index into the
    // lists of the buffs.
    const int index = Singleton<Attack_AttributeTableAccessor>::Instance()->getArrayIndex(effect.valueStr);
    // The types for first and second attributes add to the same two lists. These checks keep a row
    // from reaching an attribute of the other family through the wrong type.
    if (family == Family::First && !Attribute::isFirstAttribute(uint8_t(index))) return false;
    if (family == Family::Second && !Attribute::isSecondAttribute(uint8_t(index))) return false;
    (buff.*adder)(index, isPercent ? ratioOf(effect) : effect.value);
    return true;
}

// --- ailments

bool effectResistBadStatus(Psv*, Unit*, Buff& buff, Effect& effect) {
    if (effect.valueStr.empty()) return false;
    // One text can hold several resistances, each with its own amount; the value of the detail
    // isn't used here.
    for (const auto& [type, resist] : UnitBadStatusCtrl::getResistKeyValueList(effect.valueStr)) {
        if (type < 0) continue;
        // Capped at 1 with each addition and not at the end, so the order counts once an amount is
        // negative: 0.8, 0.5 and -0.3 end at 0.7, though they add up to 1.
        if (float* sum = buff.badStatusResistList.find(type))
            *sum = std::min(1.f, *sum + resist);
        else
            buff.badStatusResistList.set(type, resist);
    }
    return true;
}
// `list` is one of the two maps by status id, so the build-up of an ailment and its damage ratio
// share this body.
template <auto list>
bool effectWreakBadStatus(Psv*, Unit*, Buff& buff, Effect& effect) {
    // Refusing 0 here keeps `operator[]` below from making an entry that says nothing. The amount
    // is added as it stands, without turning it into a fraction.
    if (effect.valueStr.empty() || effect.value == 0) return false;
    (buff.*list)[effect.valueStr] += effect.value;
    return true;
}

// --- guards

bool effectDamageRateLossDamage(Psv*, Unit*, Buff& buff, Effect& effect) {
    if (effect.value <= 0) return false;
    // The largest counts and nothing adds up: 5 and 8 give 8. It stays in percent, unlike the
    // fractions around it.
    buff.damageCutPct = std::max(buff.damageCutPct, effect.value);
    return true;
}
bool effectEndureDeath(Psv*, Unit*, Buff& buff, Effect& effect) {
    // The number adds up, but the time is that of the detail applied last: 3 seconds, then 5,
    // leave a count of 2 and 5 seconds.
    ++buff.endureDeath.activeateNum;
    buff.endureDeath.invincibleTime = effect.value;
    return true;
}
bool effectInvincible(Psv*, Unit*, Buff& buff, Effect& effect) {
    // A value of exactly 1 gives 1 | 2 = 3, any other value gives 1. This assigns and doesn't add
    // bits, so with several such details the last one decides about the shining.
    buff.isInvincible = InvincibleFlags::SkillActive | (effect.value == 1 ? InvincibleFlags::DisableShining : 0);
    return true;
}

// --- active skills of a category

template <class Change>
bool eachSkillOfCategory(const Unit* unit, const Effect& effect, Change change) {
    // Runs `change` on the buff data of each active skill whose category equals the text of the
    // detail. The result is false only without a skill controller; if no skill matches, it is
    // still true and no refresh is asked for, since the callers set those flags within `change`.
    UnitSkillCtrl* skills = unit->SkillCtrl();
    if (!skills) return false;
    for (const auto& skill : skills->ActiveSkills())
        if (checkSameDetailCategory(skill->DetailCategoryName, effect.valueStr))
            change(*skills, skill->DetailBuffData());
    return true;
}
// Uses that are given stay: each time that the skill comes on gives them anew.
bool effectDetailCategoryActiveSkillCountAdd(Psv*, Unit* unit, Buff&, Effect& effect) {
    return eachSkillOfCategory(unit, effect, [&](UnitSkillCtrl& skills, ActiveSkill::SkillBuffData& data) {
        // Both count types are listed in `isOneTimeExecuteType`. That keeps a rebuild from adding
        // the same uses again while the skill stays on.
        data.countAdd += base::toInteger<int>(effect.value);
        skills.IsRefreshSkillButton = true;
    });
}
bool effectDetailCategoryActiveSkillCountPct(Psv*, Unit* unit, Buff&, Effect& effect) {
    return eachSkillOfCategory(unit, effect, [&](UnitSkillCtrl& skills, ActiveSkill::SkillBuffData& data) {
        // Percentages are kept apart from the whole uses of `countAdd`, and nothing is rounded
        // here.
        data.countPct += ratioOf(effect);
        skills.IsRefreshSkillButton = true;
    });
}
// One body for effect time and cool time, as a fraction or in plain units. A cool time of -20
// percent adds -0.2.
template <auto field, bool isPercent>
bool effectDetailCategoryActiveSkillTime(Psv*, Unit* unit, Buff&, Effect& effect) {
    // These types aren't one-time, so each rebuild adds them again. The fields have to be back at
    // their start before that, or the times would grow with every rebuild.
    return eachSkillOfCategory(unit, effect, [&](UnitSkillCtrl& skills, ActiveSkill::SkillBuffData& data) {
        data.*field += isPercent ? ratioOf(effect) : effect.value;
        // Times ask for a refresh of the cool time, where counts ask for one of the button.
        skills.IsRefreshSkillCoolTime = true;
    });
}

// --- single commands

bool effectCustomAttackMotionSpeedPct(Psv*, Unit*, Buff& buff, Effect& effect) {
    // The event type is fixed for this detail; the row names only the command.
    // `combineCommandIDEventType` makes 1203 of command 12 and this event.
    constexpr int bulletEvent = 3;
    // Parsed here because `parseValueStr` doesn't cover this type and leaves its cache empty. A
    // text that isn't a number refuses.
    const auto command = base::tryParse<int>(effect.valueStr);
    if (!command) return false;
    buff.addShortAttackMotionSpeedPct(*command, bulletEvent, ratioOf(effect));
    return true;
}

// Gives the record that collects all changes to the shots of one command and makes it if there is
// none. The result is null without a command number, for command 0 and for commands that can't be
// buffed, so callers have to check. It must not be kept beyond the next rebuild.
Bullet* getBuffBulletParams(Buff& buff, const Effect& effect) {
    const int command = effect.cacheValue ? effect.cacheValue->intVal : 0;
    return command != 0 ? buff.getShotBulletParams(command, true) : nullptr;
}
// `isPercent` has to agree with the field: true for those ending in Pct, false for those ending in
// Add. Nothing checks this, and a mix-up would be off by a factor of 100.
template <auto field, bool isPercent>
bool addBullet(Psv*, Unit*, Buff& buff, Effect& effect) {
    Bullet* bullet = getBuffBulletParams(buff, effect);
    // A value of 0 counts as not applied, though the record of the command may have been made by
    // then.
    if (!bullet || effect.value == 0) return false;
    bullet->*field += isPercent ? ratioOf(effect) : effect.value;
    return true;
}
template <auto field, bool isPercent>
bool effectCustomShotRange(Psv* psv, Unit* unit, Buff& buff, Effect& effect) {
    // The same record that `addBullet` adds to below, so the range read afterwards already
    // contains this detail.
    const Bullet* bullet = getBuffBulletParams(buff, effect);
    if (!bullet) return false;
    // Its result is ignored on purpose: with a value of 0 the sums stay as they are and are still
    // passed on.
    addBullet<field, isPercent>(psv, unit, buff, effect);
    // The shot controller gets both sums whichever of them changed, so fraction and addition stay
    // together. Without a shot controller the change still stands in the buffs. The cached number
    // is there for certain, as the record was found by it.
    if (ShotCtrl* shots = unit->ActionCtrl() ? unit->ActionCtrl()->getShotCtrl() : nullptr)
        shots->setShotRangeBuff(effect.cacheValue->intVal, bullet->rangeMaxPct, bullet->rangeMaxAdd);
    return true;
}
// Recoil is kept in a map of its own and not in the bullet record, so this works for a command
// that has no such record.
bool effectCustomShotRecoilForcePct(Psv*, Unit*, Buff& buff, Effect& effect) {
    const int command = effect.cacheValue ? effect.cacheValue->intVal : 0;
    if (command == 0 || effect.value == 0) return false;
    // This adds in spite of its name: -30 and -20 percent for one command make -0.5.
    buff.setShotRecoilForcePct(command, ratioOf(effect));
    return true;
}

using enum SkillDetailType;
using Data = ActiveSkill::SkillBuffData;
using Weight = SkillBuffWeightDivisionParams;
using Step = SkillBuffStepParams;
// Short names for the two records, used as first argument of `addMovePct` in the table below.
constexpr auto weight = &Buff::weightParams;
constexpr auto step = &Buff::stepParams;

// A new type needs a line here, or its details do nothing. It also belongs in
// `isOneTimeExecuteType` if it acts at once and isn't a sum, and in `parseValueStr` if its
// function reads the cached text. Of two lines with one type the first would count, without a
// warning. The map is filled during static initialization, so details can't be set up from the
// initializers of other files.
const std::unordered_map<SkillDetailType, Effect::ApplyFunc> effectFuncs{
    {None, effectDefault},
    {LongAttackPct, addPct<&Buff::longAttackPct>},
    {LongAttackAdd, add<&Buff::longAttackAdd>},
    {ShortAttackPct, addPct<&Buff::shortAttackPct>},
    {ShortAttackAdd, add<&Buff::shortAttackAdd>},
    {DefencePct, addPct<&Buff::defencePct>},
    {DefenceAdd, add<&Buff::defenceAdd>},
    {WrapAddingMaxHPPct, effectWrapAddingMaxHPPct},
    {WrapAddingCurrentHPPct, effectWrapAddingCurrentHPPct},
    {WrapAddingHPAdd, effectWrapAddingHPAdd},
    {RecoveryTimeIntervalMaxHPPct, effectRecoveryTimeInterval},
    {RecoveryTimeIntervalCurrentHPPct, effectRecoveryTimeInterval},
    {RecoveryTimeIntervalHPAdd, effectRecoveryTimeInterval},
    {RecoveryMaxHPPct, effectRecoveryMaxHPPct},
    {RecoveryCurrentHPPct, effectRecoveryCurrentHPPct},
    {RecoveryHPAdd, effectRecoveryHPAdd},
    {RecoveryMaxSkillPointPct, effectRecoveryMaxSkillPointPct},
    {RecoveryCurrentSkillPointPct, effectRecoveryCurrentSkillPointPct},
    {RecoverySkillPointAdd, effectRecoverySkillPointAdd},
    {TakeSkillPointPct, addPct<&Buff::skillPointPct>},
    {DefeatTakeSkillPointPct, addPct<&Buff::defeatSkillPointPct>},
    {RecoveryTimeIntervalMaxSkillPointPct, effectRecoveryTimeInterval},
    {RecoveryTimeIntervalCurrentSkillPointPct, effectRecoveryTimeInterval},
    {RecoveryTimeIntervalSkillPointAdd, effectRecoveryTimeInterval},
    {StaminaConsumptionPct, addPct<&Buff::staminaConsumptionPct>},
    {RecoveryStaminaPct, effectRecoveryStaminaPct},
    {MoveSpeedPct, addPct<&Buff::moveSpeedPct>},
    {MoveSpeedAdd, add<&Buff::moveSpeedAdd>},
    {FinallyGivenDamagePct, addPct<&Buff::finallyGivenDamagePct>},
    {FinallyGivenDamageAdd, add<&Buff::finallyGivenDamageAdd>},
    {FinallyAttributeGivenDamagePct, addAttribute<&Buff::addFinallyAttributeGivenDamagePct>},
    {FinallyReceiveDamagePct, addPct<&Buff::finallyReceiveDamagePct>},
    {FinallyReceiveDamageAdd, add<&Buff::finallyReceiveDamageAdd>},
    {FinallyAttributeReceiveDamagePct, addAttribute<&Buff::addFinallyAttributeReceiveDamagePct>},
    {AbsorbGivenDamagePct, effectAbsorbGivenDamagePct},
    {DamageRateLossDamage, effectDamageRateLossDamage},
    {ResistBadStatus, effectResistBadStatus},
    {WreakBadStatusAdd, effectWreakBadStatus<&Buff::badStatusWreakList>},
    {WreakBadStatusDamageRatioAdd, effectWreakBadStatus<&Buff::badStatusDamageRatioWreakList>},
    {ResistAttackAttribute, addAttribute<&Buff::addAttackAttributeResist>},
    {AttackAttributeAggressivityPct, addAttribute<&Buff::addAttackAttributeAggressivityPct, Family::Second>},
    {AttackAttributeAggressivityAdd, addAttribute<&Buff::addAttackAttributeAggressivityAdd, Family::Second, false>},
    {MaxHitPointPct, addPct<&Buff::hitPointPct>},
    {MaxHitPointAdd, add<&Buff::hitPointAdd>},
    {DetailCategoryActiveSkillCountAdd, effectDetailCategoryActiveSkillCountAdd},
    {DetailCategoryActiveSkillEffectTimePct, effectDetailCategoryActiveSkillTime<&Data::effectTimePct, true>},
    {DetailCategoryActiveSkillEffectTimeAdd, effectDetailCategoryActiveSkillTime<&Data::effectTimeAdd, false>},
    {DetailCategoryActiveSkillCoolTimePct, effectDetailCategoryActiveSkillTime<&Data::coolTimePct, true>},
    {DetailCategoryActiveSkillCoolTimeAdd, effectDetailCategoryActiveSkillTime<&Data::coolTimeAdd, false>},
    {DetailCategoryActiveSkillCountPct, effectDetailCategoryActiveSkillCountPct},
    {RecoveryActiveSkillCountPct, effectRecoveryActiveSkillCount},
    {RecoveryActiveSkillCountAdd, effectRecoveryActiveSkillCount},
    {AttackFirstAttributeAggressivityPct, addAttribute<&Buff::addAttackAttributeAggressivityPct, Family::First>},
    {AttackFirstAttributeAggressivityAdd, addAttribute<&Buff::addAttackAttributeAggressivityAdd, Family::First, false>},
    {HomingLimitationSetGrater, effectHomingLimitationSetGrater},
    {ChargeShotTimePct, addPct<&Buff::chargeShotTimePct>},
    {MultiLockDelayTimePct, addPct<&Buff::multiLockDelayPct>},
    {WeightDivisionAccelRatioPct, addMovePct<weight, &Weight::weightDivisionAccelRatioPct>},
    {WeightDivisionDecelRatioPct, addMovePct<weight, &Weight::weightDivisionDecelRatioPct>},
    {WeightDivisionDashStaminaSecPct, addMovePct<weight, &Weight::weightDivisionDashStaminaSecPct>},
    {WeightDivisionDashForceMaxPct, addMovePct<weight, &Weight::weightDivisionDashForceMaxPct>},
    {WeightDivisionDashStartForceMaxPct, addMovePct<weight, &Weight::weightDivisionDashStartForceMaxPct>},
    {WeightDivisionDashStartSecPct, addMovePct<weight, &Weight::weightDivisionDashStartSecPct>},
    {WeightDivisionStaminaRecoverSecPct, addMovePct<weight, &Weight::weightDivisionStaminaRecoverSecPct>},
    {WeightDivisionStaminaRecoverWaitPct, addMovePct<weight, &Weight::weightDivisionStaminaRecoverWaitPct>},
    {StepMoveScaleLRPct, addMovePct<step, &Step::stepMoveScaleLRPct>},
    {StepMoveScaleFBPct, addMovePct<step, &Step::stepMoveScaleFBPct>},
    {StepTimeLRPct, addMovePct<step, &Step::stepTimeLRPct>},
    {StepTimeFBPct, addMovePct<step, &Step::stepTimeFBPct>},
    {StepUseStaminaRatioPct, addMovePct<step, &Step::stepUseStaminaRatioPct>},
    {StepNeedStaminaRatioPct, addMovePct<step, &Step::stepNeedStaminaRatioPct>},
    {StepInvTimeLRPct, addMovePct<step, &Step::stepInvTimeLRPct>},
    {StepInvTimeFBPct, addMovePct<step, &Step::stepInvTimeFBPct>},
    {StepCancelTimingLRPct, addMovePct<step, &Step::stepCancelTimingLRPct>},
    {StepCancelTimingFBPct, addMovePct<step, &Step::stepCancelTimingFBPct>},
    {StepCancelScaleLRPct, addMovePct<step, &Step::stepCancelScaleLRPct>},
    {StepCancelScaleFBPct, addMovePct<step, &Step::stepCancelScaleFBPct>},
    {StepPeakTimingLRPct, addMovePct<step, &Step::stepPeakTimingLRPct>},
    {StepPeakTimingFBPct, addMovePct<step, &Step::stepPeakTimingFBPct>},
    {ExArmShot, set<&Buff::isExArmShot>},
    {ExArmAttack, set<&Buff::isExArmAttack>},
    {ExLegShot, set<&Buff::isExLegShot>},
    {ChangeShotCommandVariation, effectChangeShotCommandVariation},
    {IsSuperArmor, set<&Buff::isSuperArmor>},
    {IsEndureDeath, effectEndureDeath},
    {IsInvincible, effectInvincible},
    {IsExcludePerfectCheck, set<&Buff::isExcludePerfectCheck>},
    {SetFreezeTime, effectSetFreezeTime},
    {ChangeVisualOptionParts, effectChangeVisualOptionParts},
    {ChangeOptionPartsBodyAnimation, effectChangeOptionPartsBodyAnimation},
    {ResetBadStatusValue, effectResetBadStatusValue},
    {DeleteBadStatus, effectDeleteBadStatus},
    {DeleteSelectedBadStatus, effectDeleteSelectedBadStatus},
    {CustomAttackMotionSpeedPct, effectCustomAttackMotionSpeedPct},
    {CustomShotSpeedPct, addBullet<&Bullet::speedPct, true>},
    {CustomShotSpeedAdd, addBullet<&Bullet::speedAdd, false>},
    {CustomShotAccelPct, addBullet<&Bullet::accelPct, true>},
    {CustomShotAccelAdd, addBullet<&Bullet::accelAdd, false>},
    {CustomShotAccelStartPct, addBullet<&Bullet::accelStartPct, true>},
    {CustomShotAccelStartAdd, addBullet<&Bullet::accelStartAdd, false>},
    {CustomShotSpeedMaxPct, addBullet<&Bullet::speedMaxPct, true>},
    {CustomShotSpeedMaxAdd, addBullet<&Bullet::speedMaxAdd, false>},
    {CustomShotLifeTimePct, addBullet<&Bullet::lifeTimePct, true>},
    {CustomShotLifeTimeAdd, addBullet<&Bullet::lifeTimeAdd, false>},
    {CustomShotRangeMaxPct, effectCustomShotRange<&Bullet::rangeMaxPct, true>},
    {CustomShotRangeMaxAdd, effectCustomShotRange<&Bullet::rangeMaxAdd, false>},
    {CustomShotDecayStartRatioPct, addBullet<&Bullet::decayStartRatioPct, true>},
    {CustomShotDecayStartRatioAdd, addBullet<&Bullet::decayStartRatioAdd, false>},
    {CustomShotDecayMaxRatioPct, addBullet<&Bullet::decayMaxRatioPct, true>},
    {CustomShotDecayMaxRatioAdd, addBullet<&Bullet::decayMaxRatioAdd, false>},
    {CustomShotCorrectRatioPct, addBullet<&Bullet::correctRatioPct, true>},
    {CustomShotCorrectRatioAdd, addBullet<&Bullet::correctRatioAdd, false>},
    {CustomShotCorrectAccelPct, addBullet<&Bullet::correctAccelPct, true>},
    {CustomShotCorrectAccelAdd, addBullet<&Bullet::correctAccelAdd, false>},
    {CustomShotCorrectMaxPct, addBullet<&Bullet::correctMaxPct, true>},
    {CustomShotCorrectMaxAdd, addBullet<&Bullet::correctMaxAdd, false>},
    {CustomShotCorrectStartPct, addBullet<&Bullet::correctStartPct, true>},
    {CustomShotCorrectStartAdd, addBullet<&Bullet::correctStartAdd, false>},
    {CustomShotCorrectTimePct, addBullet<&Bullet::correctTimePct, true>},
    {CustomShotCorrectTimeAdd, addBullet<&Bullet::correctTimeAdd, false>},
    {CustomShotCorrectEndRangePct, addBullet<&Bullet::correctEndRangePct, true>},
    {CustomShotCorrectEndRangeAdd, addBullet<&Bullet::correctEndRangeAdd, false>},
    {CustomShotEffectScalePct, addBullet<&Bullet::effectScalePct, true>},
    {CustomShotEffectScaleAdd, addBullet<&Bullet::effectScaleAdd, false>},
    {CustomShotEffectScaleZPct, addBullet<&Bullet::effectScaleZPct, true>},
    {CustomShotEffectScaleZAdd, addBullet<&Bullet::effectScaleZAdd, false>},
    {CustomShotMuzzleEffectScalePct, addBullet<&Bullet::muzzleEffectScalePct, true>},
    {CustomShotMuzzleEffectScaleAdd, addBullet<&Bullet::muzzleEffectScaleAdd, false>},
    {CustomShotDamageRatioPct, addBullet<&Bullet::damageRatioPct, true>},
    {CustomShotDamageRatioAdd, addBullet<&Bullet::damageRatioAdd, false>},
    {CustomShotHitDelayPct, addBullet<&Bullet::hitDelayPct, true>},
    {CustomShotHitDelayAdd, addBullet<&Bullet::hitDelayAdd, false>},
    {CustomShotHitCountMaxPct, addBullet<&Bullet::hitCountMaxPct, true>},
    {CustomShotHitCountMaxAdd, addBullet<&Bullet::hitCountMaxAdd, false>},
    {CustomShotBulletGroupEffectScalePct, addBullet<&Bullet::bulletGroup1EffectScalePct, true>},
    {CustomShotAbsorbGivenDamagePct, addBullet<&Bullet::absorbGivenDamagePct, true>},
    {CustomShotRecoilForcePct, effectCustomShotRecoilForcePct},
};

}

SkillDetail::ParamEffect::ApplyFunc SkillDetail::ParamEffect::getEffectFunc(Type type) {
    const auto found = effectFuncs.find(type);
    // Null is a valid answer: `SkillDetail::apply` then skips the call. Searching with `find` also
    // leaves the constant map as it is, which `operator[]` could not.
    return found == effectFuncs.end() ? nullptr : found->second;
}

}
