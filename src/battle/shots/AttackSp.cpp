/*
 * Runs the attack of a special skill: requests pass only while such a skill is executing, and a
 * dash towards the attack may come before it. On the unit of the current player the dash also
 * changes the camera's lerp scale, which Finish puts back.
 */
#include "battle/shots/AttackSp.h"
#include "avatar/MirelAvatarProvider.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"

bool AttackSp::request(Vector3 dir, bool) {
    const UnitSkillCtrl* skills = parentUnit_->SkillCtrl();
    if (!skills || !skills->IsExecSpSkill()) return false;
    const int commandId = getCurrentDirCommand(AttackDefine::getInputDir(dir));
    const ComboPattern* pattern = commandId > 0 ? getComboPattern(commandId) : nullptr;
    if (!pattern) return false;
    // A step is carried out here, yet the answer is false, because no attack command was queued.
    if (pattern->step) {
        requestStep(dir);
        return false;
    }
    requestNextCommandId(commandId, false, false);
    return true;
}

// Never takes a command from outside. A counter attack still resets this one, so that it doesn't
// run on.
bool AttackSp::receiveRequest(int, uint16_t flag) {
    if (AttackFlag::check(flag, AttackFlag::CounterAttack)) reset(false);
    return false;
}

static BattleCameraCtrl* cameraOf(const UnitBase& unit) { // null: another unit's player watches
    return unit.isCurrentPlayer() ? BattleCameraCtrl::Instance() : nullptr;
}

void AttackSp::onChangeState(State next, State) {
    if (next == State::Dash) changeDash();
    if (next == State::Attack && avatar() && avatar()->getProvider()) avatar()->getProvider()->endSpSkill();
    if (next == State::Finish && cameraOf(*parentUnit_)) cameraOf(*parentUnit_)->resetTempLerpScale();
}

void AttackSp::changeDash() {
    prepareDash();
    if (cameraOf(*parentUnit_)) cameraOf(*parentUnit_)->setTempLerpScale(0.5f, 0.5f, 0.33f);
    // prepareDash() comes first, before isDashNeeded() is asked. With no need to dash the attack
    // starts at once, and finishMove() is called either way.
    if (!isDashNeeded()) changeState(State::Attack);
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->finishMove();
}

void AttackSp::updateAttack() {
    AttackBase::updateAttack();
    // No early exit for a waiting request, unlike AttackStandard: the motion has to play to its
    // end.
    if (avatar() && avatar()->isAnimEndCurrentState(1)) changeState(State::Finish);
}
