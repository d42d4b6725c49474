/*
 * Fires an event with the bullets that charging has added. setupChargeEvent makes each report of a
 * complete charge update the shot controller, and executeTrigger later asks that controller for
 * the number.
 */
#include "battle/shots/ShotAddBullet.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotVolley.h"
#include "battle/units/UnitBase.h"

engine::Routine ShotAddBullet::executeTrigger(ShotDefine::Trigger trigger) {
    co_await ShotVolley::fireInTime(trigger, [](const ShotDefine::Trigger& t) {
        // Asked for inside the function given to fireInTime, not before it. An event of 4 with 3
        // added makes 7.
        const int added = t.shotCtrl->getAddBulletCount();
        return ShotVolley{.count = t.evt->count + added,
                          .plusCount = added,
                          .target = ShotVolley::aimAt(t.parent->LockCtrl(), *t.evt),
                          .missingNode = ShotVolley::MissingNode::Ignore};
    });
    // Comes after the wait, so the caller hears of the end once the volley is done.
    trigger.callback(trigger.parent, *trigger.evt, trigger.bullet);
}

void ShotAddBullet::setupChargeEvent(const ShotDefine::Trigger& trigger) {
    UnitChargeCtrl* charge = trigger.parent->ChargeCtrl();
    if (!charge || !trigger.parent->LockCtrl()) return;
    const ShotEvent& evt = *trigger.evt;
    trigger.shotCtrl->setAddBulletParams(evt.getExtraValueInt(0, 16), evt.getExtraValue(1, 0.1f));
    charge->setChargeCompleteSecMax(evt.chargeTime);
    // Holds the shot controller itself, since the trigger is a reference that may be gone when the
    // charge completes.
    charge->onChargeComplete([shot = trigger.shotCtrl](bool isFirst) { shot->updateAddBullet(isFirst); });
}
