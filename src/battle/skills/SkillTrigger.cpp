/*
 * Decides whether the conditions of a skill hold for a unit. addCondition() takes a type, a number
 * and a text, looks the type up in a table of check and preset functions, lets the preset run if
 * there is an owner, and stores the result; check() later asks the stored functions one after
 * another and gives up at the first that fails. A preset turns the text into convUint, registers a
 * step with a JustCounts object of a skill, the areas, the movement or the avatar, or does both.
 * The matching check must then ask for that step with the same numbers.
 */
#include "battle/skills/SkillTrigger.h"
#include "base/Convert.h"
#include "battle/Battle.h"
#include "battle/ProgressManager.h"
#include "battle/areas/AreaManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/shots/AttackBase.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/JustCounts.h"
#include "battle/skills/OnSkillTriggerManager.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/SkillTriggerType.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/Attribute.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "tables/skills/SkilltriggerTableAccessor.h"
#include <cmath>

namespace UnitCtrl::Skill {

namespace {

using Type = SkillTriggerType;
using Condition = SkillTrigger::TriggerData;
using SkillPtr = const PassiveSkill*;
using UsualCheck = SkillTrigger::UnusualCheckType;

int number(const Condition& c) { return base::toInteger<int>(c.value); }
// Skills by the text of the condition, and in `5201` by its number.
ActiveSkill* skillIn(UnitBase& unit, int slot) {
    // A unit without a SkillCtrl() gives null, so callers must test the result before they use it.
    return unit.SkillCtrl() ? unit.SkillCtrl()->getActiveSkill(BattleUI::SkillType(slot)) : nullptr;
}
// convUint holds the slot only after convStrNumber() has run, so a type whose check comes here
// needs a preset that calls it.
ActiveSkill* skillOf(const Condition& c, UnitBase& unit) { return skillIn(unit, int(c.convUint)); }
ActiveSkill* specialOf(UnitBase& unit) { return skillIn(unit, int(BattleUI::SkillType::Special)); }
// Follows SkillCtrl() without a test, so a caller has to test it earlier in the same &&.
bool isExecSpSkill(const UnitBase& unit) { return unit.SkillCtrl()->IsExecSpSkill(); }

// Turns the whole answer round, also where the check failed for want of a controller:
// WhenNotDashing holds for a unit without a MoveCtrl(). Conditions that must fail in that case as
// well have a check of their own, such as checkIsStaminaUnder.
template <SkillTrigger::CheckFunc check>
bool isNot(SkillPtr psv, Condition& c, UnitBase& unit) {
    return !check(psv, c, unit);
}

bool checkIsDefault(SkillPtr, Condition&, UnitBase&) { return true; }

// --- the unit and her skill points

bool checkIsHpOver(SkillPtr, Condition& c, UnitBase& unit) { return c.share <= unit.getHitPointRatio(); }
// The share is the value divided by 100, so a value of 30 holds from a ratio of 0.3 upwards.
bool checkIsStaminaOver(SkillPtr, Condition& c, UnitBase& unit) {
    return unit.MainCtrl() && c.share <= unit.MainCtrl()->getStaminaRatio();
}
bool checkIsStaminaUnder(SkillPtr psv, Condition& c, UnitBase& unit) {
    return unit.MainCtrl() && !checkIsStaminaOver(psv, c, unit);
}
bool checkIsSPPointOver(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = specialOf(unit);
    return skill && c.share <= skill->ChargeNormalizedRatio();
}
bool checkIsSPPointUnder(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = specialOf(unit);
    return skill && c.share >= skill->ChargeNormalizedRatio();
}
// Asks for the step that presetSPPointJust added, so number(c) and isLess have to be the same in
// both.
template <bool isLess>
bool checkIsSPPointJust(SkillPtr, Condition& c, UnitBase& unit) {
    ActiveSkill* skill = specialOf(unit);
    JustCounts* checker = skill ? skill->SPSkillPointChecker() : nullptr;
    return checker && checker->checkCondition(number(c), isLess, false, false);
}
// The value serves as the step's idNumber as well, which is how the check names it later. Without
// a special skill or its checker nothing is added.
template <bool isLess>
void presetSPPointJust(SkillTrigger&, Condition& c, UnitBase& unit) {
    ActiveSkill* skill = specialOf(unit);
    if (skill && skill->SPSkillPointChecker())
        skill->SPSkillPointChecker()->addCountData({.value = number(c), .idNumber = number(c), .isLess = isLess});
}

// --- how her active skills are used

void presetConvStrNumber(SkillTrigger&, Condition& c, UnitBase&) { SkillTrigger::convStrNumber(c); }

// Holds from the value on, while the Under check is strict: with a value of 3 this one starts at
// an ActivateCount() of 3 and that one ends there. Both fail without a skill.
bool checkIsActiveSkillUsageCountOver(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = skillOf(c, unit);
    return skill && c.value <= float(skill->ActivateCount());
}
bool checkIsActiveSkillUsageCountUnder(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = skillOf(c, unit);
    return skill && c.value > float(skill->ActivateCount());
}
// Besides reading the slot, this marks the trigger with ActiveExec, as its answer hangs on the use
// of an active skill.
void presetActiveSkillUsageCount(SkillTrigger& trigger, Condition& c, UnitBase&) {
    SkillTrigger::convStrNumber(c);
    trigger.UnusualCheckFlag |= UsualCheck::ActiveExec;
}
template <bool isLess>
bool checkIsActiveSkillUsageCountJust(SkillPtr, Condition& c, UnitBase& unit) {
    ActiveSkill* skill = skillOf(c, unit);
    return skill && skill->UsageActiveSkillChecker().checkCondition(number(c), isLess, false, false);
}
// The text must be converted first, since skillOf() reads the slot from convUint. The flag is set
// only if there is a skill to count, whereas presetActiveSkillUsageCount sets it in either case.
void watchUse(SkillTrigger& trigger, Condition& c, UnitBase& unit, const JustCounts::Step& step) {
    SkillTrigger::convStrNumber(c);
    ActiveSkill* skill = skillOf(c, unit);
    if (!skill) return;
    skill->UsageActiveSkillChecker().addCountData(step);
    trigger.UnusualCheckFlag |= UsualCheck::ActiveExec;
}
template <bool isLess>
void presetActiveSkillUsageCountJust(SkillTrigger& trigger, Condition& c, UnitBase& unit) {
    watchUse(trigger, c, unit, {.value = number(c), .idNumber = number(c), .isLess = isLess});
}
// The arguments repeat what presetActiveSkillJustUse registers: number 1, not less, repeating and
// with flags. The two have to change together.
bool checkIsActiveSkillJustUse(SkillPtr, Condition& c, UnitBase& unit) {
    ActiveSkill* skill = skillOf(c, unit);
    return skill && skill->UsageActiveSkillChecker().checkCondition(1, false, true, true);
}
void presetActiveSkillJustUse(SkillTrigger& trigger, Condition& c, UnitBase& unit) {
    watchUse(trigger, c, unit, {.value = 1, .idNumber = 1, .isRepeat = true, .flagNum = 1, .isOmitFirst = true});
}
bool checkIsActiveSkillExpend(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = skillOf(c, unit);
    return skill && skill->IsUnusableState();
}

// A skill whose ActivateLimitBase() is -1 fulfils neither Over nor Under. Otherwise a value of 2
// holds for Over with two or more left, and for Under with fewer.
template <int (ActiveSkill::*remaining)() const, bool isOver>
bool checkIsActiveSkillReminingTimes(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = skillOf(c, unit);
    if (!skill || skill->ActivateLimitBase() == -1) return false;
    return isOver == (c.value <= float((skill->*remaining)()));
}

// How far an effect has come; without an end it never gets there, without a length it is there at once.
template <class Reached>
bool checkEffect(const ActiveSkill* skill, Reached reached) {
    if (!skill || !skill->IsExecuteState() || skill->EffectTime() < 0) return false;
    // The test for 0 comes before the callback, because the rates divide by the whole time.
    return skill->EffectTime() == 0 || reached(skill->getTime(), skill->EffectTime());
}
bool checkIsActiveSkillEffectElapsedTimeRateOver(SkillPtr, Condition& c, UnitBase& unit) {
    // With 4 of 10 seconds gone the rate is 40, and a value of 40 already holds.
    return checkEffect(skillOf(c, unit), [&](float time, float whole) { return c.value <= 100 * time / whole; });
}
bool checkIsActiveSkillEffectReminingTimeRateUnder(SkillPtr, Condition& c, UnitBase& unit) {
    // Strict, unlike the elapsed rate: after 5 of 10 seconds, 50 percent are left, which fulfils a
    // value of 60 but not one of 50.
    return checkEffect(skillOf(c, unit), [&](float time, float whole) { return 100 * (1 - time / whole) < c.value; });
}
// A negative number counts only while the effect lasts, a positive one also afterwards.
bool isOverAfterEffect(const Condition& c, const ActiveSkill* skill) {
    return skill && c.value >= 0 && (skill->IsCoolState() || skill->IsUnusableState());
}
bool checkIsActiveSkillEffectElapsedTimeOver(SkillPtr, Condition& c, UnitBase& unit) {
    // Both 5 and -5 hold once the running effect has reached 5 seconds; when the skill cools down
    // or is used up, that state alone is enough for 5 but not for -5. An effect without an end
    // counts here, since its length isn't asked for.
    const ActiveSkill* skill = skillOf(c, unit);
    return isOverAfterEffect(c, skill) || (skill && skill->IsExecuteState() && std::abs(c.value) <= skill->getTime());
}
bool checkIsActiveSkillEffectReminingTimeUnder(SkillPtr, Condition& c, UnitBase& unit) {
    // With an effect of 10 seconds and a value of 3, this holds after the seventh second, not yet
    // at it.
    const ActiveSkill* skill = skillOf(c, unit);
    return isOverAfterEffect(c, skill) ||
           checkEffect(skill, [&](float time, float whole) { return whole - time < std::abs(c.value); });
}

// --- areas, damage, other passive skills

JustCounts* clearedAreas() {
    AreaManager* areas = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr;
    return areas ? &areas->ClearAreaNumChecker() : nullptr;
}
// Asks for a repeating step without flags, the same as presetAreaClearRepeatJust adds.
bool checkIsAreaClearRepeatJust(SkillPtr, Condition& c, UnitBase&) {
    return clearedAreas() && clearedAreas()->checkCondition(number(c), false, true, false);
}
void presetAreaClearRepeatJust(SkillTrigger&, Condition& c, UnitBase&) {
    if (clearedAreas())
        clearedAreas()->addCountData(
            {.value = number(c), .idNumber = number(c), .isRepeat = true, .isOmitFirst = true});
}
bool checkIsAreaClearTrueFlags(SkillPtr, Condition& c, UnitBase&) {
    return clearedAreas() && clearedAreas()->checkCondition(int(c.convUint), false, true, true);
}
void presetAreaClearTrueFlags(SkillTrigger&, Condition& c, UnitBase&) { // "0,1,1": after these areas of three
    if (!clearedAreas()) return;
    // The first number belongs to bit 0, so "0,1,1" sets bits 1 and 2: the mask is 6 and the count
    // 3.
    uint32_t mask = 0;
    int count = 0;
    // find() gives npos for the last entry, which is still handled before the loop stops; substr()
    // cuts the too great length down to what is left.
    for (size_t at = 0, end = 0; end != std::string::npos; at = end + 1, ++count) {
        end = c.valueStr.find(',', at);
        // An entry that is empty or no number leaves its bit clear but still counts. The shift is
        // kept below 32, so a 33rd entry would use bit 0 again.
        if (base::tryParse<int>(c.valueStr.substr(at, end - at)).value_or(0) != 0) mask |= 1u << (count & 31);
    }
    // The mask also goes into convUint, because checkIsAreaClearTrueFlags names the step by it.
    c.convUint = mask;
    clearedAreas()->addCountData({.value = int(mask), .idNumber = int(mask), .isRepeat = true, .flagNum = count});
}

bool checkIsDamageOver(SkillPtr, Condition& c, UnitBase& unit) { return c.value <= unit.TotalDamage(); }
bool checkIsDamageRatioOver(SkillPtr, Condition& c, UnitBase& unit) {
    // The value is in percent: a TotalDamage() of 300 against 1200 hit points is 25.
    return c.value <= 100 * unit.TotalDamage() / unit.getMaxHitPoint();
}

// The id is the hash that presetOnSkill put into convUint, so no text is looked up at each check.
// OffSkill negates this and so also holds for a unit without a SkillCtrl().
bool checkIsOnSkill(SkillPtr, Condition& c, UnitBase& unit) {
    return unit.SkillCtrl() && unit.SkillCtrl()->OnSkillTrigger().check({c.convUint});
}
void presetOnSkill(SkillTrigger&, Condition& c, UnitBase& unit) {
    // An empty text registers nothing and leaves convUint as it was.
    if (c.valueStr.empty()) return;
    c.convUint = Singleton<SkillpassiveTableAccessor>::Instance()->getHashFromKey(c.valueStr).value;
    if (unit.SkillCtrl()) unit.SkillCtrl()->OnSkillTrigger().settingSkillId({c.convUint});
}

// --- the quest and the party

bool checkIsQuestElapsedTimeOver(SkillPtr, Condition& c, UnitBase&) {
    const ProgressManager* progress = Battle::Instance() ? Battle::Instance()->ProgressMan() : nullptr;
    return progress && progress->QuestTotalElapsedTime() >= c.value;
}
bool checkIsTotalDefeat(SkillPtr, Condition& c, UnitBase& unit) { return c.value <= float(unit.TotalDefeatCount()); }
// Over and Under both include the value: with a value of 2 and a count of two, both hold.
bool checkIsAlivePlayerUnitOver(SkillPtr, Condition& c, UnitBase&) {
    return UnitManager::Instance() && UnitManager::Instance()->getAlivePlayerNum(true) >= number(c);
}
bool checkIsAlivePlayerUnitUnder(SkillPtr, Condition& c, UnitBase&) {
    return UnitManager::Instance() && UnitManager::Instance()->getAlivePlayerNum(true) <= number(c);
}
bool checkIsEndureDeathInvoke(SkillPtr, Condition&, UnitBase& unit) {
    if (!unit.isPlayerActress() || !unit.getBattleParam()) return false;
    const EndureDeathData& endure = unit.getBattleParam()->buffParams->endureDeath;
    // Without the test for 0, an activeateNum of 0 would be reached before anything was invoked.
    return endure.activeateNum != 0 && endure.invokeNum >= endure.activeateNum;
}

// The test gets a UnitMainCtrl, so units without one are not counted. Being a template, the
// function keeps a separate list for each kind of test.
int countPlayers(auto&& test) {
    static UnitManager::Units players; // keeps its room: this is asked in every frame
    if (!UnitManager::Instance()) return 0;
    UnitManager::Instance()->getPlayerSortList(players);
    int count = 0;
    for (UnitBase* player : players)
        if (player && player->MainCtrl() && test(*player->MainCtrl())) ++count;
    // Drops the pointers to the units, so that none stay in the static list between calls.
    players.clear();
    return count;
}
// Of her element; with a negative number supporters count, too.
bool checkIsGoodAttributeIsInMemberOver(SkillPtr, Condition& c, UnitBase&) {
    // convUint is the attribute from the condition's text, not that of the unit asked, and value
    // is the number wanted: 2 asks for two without supporters, -2 for two with them. A value of 0
    // has to fail here, since any party would reach it. GoodAttributeIsInMemberUnder negates this
    // and holds in the cases turned away.
    if (c.value == 0 || c.convUint <= Common::Attribute::Normal || c.convUint == Common::Attribute::Nothing)
        return false;
    if (!UnitManager::Instance()) return false;
    return countPlayers([&](const UnitMainCtrl& main) {
               return main.GoodAttribute() == c.convUint && (c.value < 0 || !main.Supporter);
           }) >= std::abs(number(c));
}

// --- what she wears and does

bool checkIsEquipWeaponCategory(SkillPtr, Condition& c, UnitBase& unit) {
    // One matching weapon is enough, long or short.
    const UnitSkillCtrl* skill = unit.SkillCtrl();
    return skill && ((skill->LongWeaponCategory && skill->LongWeaponCategory->WepType == number(c)) ||
                     (skill->ShortWeaponCategory && skill->ShortWeaponCategory->WepType == number(c)));
}
bool checkIsMobilityEquipLeg(SkillPtr, Condition& c, UnitBase& unit) {
    return unit.MainCtrl() && unit.MainCtrl()->LegMobilityType() == number(c);
}
bool checkIsWhenDashing(SkillPtr, Condition&, UnitBase& unit) { return unit.MoveCtrl() && unit.MoveCtrl()->isDash(); }
bool checkIsWhenSteping(SkillPtr, Condition&, UnitBase& unit) { return unit.MoveCtrl() && unit.MoveCtrl()->isStep(); }
bool isShooting(UnitBase& unit) {
    return unit.ActionCtrl() && unit.ActionCtrl()->checkAttackState(PlayerAttackState::Shot);
}
// isShooting() has to come first, as it makes sure of ActionCtrl() for the second half.
bool checkIsWhenChargeAttack(SkillPtr, Condition&, UnitBase& unit) {
    return isShooting(unit) && unit.ActionCtrl()->PrevShotCommand() == ShotCommandType::Charge;
}
bool checkIsWhenCharging(SkillPtr, Condition&, UnitBase& unit) {
    return unit.ChargeCtrl() && unit.ChargeCtrl()->getChargeState() > ChargeState::None;
}
// While IsExecSpSkill() is true, shots don't count here, nor do blows in checkIsWhenShortAttack.
bool checkIsWhenLongAttack(SkillPtr, Condition&, UnitBase& unit) {
    return isShooting(unit) && unit.SkillCtrl() && !isExecSpSkill(unit) &&
           ShotDefine::isShotCategoryCommandId(int(unit.ActionCtrl()->PrevShotCommand()));
}
bool checkIsWhenShortAttack(SkillPtr, Condition&, UnitBase& unit) {
    return unit.ActionCtrl() && unit.ActionCtrl()->checkAttackState(PlayerAttackState::Attack) && unit.SkillCtrl() &&
           !isExecSpSkill(unit);
}
// Follows the chain from the attack control to the current combo pattern; a null on the way means
// that she isn't guarding.
bool checkIsWhenAttackGuard(SkillPtr, Condition&, UnitBase& unit) {
    const AttackCtrl* attack = unit.ActionCtrl() && unit.SkillCtrl() ? unit.ActionCtrl()->getAttackCtrl() : nullptr;
    const AttackBase* current = attack ? attack->getCurrentAttackBase() : nullptr;
    const ComboPattern* pattern = current ? current->getCurrentComboPattern() : nullptr;
    return pattern && pattern->commandType == AttackCommandType::Guard;
}

// Includes the value, while checkIsDashDurationUnder leaves it out, so with a MoveCtrl() exactly
// one of the two holds.
bool checkIsDashDurationOver(SkillPtr, Condition& c, UnitBase& unit) {
    return unit.MoveCtrl() && c.value <= unit.MoveCtrl()->DashDurationTime();
}
bool checkIsDashDurationUnder(SkillPtr, Condition& c, UnitBase& unit) {
    return unit.MoveCtrl() && c.value > unit.MoveCtrl()->DashDurationTime();
}
template <bool isLess>
bool checkIsDashDurationJust(SkillPtr, Condition& c, UnitBase& unit) {
    return unit.MoveCtrl() &&
           unit.MoveCtrl()->DashDurationTimeChecker().checkCondition(int(c.convUint), isLess, false, false);
}
template <bool isLess>
void presetDashDurationJust(SkillTrigger&, Condition& c, UnitBase& unit) {
    if (!unit.MoveCtrl()) return;
    // The step's idNumber is a whole number, so seconds become thousandths: 1.5 gives 1500. The
    // step's value stays in seconds, and the check asks by the number in convUint.
    c.convUint = base::toInteger<uint32_t>(std::floor(c.value * 1000));
    unit.MoveCtrl()->DashDurationTimeChecker().addCountData(c.value, int(c.convUint), isLess);
}

bool checkIsPlayerStop(SkillPtr, Condition&, UnitBase& unit) {
    const UnitMainCtrl* main = unit.MainCtrl();
    const UnitMoveCtrl* move = unit.MoveCtrl();
    // Supporters, reserves and a unit that steps or has move force fail outright, so PlayerIsMove,
    // the negation, holds for them.
    if (!main || main->Supporter || main->Reserve || !move || move->isStep() || move->getMoveForce() > 0) return false;
    const engine::Vector3 way = unit.transform()->position() - main->PrevPosition;
    // Each axis is tested on its own: 0.015 on both x and z still counts as standing, though the
    // way is about 0.021 long.
    return std::abs(way.x) < 0.02f && std::abs(way.y) < 0.02f && std::abs(way.z) < 0.02f;
}

// --- distances

bool checkIsLockTargetDistanceOver(SkillPtr, Condition& c, UnitBase& unit) {
    // Over and Under both include the value, and Greater and Less in the table negate them and so
    // leave it out: at a distance of 10, a value of 10 fulfils Over and Under but neither Greater
    // nor Less.
    return unit.LockCtrl() && c.value <= unit.LockCtrl()->getTargetDist();
}
bool checkIsLockTargetDistanceUnder(SkillPtr, Condition& c, UnitBase& unit) {
    return unit.LockCtrl() && c.value >= unit.LockCtrl()->getTargetDist();
}
// Goes by the LockTargetDistance kept in the skill, not by what LockCtrl() gives now. A distance
// of -1 or below counts as none and fulfils neither Over nor Under.
bool checkIsActSkillLockTargetDistanceOver(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = skillOf(c, unit);
    return skill && skill->LockTargetDistance > -1 && skill->LockTargetDistance >= c.value;
}
bool checkIsActSkillLockTargetDistanceUnder(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = skillOf(c, unit);
    return skill && skill->LockTargetDistance > -1 && skill->LockTargetDistance <= c.value;
}

// --- extra parts of arms (1) and legs (2), whose states are 0 to 5

constexpr int OptionPartsStates = 6;

// Here 2 picks the legs and any other number the arms; optionPartsChecker() is stricter and gives
// null for anything but 1 and 2.
bool checkIsOptionPartsStateNumber(SkillPtr, Condition& c, UnitBase& unit) {
    const UnitAvatarCtrl* avatar = unit.AvatarCtrl();
    return avatar &&
           (c.convUint == 2 ? avatar->LegOptionPartsStateNumber : avatar->ArmOptionPartsStateNumber) == number(c);
}
JustCounts* optionPartsChecker(const Condition& c, UnitBase& unit) {
    if (!unit.AvatarCtrl()) return nullptr;
    return c.convUint == 2   ? &unit.AvatarCtrl()->LegOptionPartsStateChecker()
           : c.convUint == 1 ? &unit.AvatarCtrl()->ArmOptionPartsStateChecker()
                             : nullptr;
}
// A state becomes a bit: number 3 gives 8. For OptionPartsStateNumberOtherJust it is every bit
// from 0 to 30 but that one, so 3 gives 0x7FFFFFF7; bit 31 stays clear and the int doesn't turn
// negative. Check and preset both come here, so that they name the same step.
int calcCheckerValue(const Condition& c) {
    const uint32_t mask = 1u << (number(c) & 31);
    return int(c.type == Type::OptionPartsStateNumberOtherJust ? 0x7FFFFFFF ^ mask : mask);
}
bool checkIsOptionPartsStateNumberJust(SkillPtr, Condition& c, UnitBase& unit) {
    const JustCounts* checker = optionPartsChecker(c, unit);
    return checker && checker->checkCondition(calcCheckerValue(c), false, false, true);
}
void presetOptionPartsStateNumberJust(SkillTrigger&, Condition& c, UnitBase& unit) {
    if (!unit.AvatarCtrl()) return;
    // Outside 0 to 5 nothing is registered with the checker, but addCondition() still stores the
    // condition after this returns.
    if (c.value < 0 || c.value >= OptionPartsStates) {
        Diagnostics::Error::stop("スキル条件設定値が対応範囲を超えています。条件：オプションパーツの状態番号が◯に”"
                                 "なった”時.　有効範囲：0 ~ 5.　設定値：" +
                                 base::toText(c.value) + ".");
        return;
    }
    // Has to come before optionPartsChecker(), which reads convUint to choose between arms and
    // legs.
    SkillTrigger::convStrNumber(c);
    if (JustCounts* checker = optionPartsChecker(c, unit))
        checker->addCountData(
            {.value = calcCheckerValue(c), .idNumber = calcCheckerValue(c), .flagNum = OptionPartsStates});
}

// --- chance

bool checkIsRandomPercent(SkillPtr, Condition& c, UnitBase&) {
    // 0 is turned away first, because a draw of exactly 0 would pass the <= below.
    if (c.value == 0) return false;
    // 100 or more holds without a draw. Otherwise each check draws anew, so a condition that fails
    // now can hold the next time.
    return c.value >= 100 || engine::Random::value() <= c.value * 0.01f;
}
// "30,60": the number that the skill drew as it began lies between them.
bool checkIsActSkillExecRuntimeRandomInRange(SkillPtr, Condition& c, UnitBase& unit) {
    const ActiveSkill* skill = c.convUint != 0 ? skillIn(unit, number(c)) : nullptr;
    // 0 stands for no number drawn, as when there is no skill. InRange fails on it, and
    // OutOfRange, its negation, holds.
    const uint32_t seed = skill ? skill->ExecRuntimeRandomSeed : 0;
    // convUint packs both bounds, 30060 for "30,60": the division by 1000 gives 30 and the
    // remainder 60. Both bounds belong to the range.
    return seed != 0 && c.convUint / 1000 <= seed && seed <= c.convUint % 1000;
}
void presetActSkillExecRuntimeRandomRange(SkillTrigger&, Condition& c, UnitBase&) {
    const size_t comma = c.valueStr.find(',');
    if (comma == std::string::npos) return;
    const auto first = base::tryParse<uint32_t>(c.valueStr.substr(0, comma));
    const auto second = base::tryParse<uint32_t>(c.valueStr.substr(comma + 1));
    // The second bound must stay below 1000, or it would spill over into the first. If either part
    // is no number, convUint keeps what it had.
    if (first && second) c.convUint = *first * 1000 + *second;
}

// --- ailments

bool checkIsActivateBadStatus(SkillPtr, Condition& c, UnitBase& unit) {
    return !c.valueStr.empty() && unit.BadStatusCtrl() && unit.BadStatusCtrl()->isActiveBadStatus(c.valueStr);
}
// An empty text fails both this and checkIsActivateBadStatus, as does a missing BadStatusCtrl(),
// which isNot would turn into a yes.
bool checkIsDeactivateBadStatus(SkillPtr, Condition& c, UnitBase& unit) {
    return !c.valueStr.empty() && unit.BadStatusCtrl() && !unit.BadStatusCtrl()->isActiveBadStatus(c.valueStr);
}
bool checkIsAnyBadStatus(SkillPtr, Condition&, UnitBase& unit) {
    return unit.BadStatusCtrl() && unit.BadStatusCtrl()->isActiveBadStatus();
}
bool checkIsNoneBadStatus(SkillPtr, Condition&, UnitBase& unit) {
    return unit.BadStatusCtrl() && !unit.BadStatusCtrl()->isActiveBadStatus();
}

// --- who she is, and who else fights

template <class Table>
base::Hash idOf(Condition& c) {
    // The first check looks the hash up and keeps it in the condition, so later ones needn't go to
    // the table; 0 marks a hash not looked up yet. This is why the types that use it need no
    // preset.
    if (c.convUint == 0) c.convUint = Singleton<Table>::Instance()->getHashFromKey(c.valueStr).value;
    return {c.convUint};
}
// isMatch is compared inside the check instead of negating all of it, so an empty text or a
// missing MainCtrl() fails both Match and Unmatched.
template <bool isMatch>
bool checkIsMatchUnitActressId(SkillPtr, Condition& c, UnitBase& unit) {
    return !c.valueStr.empty() && unit.MainCtrl() &&
           isMatch == (idOf<ActressTableAccessor>(c) == unit.MainCtrl()->ActressId());
}
template <bool isMatch>
bool checkIsMatchUnitCharacterId(SkillPtr, Condition& c, UnitBase& unit) {
    return !c.valueStr.empty() && isMatch == (idOf<Chara_BaseTableAccessor>(c) == unit.charaBaseId);
}
template <bool isIn> // with a positive number supporters count, too
bool checkIsActressIdIsInBattleMember(SkillPtr, Condition& c, UnitBase&) {
    if (c.valueStr.empty()) return false;
    const base::Hash id = idOf<ActressTableAccessor>(c);
    // One count gives both answers: the first type needs at least one such player, the other none.
    // The sign works the other way round than in checkIsGoodAttributeIsInMemberOver, where a
    // negative number lets supporters in.
    return isIn == (countPlayers([&](const UnitMainCtrl& main) {
                        return main.ActressId() == id && (c.value > 0 || !main.Supporter);
                    }) > 0);
}

// --- special cases

bool checkIsBossChargeNow(SkillPtr, Condition& c, UnitBase& unit) {
    auto* display = BattleUI::BattleUICtrl::Instance();
    if (!display || !display->LockCtrl()) return false;
    // With a value other than 0 the unit must take part itself: a reserve fails, and so does one
    // whose support control isn't in its active phase. With 0 the gauge alone decides.
    if (const UnitMainCtrl* main = c.value != 0 ? unit.MainCtrl() : nullptr) {
        if (main->Reserve) return false;
        if (main->getSupportCtrl() && !main->getSupportCtrl()->IsActivePhase()) return false;
    }
    return display->LockCtrl()->isActiveLimitGauge();
}
bool checkDedicatedSPSkillHitCollisionOver(SkillPtr, Condition& c, UnitBase& unit) {
    return unit.SkillCtrl() && unit.SkillCtrl()->getSpSkillCtrl()->getCollisionHitCount() >= number(c);
}
// Ends a skill at its next check: it has come on since it last went off.
bool checkSystemNextCheckDeactivate(SkillPtr psv, Condition&, UnitBase&) {
    // With a PrevActiveCount() of 2 this holds as soon as ActivateCount() is 3. Without a skill it
    // holds at once.
    return !psv || psv->ActivateCount() > psv->PrevActiveCount();
}

// What a type needs: the check, and a preset if its condition has to be prepared or registered for
// a unit before the first check.
struct Entry {
    SkillTrigger::CheckFunc check;
    SkillTrigger::PresetFunc preset = nullptr;
};
const auto& entries() {
    using enum SkillTriggerType;
    // Being constexpr, these pointers can serve as template arguments in the rows below.
    constexpr auto Remaining = &ActiveSkill::ReminingActivateCount,
                   RemainingAfter = &ActiveSkill::ReminingActivateCountAfter;

    // Built once, at the first use. A check that reads convUint needs a preset in its row that
    // fills it, unless it goes through idOf(). A type that negates another must carry the same
    // preset, as OffSkill does with OnSkill.
    static const std::pair<Type, Entry> all[] = {
        {None, {checkIsDefault}},
        {HpOver, {checkIsHpOver}},
        {HpLess, {isNot<checkIsHpOver>}},
        {StaminaOver, {checkIsStaminaOver}},
        {StaminaLess, {checkIsStaminaUnder}},
        {SPPointOver, {checkIsSPPointOver}},
        {SPPointUnder, {checkIsSPPointUnder}},
        {SPPointOverJust, {checkIsSPPointJust<false>, presetSPPointJust<false>}},
        {SPPointLessJust, {checkIsSPPointJust<true>, presetSPPointJust<true>}},
        {ActiveSkillUsageCountOver, {checkIsActiveSkillUsageCountOver, presetActiveSkillUsageCount}},
        {ActiveSkillUsageCountUnder, {checkIsActiveSkillUsageCountUnder, presetActiveSkillUsageCount}},
        {ActiveSkillUsageCountOverJust,
         {checkIsActiveSkillUsageCountJust<false>, presetActiveSkillUsageCountJust<false>}},
        {ActiveSkillUsageCountLessJust,
         {checkIsActiveSkillUsageCountJust<true>, presetActiveSkillUsageCountJust<true>}},
        {ActiveSkillJustUse, {checkIsActiveSkillJustUse, presetActiveSkillJustUse}},
        {ActiveSkillExpend, {checkIsActiveSkillExpend, presetActiveSkillUsageCount}},
        {ActiveSkillReminingTimesOver, {checkIsActiveSkillReminingTimes<Remaining, true>, presetConvStrNumber}},
        {ActiveSkillReminingTimesUnder, {checkIsActiveSkillReminingTimes<Remaining, false>, presetConvStrNumber}},
        {ActiveSkillAfterReminingTimesOver,
         {checkIsActiveSkillReminingTimes<RemainingAfter, true>, presetConvStrNumber}},
        {ActiveSkillAfterReminingTimesUnder,
         {checkIsActiveSkillReminingTimes<RemainingAfter, false>, presetConvStrNumber}},
        {ActiveSkillEffectElapsedTimeRateOver, {checkIsActiveSkillEffectElapsedTimeRateOver, presetConvStrNumber}},
        {ActiveSkillEffectReminingTimeRateUnder, {checkIsActiveSkillEffectReminingTimeRateUnder, presetConvStrNumber}},
        {ActiveSkillEffectElapsedTimeOver, {checkIsActiveSkillEffectElapsedTimeOver, presetConvStrNumber}},
        {ActiveSkillEffectReminingTimeUnder, {checkIsActiveSkillEffectReminingTimeUnder, presetConvStrNumber}},
        {AreaClearRepeatJust, {checkIsAreaClearRepeatJust, presetAreaClearRepeatJust}},
        {AreaClearTrueFlags, {checkIsAreaClearTrueFlags, presetAreaClearTrueFlags}},
        {DamageOver, {checkIsDamageOver}},
        {DamageLess, {isNot<checkIsDamageOver>}},
        {DamageRatioOver, {checkIsDamageRatioOver}},
        {DamageRatioless, {isNot<checkIsDamageRatioOver>}},
        {OnSkill, {checkIsOnSkill, presetOnSkill}},
        {OffSkill, {isNot<checkIsOnSkill>, presetOnSkill}},
        {QuestElapsedTimeOver, {checkIsQuestElapsedTimeOver}},
        {QuestElapsedTimeLimit, {isNot<checkIsQuestElapsedTimeOver>}},
        {TotalDefeat, {checkIsTotalDefeat}},
        {AlivePlayerUnitOver, {checkIsAlivePlayerUnitOver}},
        {AlivePlayerUnitUnder, {checkIsAlivePlayerUnitUnder}},
        {EndureDeathInvoke, {checkIsEndureDeathInvoke}},
        {EquipWeaponCategory, {checkIsEquipWeaponCategory}},
        {MobilityEquipLeg, {checkIsMobilityEquipLeg}},
        {GoodAttributeIsInMemberOver, {checkIsGoodAttributeIsInMemberOver, presetConvStrNumber}},
        {GoodAttributeIsInMemberUnder, {isNot<checkIsGoodAttributeIsInMemberOver>, presetConvStrNumber}},
        {WhenDashing, {checkIsWhenDashing}},
        {WhenNotDashing, {isNot<checkIsWhenDashing>}},
        {WhenSteping, {checkIsWhenSteping}},
        {WhenNotSteping, {isNot<checkIsWhenSteping>}},
        {WhenChargeAttack, {checkIsWhenChargeAttack}},
        {WhenCharging, {checkIsWhenCharging}},
        {WhenNotCharging, {isNot<checkIsWhenCharging>}},
        {WhenLongAttack, {checkIsWhenLongAttack}},
        {WhenShortAttack, {checkIsWhenShortAttack}},
        {WhenAttackGuard, {checkIsWhenAttackGuard}},
        {DashDurationOver, {checkIsDashDurationOver}},
        {DashDurationUnder, {checkIsDashDurationUnder}},
        {DashDurationOverJust, {checkIsDashDurationJust<false>, presetDashDurationJust<false>}},
        {DashDurationUnderJust, {checkIsDashDurationJust<true>, presetDashDurationJust<true>}},
        {LockTargetDistanceOver, {checkIsLockTargetDistanceOver}},
        {LockTargetDistanceUnder, {checkIsLockTargetDistanceUnder}},
        {LockTargetDistanceGreater, {isNot<checkIsLockTargetDistanceUnder>}},
        {LockTargetDistanceLess, {isNot<checkIsLockTargetDistanceOver>}},
        {ActSkillLockTargetDistanceOver, {checkIsActSkillLockTargetDistanceOver, presetConvStrNumber}},
        {ActSkillLockTargetDistanceUnder, {checkIsActSkillLockTargetDistanceUnder, presetConvStrNumber}},
        {ActSkillLockTargetDistanceGreater, {isNot<checkIsActSkillLockTargetDistanceUnder>, presetConvStrNumber}},
        {ActSkillLockTargetDistanceLess, {isNot<checkIsActSkillLockTargetDistanceOver>, presetConvStrNumber}},
        {OptionPartsStateNumber, {checkIsOptionPartsStateNumber, presetConvStrNumber}},
        {OptionPartsStateUnmatchedNumber, {isNot<checkIsOptionPartsStateNumber>, presetConvStrNumber}},
        {OptionPartsStateNumberJust, {checkIsOptionPartsStateNumberJust, presetOptionPartsStateNumberJust}},
        {OptionPartsStateNumberOtherJust, {checkIsOptionPartsStateNumberJust, presetOptionPartsStateNumberJust}},
        {PlayerIsStop, {checkIsPlayerStop}},
        {PlayerIsMove, {isNot<checkIsPlayerStop>}},
        {RandomPercent, {checkIsRandomPercent}},
        {ActSkillExecRuntimeRandomInRange,
         {checkIsActSkillExecRuntimeRandomInRange, presetActSkillExecRuntimeRandomRange}},
        {ActSkillExecRuntimeRandomOutOfRange,
         {isNot<checkIsActSkillExecRuntimeRandomInRange>, presetActSkillExecRuntimeRandomRange}},
        {ActivateBadStatus, {checkIsActivateBadStatus}},
        {DeactivateBadStatus, {checkIsDeactivateBadStatus}},
        {AnyBadStatus, {checkIsAnyBadStatus}},
        {NoneBadStatus, {checkIsNoneBadStatus}},
        {MatchUnitActressId, {checkIsMatchUnitActressId<true>}},
        {UnmatchedUnitActressId, {checkIsMatchUnitActressId<false>}},
        {MatchUnitCharacterId, {checkIsMatchUnitCharacterId<true>}},
        {UnmatchedUnitCharacterId, {checkIsMatchUnitCharacterId<false>}},
        {ActressIdIsInBattleMember, {checkIsActressIdIsInBattleMember<true>}},
        {ActressIdIsNotInBattleMember, {checkIsActressIdIsInBattleMember<false>}},
        {BossChargeNow, {checkIsBossChargeNow}},
        {BossNotChargeNow, {isNot<checkIsBossChargeNow>}},
        {DedicatedSPSkillHitCollisionOver, {checkDedicatedSPSkillHitCollisionOver}},
        {DedicatedSPSkillHitCollisionUnder, {checkDedicatedSPSkillHitCollisionOver}}, // the same, and data counts on it
        {SystemNextCheckDeactivate, {checkSystemNextCheckDeactivate}},
    };
    return all;
}

// A number that nobody knows always holds.
Entry entryOf(Type type) {
    for (const auto& [known, entry] : entries())
        if (known == type) return entry;
    // No preset goes with it, so such a condition is stored and passes without registering
    // anything.
    return {checkIsDefault};
}

}

// --- the conditions of one skill

void SkillTrigger::addCondition(base::Hash id, UnitBase* ownerUnit) {
    // Reads the type, number and text of the row and hands them on to the other addCondition().
    const auto rows = Singleton<SkilltriggerTableAccessor>::Instance();
    addCondition(TriggerType(rows->getType(id)), rows->getValue(id), rows->getValueStr(id), ownerUnit);
}

void SkillTrigger::addCondition(TriggerType type, float value, const std::string& valueStr, UnitBase* ownerUnit) {
    const Entry entry = entryOf(type);
    TriggerData condition{
        .checkFunc = entry.check, .type = type, .value = value, .share = value / 100, .valueStr = valueStr};
    // The preset works on the local condition before it is stored, so the convUint it writes goes
    // into the list as well. Without an owner it is left out, and presetTriggers() can run it
    // later.
    if (entry.preset && ownerUnit) entry.preset(*this, condition, *ownerUnit);
    triggers_.push_back(std::move(condition));
}

// Works on the stored conditions in place. Presets work convUint out from the same text or number
// each time, so another run gives the same result, but their steps are handed to addCountData()
// again.
void SkillTrigger::presetTriggers(UnitBase* ownerUnit) {
    for (TriggerData& condition : triggers_)
        if (const Entry entry = entryOf(condition.type); entry.preset && ownerUnit)
            entry.preset(*this, condition, *ownerUnit);
}

bool SkillTrigger::check(UnitBase* unit) {
    // An empty list answers before the unit is looked at, so emptyCondition_ counts even without
    // one.
    if (triggers_.empty()) return emptyCondition_;
    if (!unit) return false;
    // The first condition to fail ends the loop, so the order matters: a RandomPercent behind it
    // doesn't draw.
    for (TriggerData& condition : triggers_)
        if (!condition.checkFunc(ownerPsv_, condition, *unit)) return false;
    return true;
}

bool SkillTrigger::convStrNumber(TriggerData& condition) {
    const auto number = base::tryParse<uint32_t>(condition.valueStr);
    // Text that can't be read as a number leaves convUint as it was; the presets above don't look
    // at the false returned then.
    if (number) condition.convUint = *number;
    return number.has_value();
}

}
