/*
 * Spreads the bullets of one shot event over several targets. setupChargeEvent configures the lock
 * control and lets the charge handlers switch its multi-lock on, hold it and switch it off;
 * executeTrigger fires a volley that plan builds from the collected targets or from a fresh
 * search. The lock control carries the mode, the limits and the target list between these steps.
 */
#include "battle/shots/ShotMultiLock.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotVolley.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"

using engine::Ref;

// One after the other, each by its id: it may be gone when its turn comes.
static ShotVolley::Target aimInTurn(const UnitLockCtrl::Targets& targets, UnitLockCtrl* lock) {
    std::vector<std::string> ids;
    for (const auto& target : targets) ids.push_back(target->id);
    return [ids, lock = Ref<UnitLockCtrl>(lock)](int i) {
        const UnitManager* units = UnitManager::Instance();
        if (!units || ids.empty()) return static_cast<TargetBase*>(nullptr);
        // Wraps round, so with three ids bullet 3 aims at the first again. An id that is no longer
        // found falls back to the current lock target.
        TargetBase* target = units->findEnemyTarget(ids[size_t(i) % ids.size()]);
        return target || !lock ? target : lock->getLockTarget();
    };
}

static ShotVolley plan(const ShotDefine::Trigger& trigger, UnitLockCtrl& lock, bool isCharge,
                       const UnitLockCtrl::MultiTargets& collected) {
    const ShotEvent& evt = *trigger.evt;
    // A shot released by a bullet doesn't use the collected list, even under a charge command; it
    // searches for near targets anew.
    const bool isCollected = isCharge && !trigger.bullet;
    const MultiLockType type = isCollected ? lock.getMultiLockType() : MultiLockType::Normal;
    if (!isCollected)
        lock.updateMultiTargetRT(evt.getExtraValueInt(ShotMultiLock::EV_MAX_COUNT, evt.count),
                                 evt.getExtraValue(ShotMultiLock::EV_TARGET_RANGE, 10));
    auto targets = UnitLockCtrl::convertTargetBaseList(type, isCollected ? collected : lock.getMultiTargetList());
    // Null entries must go before the targets are counted and before aimInTurn reads their ids.
    std::erase_if(targets, [](const auto& target) { return !target; });
    if (targets.empty() && lock.getLockTarget()) targets.push_back(lock.getLockTarget());

    ShotVolley volley{.count = evt.count, .missingNode = ShotVolley::MissingNode::Skip};
    // Overlap lets the targets set the count: three targets with a floor of five give five
    // bullets, aimed at targets 0, 1, 2, 0 and 1.
    if (type == MultiLockType::Overlap)
        volley.count = volley.maxCount =
            std::max(int(targets.size()), evt.getExtraValueInt(ShotMultiLock::EV_FLOOR_COUNT, 1));
    if (evt.interval > 0)
        volley.target = aimInTurn(targets, &lock);
    else
        volley.target = [targets](int i) {
            return targets.empty() ? nullptr : targets[size_t(i) % targets.size()].get();
        };
    return volley;
}

engine::Routine ShotMultiLock::executeTrigger(ShotDefine::Trigger trigger, UnitLockCtrl::MultiTargets collected) {
    const bool isCharge = ShotDefine::isChargeCommand(trigger.shotCtrl->getRootCommandId(trigger.evt->commandId));
    if (const Ref<UnitLockCtrl> lock = trigger.parent->LockCtrl(); lock && ShotVolley::prepare(trigger)) {
        co_await ShotVolley::fireInTime(trigger, [lock, isCharge, collected](const ShotDefine::Trigger& t) {
            return plan(t, *lock, isCharge, collected);
        });
        if (!isCharge) lock->chargeRetarget();
    }
    // Runs also without a lock control or after a failed prepare, so the caller still learns that
    // the event ended.
    trigger.callback(trigger.parent, *trigger.evt, trigger.bullet);
}

void ShotMultiLock::setupChargeEvent(const ShotDefine::Trigger& trigger) {
    UnitChargeCtrl* charge = trigger.parent->ChargeCtrl();
    const Ref<UnitLockCtrl> lock = trigger.parent->LockCtrl();
    const ShotEvent& evt = *trigger.evt;
    // Other commands leave the lock control untouched, since the settings below belong to
    // collecting targets during a charge.
    if (!ShotDefine::isChargeCommand(evt.commandId) || !charge || !lock) return;
    const int most = evt.getExtraValueInt(EV_MAX_COUNT, evt.count);
    lock->UseMultiLock = true;
    lock->setMultiLockType(evt.getExtraValueInt(EV_LOCKTYPE, 0) != 0 ? MultiLockType::Overlap : MultiLockType::Normal);
    lock->setMaxTargetCount(most);
    lock->setMultiTargetRange(evt.getExtraValue(EV_TARGET_RANGE, 10));
    lock->setTargetDelay(evt.getExtraValue(EV_TARGET_DELAY, 0.1f));
    charge->setChargeCompleteSecMax(evt.chargeTime);

    charge->onChargeComplete([lock, most](bool isFirst) {
        if (!isFirst || !lock) return;
        lock->setMultiLock(true);
        lock->setMultiLockKeep(false);
        lock->setMaxTargetCount(most);
    });
    charge->onChargeKeep([lock](bool isFirst) {
        if (isFirst && lock) lock->setMultiLockKeep(true);
    });
    charge->onChargeReset([lock] {
        if (!lock) return;
        lock->setMultiLock(false);
        lock->chargeRetarget();
    });
}
