/*
 * Decides what the pilot does next and watches whether that still holds. enter picks one intent:
 * searching when there is no target, blows after certain interrupts, or else shots or blows by
 * chance. The shot and melee intents draw their whole sequence when they start, with pauses strewn
 * in. tick runs the intent and ends when it is done or the target has changed, upon which the
 * owner registers the root again for a new choice.
 */
#include "battle/control/ai/RootTask.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/ai/AIRoot.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/shots/AttackBase.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"

namespace BattleAI {

using InterruptType = AIParameter::InterruptType;

static TargetBase* targetOf(const UnitBase& unit) {
    return unit.LockCtrl() ? unit.LockCtrl()->getLockTarget() : nullptr;
}

// --- what she does

void RecessTask::enter() { time_ = Target.Param().Level.RecessTime; }

bool SurchTargetTask::tick(float) {
    UnitBase& unit = Target.Param().Unit;
    if (targetOf(unit)) return false;
    // The first tap comes at the third tick, then one at every third until a target is locked.
    if (++cnt_ % 3 == 0 && unit.getMouseCtrl()) unit.getMouseCtrl()->emulateTap({}, 0, false);
    return true;
}
void SurchTargetTask::exit() {
    if (MouseCtrl* touch = Target.Param().Unit.getMouseCtrl()) touch->clearQueue();
}

void ShotIntentTask::enter() {
    AIParameter& param = Target.Param();
    sequenceTasks_.clear();
    for (int i = 0; i < 8; i++) {
        // Charge shots come up in (1 - trendAggress) / 4 of the draws: a quarter at 0, half at -1.
        const bool isNormal = param.Rand.range(-1.f, 3.f) >= -param.trendAggress;
        // The same task objects stand in the sequence several times, which works because their
        // enter sets their state afresh.
        sequenceTasks_.add(isNormal ? static_cast<TaskBase*>(&shot_) : &charge_);
        if (param.Rand.range(0.f, 1.f) < param.Level.RecessProbability) sequenceTasks_.add(&recess_);
    }
}

void MeleeIntentTask::enter() {
    AIParameter& param = Target.Param();
    sequenceTasks_.clear();
    for (int i = 0; i < 5; i++) {
        sequenceTasks_.add(&melee_);
        if (param.Rand.range(0.f, 1.f) < param.Level.RecessProbability) sequenceTasks_.add(&recess_);
    }
}

void StepCancelIntentTask::enter() {
    const AIParameter& param = Target.Param();
    // Each return below leaves without a new blow, so one from an earlier run must not remain.
    updater_.regist(nullptr);
    AttackCtrl* ctrl = param.Unit.ActionCtrl() ? param.Unit.ActionCtrl()->getAttackCtrl() : nullptr;
    const AttackBase* attack = ctrl ? ctrl->getCurrentAttackBase() : nullptr;
    const auto* pattern = attack ? attack->getFirstComboPattern() : nullptr;
    if (!pattern) return;
    // The sum of the trends runs from -3 to 3. Neutral ones give 2.75 times the attack range, the
    // extremes 4 and 1.5.
    const float reach = engine::lerp(4, 1.5f, (param.trendDistance + param.trendStyle - param.trendAggress + 3) / 6);
    if (attack->calcTargetDist() <= pattern->attackRange * reach) updater_.regist(&meleeTask_);
}

// --- how she decides

RootTask::RootTask(AIRoot& target)
    : TaskBase(target),
      surchTargetTask_(target),
      shotIntentTask_(target),
      meleeIntentTask_(target),
      stepCancelTask_(target) {}

void RootTask::enter() {
    AIParameter& param = Target.Param();
    const TargetBase* target = targetOf(param.Unit);
    lockTargetId_ = target ? target->id : "";
    if (!target) {
        updater_.regist(&surchTargetTask_);
    } else if (param.Interrupt == InterruptType::LimitCharge && param.Level.CanLimitShotCombat) {
        updater_.regist(&meleeIntentTask_);
    } else if (param.Interrupt == InterruptType::Flick) {
        // A flick is used up here, while LimitCharge stays set until observeTarget sees the charge
        // end.
        param.Interrupt = InterruptType::None;
        updater_.regist(&stepCancelTask_);
    } else {
        updater_.regist(chooseStyle());
    }
}

// By chance. What works better on the target weighs more.
TaskBase* RootTask::chooseStyle() {
    AIParameter& param = Target.Param();
    float shot = 1.2f, melee = 1;
    // Called by enter only once a target is known, hence no check for null.
    const UnitBase* enemy = targetOf(param.Unit)->getUnitBase();
    const UnitBattleParam *own = param.Unit.getBattleParam(), *other = enemy ? enemy->getBattleParam() : nullptr;
    if (own && other) {
        auto availability = [&](WeaponPart part, const UnitBattleParam::Resist& resist) {
            return own->calcAttackAvailability(&param.Unit, part, false, other->attrResistList, resist).ratio;
        };
        shot += availability(WeaponPart::Long, other->LongWepResist);
        melee += availability(WeaponPart::Short, other->ShortWepResist);
    }
    shot *= param.trendStyle + 1;
    // With a neutral style and no parameters the weights are 1.2 and 1, so about 55 percent shots.
    // A style of -1 leaves shots no weight at all.
    const float drawn = param.Rand.range(0.f, shot + melee * (1 - param.trendStyle));
    return drawn < shot ? static_cast<TaskBase*>(&shotIntentTask_) : &meleeIntentTask_;
}

bool RootTask::tick(float deltaT) {
    const TargetBase* target = targetOf(Target.Param().Unit);
    if ((target ? target->id : "") != lockTargetId_) return false;
    observeField(deltaT);
    observeTarget();
    return updater_.update(deltaT);
}

// Half a second at the border closes the way out for a while.
void RootTask::observeField(float deltaT) {
    constexpr float FIELD_MARGIN = 3, AREA_ALERT_SEC = 0.5f, LOCK_TIME = 1.5f;
    AIParameter& param = Target.Param();
    engine::Vector3 place = param.Unit.transform()->position();
    // Height does not count. Distance is taken from the origin, so her place is also the direction
    // out.
    place.y = 0;
    const UnitManager* units = UnitManager::Instance();
    const bool isAtBorder = units && place.length() >= units->MovableRadius - FIELD_MARGIN;
    // One timer serves both states. Unlocked, it runs only at the border and falls to 0 when she
    // leaves; locked, it runs wherever she is. With a radius of 20 the border begins at 17.
    borderTime_ = isSectorLocked_ || isAtBorder ? borderTime_ + deltaT : 0;
    if (borderTime_ < (isSectorLocked_ ? LOCK_TIME : AREA_ALERT_SEC)) return;
    borderTime_ = 0;
    isSectorLocked_ = !isSectorLocked_;
    isSectorLocked_ ? param.Map.lockSector(place) : param.Map.unlockSector();
}

void RootTask::observeTarget() {
    AIParameter& param = Target.Param();
    const TargetBase* target = targetOf(param.Unit);
    const EnemyBase* enemy = target && target->getUnitBase() ? target->getUnitBase()->EnemyBase() : nullptr;
    const bool isCharging = enemy && enemy->IsLimitCharging();
    const bool wasCharging = std::exchange(isEnemyCharging_, isCharging);
    // Only the start of a charge interrupts; doing so on each tick would keep dropping what was
    // just begun. Later ticks merely set the mark again, as a flick may have replaced it.
    if (isCharging && !wasCharging)
        Target.interrupt(InterruptType::LimitCharge, 0);
    else if (isCharging)
        param.Interrupt = InterruptType::LimitCharge;
    else if (wasCharging && param.Interrupt == InterruptType::LimitCharge)
        param.Interrupt = InterruptType::None;
}

}
