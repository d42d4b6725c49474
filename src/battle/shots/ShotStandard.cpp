/*
 * Fires an event's bullets at the lock target through ShotVolley, reports back when the volley is
 * over, and hands the event's charge time to the unit's charge control.
 */
#include "battle/shots/ShotStandard.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/shots/ShotEvent.h"
#include "battle/shots/ShotVolley.h"
#include "battle/units/UnitBase.h"

engine::Routine ShotStandard::executeTrigger(ShotDefine::Trigger trigger) {
    co_await ShotVolley::fireInTime(trigger, [](const ShotDefine::Trigger& t) {
        UnitLockCtrl* lock = ShotDefine::ShotParams::getLockCtrl(t.parent, t.shotParams);
        return ShotVolley{.count = t.evt->count, .target = ShotVolley::aimAt(lock, *t.evt)};
    });
    // Runs even if fireInTime stops early for want of a bullet template, so the callback comes
    // either way.
    trigger.callback(trigger.parent, *trigger.evt, trigger.bullet);
}

void ShotStandard::setupChargeEvent(const ShotDefine::Trigger& trigger) {
    if (UnitChargeCtrl* charge = trigger.parent->ChargeCtrl()) charge->setChargeCompleteSecMax(trigger.evt->chargeTime);
}
