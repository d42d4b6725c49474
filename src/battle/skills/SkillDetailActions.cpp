// Details of skills that act on the unit and her controllers.
#include "base/Convert.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/hud/targets/Resist.h"
#include "battle/hud/targets/UIDamageCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/SkillDetailEvent.h"
#include "battle/skills/SkillDetailType.h"
#include "battle/skills/SkillRegularIntervalExecutor.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include <cmath>

namespace UnitCtrl::Skill::SkillDetailEvent {

using enum SkillDetailType;
using Psv = PassiveSkill;
using Buff = SkillBuffParams;

// A value of 12.5 becomes 0.125, rounded away from zero at the fifth digit.
static float ratioOf(const Effect& effect) { return SkillDetail::percentRatio(effect.value); }

// --- hit points, skill points, stamina

static bool recover(UnitBase* unit, double value) {
    // Made whole once, here, so that the unit and the number on the screen get the same amount: 10
    // percent of 1000 hit points is 100.
    const int amount = base::toNearest<int>(value);
    unit->recoverHitPoint(amount);
    // After the recovery, as the bar has to show the new hit points.
    unit->refreshHitPointBar();
    // The number appears for the current player's unit only. It is the amount asked for and isn't
    // read back from the unit, so it can be more than what was missing.
    if (unit->isCurrentPlayer() && unit->EnableBulletDamage())
        unit->emitDamageValue({.damage = float(amount), .triggerUnit = unit, .kind = BattleUI::UIDamageType::Recover});
    return true;
}
bool effectRecoveryMaxHPPct(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    return recover(unit, unit->getMaxHitPoint() * ratioOf(effect));
}
bool effectRecoveryCurrentHPPct(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    // Reads the hit points of this moment, so two in a row compound: with enough room, 500 at 10
    // percent become 550, then 605.
    return recover(unit, unit->getHitPoint() * ratioOf(effect));
}
bool effectRecoveryHPAdd(Psv*, UnitBase* unit, Buff&, Effect& effect) { return recover(unit, effect.value); }

bool effectRecoveryMaxSkillPointPct(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    // Without a skill controller the detail refuses, yet `SkillDetail::apply` marks it as executed
    // all the same.
    if (!unit->SkillCtrl()) return false;
    unit->SkillCtrl()->addSkillPointRatio(ratioOf(effect), false);
    return true;
}
bool effectRecoveryCurrentSkillPointPct(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    if (!unit->SkillCtrl()) return false;
    // The flag is all that tells this from the recovery by maximum: true takes the ratio of the
    // current points.
    unit->SkillCtrl()->addSkillPointRatio(ratioOf(effect), true);
    return true;
}
bool effectRecoverySkillPointAdd(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    if (!unit->SkillCtrl()) return false;
    // Points as they stand in the table, not a percentage.
    unit->SkillCtrl()->addSkillPoint(effect.value);
    return true;
}

// Sets the stamina, and doesn't add to it.
bool effectRecoveryStaminaPct(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    if (!unit->MainCtrl()) return false;
    unit->MainCtrl()->resetStamina(ratioOf(effect));
    return true;
}

// Gives the single recovery that is repeated for a recovery over time. The default stands for
// RecoveryTimeIntervalSkillPointAdd, the one type left; a new interval type needs a case of its
// own, or it would add skill points.
static SkillDetailType atOnce(SkillDetailType type) {
    switch (type) {
    case RecoveryTimeIntervalMaxHPPct: return RecoveryMaxHPPct;
    case RecoveryTimeIntervalCurrentHPPct: return RecoveryCurrentHPPct;
    case RecoveryTimeIntervalHPAdd: return RecoveryHPAdd;
    case RecoveryTimeIntervalMaxSkillPointPct: return RecoveryMaxSkillPointPct;
    case RecoveryTimeIntervalCurrentSkillPointPct: return RecoveryCurrentSkillPointPct;
    default: return RecoverySkillPointAdd;
    }
}
// Every second, as often as the skill lasts seconds. A skill that comes on again uses the same executor.
bool effectRecoveryTimeInterval(Psv* psv, UnitBase*, Buff&, Effect& effect) {
    // The owner is needed twice below: for the duration, and to register the executor.
    if (!psv) return false;
    // Kept in the effect, where `onRemovePriority` finds it to stop it and `IsOverlapRemove` sees
    // that this detail recovers over time.
    if (!effect.intervalExecutor) effect.intervalExecutor = std::make_shared<SkillRegularIntervalExecutor>();
    auto detail = std::make_unique<SkillDetail>();
    // The inner detail has tag 0 and so never competes with others. Both target fields stay at
    // Self, which lets `isApplicable` pass, and its type is a single recovery, so applying it
    // doesn't come back here for another executor.
    detail->setup(psv,
                  {.type = atOnce(effect.type), .value = effect.value, .valueStr = effect.valueStr, .tag = {0, 1}});
    // An active time of 5 seconds gives 5 recoveries, 1 second apart.
    effect.intervalExecutor->setup(std::move(detail), base::toNearest<int>(psv->ActiveTime()), 1);
    psv->registerIntervalExecutor(effect.intervalExecutor);
    return true;
}

bool effectAbsorbGivenDamagePct(Psv*, UnitBase* unit, Buff& buff, Effect& effect) {
    if (!unit->MainCtrl()) return false;
    buff.absorbGivenDamagePct += ratioOf(effect);
    // Hands over the sum so far and not just this detail's share: details of 5 and 10 pass 0.05,
    // then 0.15.
    unit->MainCtrl()->setAddDamageAbsorb(99999, buff.absorbGivenDamagePct); // until the next rebuild
    return true;
}

// --- uses of active skills

// "button,mode,category": -1 stands for both buttons of equipment, below for all; mode 0 asks for that category, 1 for
// a part of it, others for none.
bool effectRecoveryActiveSkillCount(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    UnitSkillCtrl* skills = unit->SkillCtrl();
    if (!skills || !effect.cacheValue) return false;
    const auto& [button, mode, category] = *effect.cacheValue;
    for (const auto& skill : skills->ActiveSkills()) {
        // From 0 up the button must match exactly. -1 only leaves out Special, in the next line,
        // and -2 or less passes both checks.
        if (button >= 0 && int(skill->ButtonType) != button) continue;
        if (button == -1 && skill->ButtonType == BattleUI::SkillType::Special) continue;
        const std::string& name = skill->DetailCategoryName;
        // An empty category matches no skill here. With mode 1 it is found in any name, so there
        // it takes in every skill that has a category.
        if (mode == 0 && !checkSameDetailCategory(name, category)) continue;
        if (mode == 1 && (name.empty() || name.find(category) == name.npos)) continue;
        // Uses are given back as a negative count. The percentage is of the limit and rounds up:
        // 50 percent of 3 uses is 1.5, so 2 come back.
        skill->addActivateCount(effect.type == RecoveryActiveSkillCountPct
                                    ? -base::toInteger<int>(std::ceil(float(skill->ActivateLimit()) * ratioOf(effect)))
                                    : -base::toInteger<int>(effect.value));
        // Set only where a skill matched; the result is true even if none did.
        skills->IsRefreshSkillButton = true;
    }
    return true;
}

bool effectSetFreezeTime(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    const int slot = effect.cacheValue ? effect.cacheValue->intVal : 0;
    // The text names the slot: 1 and 2 are the two equipment buttons, other numbers mean Special.
    // 0 is what a missing or unreadable text gives, so it refuses.
    if (!unit->SkillCtrl() || slot == 0) return false;
    using Button = BattleUI::SkillType;
    ActiveSkill* skill = unit->SkillCtrl()->getActiveSkill(slot == 1   ? Button::First
                                                           : slot == 2 ? Button::Second
                                                                       : Button::Special);
    if (!skill) return false;
    skill->setFreezeTime(effect.value);
    return true;
}

// --- shots. The largest value counts; the rebuild begins with none.

bool effectHomingLimitationSetGrater(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    UnitMoveCtrl* move = unit->MoveCtrl();
    // An equal value refuses as well. After 20, a detail of 15 changes nothing, whatever the order
    // of the two.
    if (!move || effect.value <= move->getCorrectCancelRangeForSkill()) return false;
    move->setCorrectCancelRangeForSkill(effect.value);
    return true;
}

bool effectChangeShotCommandVariation(Psv*, UnitBase* unit, Buff& buff, Effect& effect) {
    const int category = effect.cacheValue ? effect.cacheValue->intVal : 0;
    ShotCtrl* shots = unit->ActionCtrl() ? unit->ActionCtrl()->getShotCtrl() : nullptr;
    if (category < 1 || category > 4 || !shots) return false;
    const int variation = base::toInteger<int>(effect.value);
    // Compared with what the shot controller has now, so a smaller variation can't undo a larger
    // one, and the bit below is set only for a real change.
    if (variation <= shots->getCommandVariation(ShotCommandCategory(category))) return false;
    // Categories count from 1 and bits from 0: category 3 sets the value 4.
    buff.shotCommandVariationFlg |= uint8_t(1 << (category - 1));
    shots->setCommandVariation(unit, ShotCommandCategory(category), variation);
    return true;
}

// --- extra parts of arms (1) and legs

static int optionPart(const UnitBase* unit, const Effect& effect) { // 0: can't be done
    // All three are needed, as both callers use the avatar controller without another check once
    // the part isn't 0.
    const bool isReady = unit->AvatarCtrl() && unit->AvatarCtrl()->getProvider() && effect.cacheValue;
    return isReady ? effect.cacheValue->intVal : 0;
}
bool effectChangeVisualOptionParts(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    const int part = optionPart(unit, effect), state = base::toInteger<int>(effect.value);
    if (part == 0) return false;
    // Any part other than 1 means the legs.
    part == 1 ? unit->AvatarCtrl()->changeArmOptionParts(state) : unit->AvatarCtrl()->changeLegOptionParts(state);
    return true;
}
bool effectChangeOptionPartsBodyAnimation(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    const int part = optionPart(unit, effect), motion = base::toInteger<int>(effect.value);
    // Motions run from 0 to 4 and become the last digit of the id: motion 2 is "v52" for the arms
    // and "w52" for the legs.
    if (part == 0 || motion < 0 || motion >= 5) return false;
    unit->AvatarCtrl()->requestAnim(
        {.id = (part == 1 ? "v5" : "w5") + std::to_string(motion), .force = true, .isSkill = true});
    return true;
}

// --- ailments

bool effectDeleteBadStatus(Psv*, UnitBase* unit, Buff&, Effect&) {
    if (!unit->BadStatusCtrl()) return false;
    // Takes no category, unlike the two functions below, and ignores the value of the detail.
    unit->BadStatusCtrl()->reset();
    return true;
}
bool effectResetBadStatusValue(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    if (!unit->BadStatusCtrl()) return false;
    // One number in the table holds both category and type. It comes as a float, which is exact
    // for whole numbers up to 16777216.
    const auto [category, type] = UnitBadStatusCtrl::divideBadstatusCategoryType(base::toInteger<int>(effect.value));
    unit->BadStatusCtrl()->resetWreakValue(category, type);
    return true;
}
bool effectDeleteSelectedBadStatus(Psv*, UnitBase* unit, Buff&, Effect& effect) {
    if (!unit->BadStatusCtrl()) return false;
    const auto [category, type] = UnitBadStatusCtrl::divideBadstatusCategoryType(base::toInteger<int>(effect.value));
    // The number is split as for `resetWreakValue`, but here it goes to the ailments that are
    // active.
    unit->BadStatusCtrl()->resetActiveBadStatus(category, type);
    return true;
}

}
