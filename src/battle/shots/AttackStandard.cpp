/*
 * Runs the attacks that are chained from combo patterns. request() turns a direction into the next
 * command and queues it, while receiveRequest() takes a command already chosen, with its flags.
 * The state changes then open the weapon, play the dash or attack motion, and ask for the weapon
 * to close at Finish.
 */
#include "battle/shots/AttackStandard.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/skills/UnitTriggerSet.h"
#include "battle/units/UnitBase.h"

// --- asked for

bool AttackStandard::request(Vector3 dir, bool isCancelAttack) {
    if (!getCurrentComboPattern()) return false;
    const bool justAttackRequest = checkJustAttack();
    bool isJustCommand = false;
    int commandId =
        getCurrentDirCommand(AttackDefine::getInputDir(dir), isCancelAttack, justAttackRequest, isJustCommand);
    const ComboPattern* pattern = commandId > 0 ? getComboPattern(commandId) : nullptr;
    // A trigger that holds swaps the command for its extension, and the pattern is looked up again
    // so that the tests below judge the new one. Only one such swap is made, and an extension
    // without a pattern refuses the request.
    if (pattern && checkExtendCommandTrigger(*pattern)) {
        commandId = pattern->extendCommandId;
        pattern = getComboPattern(commandId);
    }
    if (!pattern) return false;
    if (pattern->step) {
        requestStep(dir);
        return false;
    }
    requestNextCommandId(commandId, isCancelAttack, isJustCommand);
    return true;
}

bool AttackStandard::checkExtendCommandTrigger(const ComboPattern& comboPattern) const {
    const PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    return !comboPattern.triggerSetId.empty() && action && action->getTriggerSet() &&
           action->getTriggerSet()->check(parentUnit_, comboPattern.triggerSetId);
}

bool AttackStandard::receiveRequest(int commandId, uint16_t flag) {
    // Tested before the reset, so an unknown command leaves the running attack untouched.
    if (!getComboPattern(commandId)) return false;
    if (AttackFlag::check(flag, AttackFlag::CounterAttack)) reset(false);
    requestNextCommandId(commandId, AttackFlag::check(flag, AttackFlag::CancelAttack),
                         AttackFlag::check(flag, AttackFlag::JustAttack));
    return true;
}

// Packs the two flags that receiveRequest() reads back when it queues a command; CounterAttack is
// not among them.
uint16_t AttackStandard::getAttackFlag() const {
    return uint16_t((requestCancelAttack_ ? AttackFlag::CancelAttack : 0) |
                    (justAttackRequest_ ? AttackFlag::JustAttack : 0));
}

// --- how it goes

void AttackStandard::onChangeState(State next, State) {
    if (next == State::Dash) changeDash();
    if (next == State::Attack) changeMotion(false);
    if (next == State::Finish && avatar()) avatar()->weaponCloseRequest();
}

void AttackStandard::changeDash() {
    prepareDash();
    if (avatar()) avatar()->weaponOpenRequest();
    // Only the dash motion is started here. Without a dash the change to Attack brings its own
    // motion through onChangeState().
    if (isDashNeeded())
        changeMotion(true);
    else
        changeState(State::Attack);
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->finishMove();
}

void AttackStandard::updateAttack() {
    AttackBase::updateAttack();
    const ComboPattern* pattern = getCurrentComboPattern();
    // A waiting request lets the motion end early: with an exitTimeRatio of 0.6 it finishes at 0.6
    // if a command is queued, and otherwise plays on to 1.
    if (pattern && avatar() && avatar()->isAnimEnd(pattern->motionId, isRequest() ? pattern->exitTimeRatio : 1))
        changeState(State::Finish);
}
