/*
 * Keeps a shot firing while a charge stays complete. setupChargeEvent registers three handlers
 * with the shooter's charge control: completion starts the executeCharge coroutine through
 * ShotCtrl, while keep and reset can stop it. The handlers and the coroutine share their state
 * through ShotCtrl, in the id of the active gatling and the flags ExecuteGatling and
 * FailedExecGatling.
 */
#include "battle/shots/ShotGatling.h"
#include "battle/UnitVoiceManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotVolley.h"
#include "battle/units/UnitBase.h"

using engine::Ref;

// Takes the trigger by value because the coroutine suspends: a reference to the caller's copy
// could dangle after the first co_await.
engine::Routine ShotGatling::executeCharge(ShotDefine::Trigger trigger) {
    UnitBase* unit = trigger.parent;
    const ShotEvent& evt = *trigger.evt;
    if (ShotVolley::prepare(trigger)) {
        trigger.shotCtrl->setActiveGatling(evt.id);
        co_await engine::seconds(evt.timing);
        const Ref<PlayerActionCtrl> action = unit->ActionCtrl();
        const Ref<UnitChargeCtrl> charge = unit->ChargeCtrl();
        if (action && charge && unit->LockCtrl()) {
            action->changeState(PlayerAttackState::Shot);
            co_await ShotVolley::fire(trigger, {.count = evt.count,
                                                .target = ShotVolley::aimAt(unit->LockCtrl(), evt),
                                                .isTargetNeeded = true,
                                                .missingNode = ShotVolley::MissingNode::Skip,
                                                .hasFirstMotion = false,
                                                .goesOn = [action, charge] {
                                                    return !action->isCombatMode() &&
                                                           charge->getChargeState() == ChargeState::Complete;
                                                }});
            ShotCtrl::eventFreeze(unit, evt);
        }
    }
    // Also reached when prepare refuses or a control is missing, so the event is still completed.
    ShotCtrl::resetMotionSpeed(unit);
    trigger.shotCtrl->completeGatling(unit);
    trigger.shotCtrl->completeEvent(unit, evt, nullptr);
}

// The flag goes down first, so a charge reset that follows finds nothing left to stop.
static void stop(const ShotDefine::Trigger& trigger) {
    trigger.shotCtrl->ExecuteGatling(false);
    trigger.shotCtrl->resetGatling(trigger.parent);
    trigger.shotCtrl->abortShotEvent(trigger.parent, false, 0, 0);
}

static void onComplete(ShotDefine::Trigger trigger) {
    ShotCtrl& shot = *trigger.shotCtrl;
    const ShotEvent& evt = *trigger.evt;
    // Completion for an event that is already firing must not start a second coroutine.
    if (shot.isActiveGatling(evt.id)) return;
    // Without a target, or in combat mode, nothing starts; the flag stays up for onKeep to wind
    // the attempt down.
    shot.FailedExecGatling =
        !trigger.parent->LockCtrl()->getLockTarget() || trigger.parent->ActionCtrl()->isCombatMode();
    if (shot.FailedExecGatling) return;
    // The voice plays when the flag goes up, not on a restart while it is up.
    if (!shot.ExecuteGatling()) {
        shot.ExecuteGatling(true);
        if (auto* voices = UnitVoiceManager::Instance()) voices->longAttack(trigger.parent, evt.commandId);
    }
    shot.clearCompleteEventCallback();
    // The captured trigger dates from setup, so it needs the current shot parameters.
    trigger.shotParams = shot.getShotParams();
    shot.execEventRoutine(trigger.parent, evt.id, nullptr, ShotGatling::executeCharge(trigger));
}

static void onKeep(const ShotDefine::Trigger& trigger, bool isFirst) {
    ShotCtrl& shot = *trigger.shotCtrl;
    if (!shot.ExecuteGatling() && shot.FailedExecGatling) {
        stop(trigger);
        trigger.parent->ChargeCtrl()->requestChargeReset();
        trigger.parent->ActionCtrl()->shotComplete(true);
    } else if ((isFirst || shot.ExecuteGatling()) && shot.isActiveGatling()) {
        stop(trigger);
    }
}

void ShotGatling::setupChargeEvent(const ShotDefine::Trigger& trigger) {
    UnitChargeCtrl* charge = trigger.parent->ChargeCtrl();
    if (!charge || !trigger.parent->LockCtrl() || !trigger.parent->ActionCtrl()) return;
    charge->setChargeCompleteSecMax(trigger.evt->chargeTime);
    charge->onChargeComplete([trigger](bool) { onComplete(trigger); });
    charge->onChargeKeep([trigger](bool isFirst) { onKeep(trigger, isFirst); });
    charge->onChargeReset([trigger] {
        if (trigger.shotCtrl->ExecuteGatling() && trigger.shotCtrl->isActiveGatling()) stop(trigger);
    });
}
