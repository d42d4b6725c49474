/*
 * Keeps two records for a tutorial: missionList_ adds up what the player has done, and
 * constraintList_ holds what is forbidden at the moment. setConstraintFlag passes a ban on to the
 * unit's controllers and records it, so that resetConstraint can lift just those in force.
 * Permitted shot commands are set apart from this and need resetPermitShotCommand. setParentUnit
 * comes first, since the bans and permits use parentUnit_ without a test.
 */
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/units/UnitBase.h"

COMPONENT(UnitTutorialCtrl)

using Command = ShotCommandType;
using Mission = UnitTutorialCtrl::MissionType;

void UnitTutorialCtrl::setParentUnit(UnitBase* unit) { parentUnit_ = unit; }

// --- what has been done

void UnitTutorialCtrl::activateShotFlag(int commandId) {
    const Mission mission = [&] {
        switch (ShotDefine::intToCommandType(commandId)) {
        case Command::Stand1: return Mission::ShotStand1;
        case Command::Stand2: return Mission::ShotStand2;
        case Command::Stand3: return Mission::ShotStand3;
        case Command::Left: return Mission::ShotLeft;
        case Command::Right: return Mission::ShotRight;
        case Command::Forward: return Mission::ShotForward;
        case Command::Backward: return Mission::ShotBackward;
        case Command::Charge: return Mission::ShotCharge;
        default: return Mission::None;
        }
    }();
    if (mission == Mission::None) return;
    // A known shot counts twice: Left serves both Shot and ShotLeft.
    activateFlag(Mission::Shot);
    activateFlag(mission);
}

void UnitTutorialCtrl::progressActivateTime(MissionType type, float time) {
    // Adds the type if the list lacks it, unlike resetActivateTime and isComplete, which look it
    // up.
    MissionFlag& flag = missionList_[type];
    flag.activateTime += time;
    // More time doesn't clear it again, resetActivateTime does. With a completeTime of 3, two
    // steps of 1.5 are enough.
    if (flag.completeTime <= flag.activateTime) flag.isComplete = true;
}

void UnitTutorialCtrl::resetActivateTime(MissionType type) {
    auto found = missionList_.find(type);
    if (found == missionList_.end()) return;
    found->second.activateTime = 0;
    found->second.isComplete = false;
}

bool UnitTutorialCtrl::isComplete(MissionType type) const {
    auto found = missionList_.find(type);
    return found != missionList_.end() && found->second.isComplete;
}

// --- what she may not do

void UnitTutorialCtrl::setConstraintFlag(ConstraintType type, bool isConstraint) {
    UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    switch (type) {
    case ConstraintType::Move:
        if (move) move->EnableMove(!isConstraint);
        // The flag alone leaves her current run as it is, so she is slowed down here.
        if (move && isConstraint) move->finishMove();
        break;
    case ConstraintType::Dash:
        if (move) move->EnableDash = !isConstraint;
        break;
    case ConstraintType::Shot:
        if (action) action->EnableShot = !isConstraint;
        break;
    case ConstraintType::Attack:
        if (action) action->EnableAttack = !isConstraint;
        break;
    case ConstraintType::Charge:
        if (parentUnit_->ChargeCtrl()) parentUnit_->ChargeCtrl()->EnableCharge(!isConstraint);
        break;
    }
    // Recorded even if the controller is absent.
    updateConstraintList(type, isConstraint);
}

void UnitTutorialCtrl::updateConstraintList(ConstraintType type, bool isConstraint) {
    // Removed first, so a type is listed once at most and a single release lifts it.
    std::erase(constraintList_, type);
    if (isConstraint) constraintList_.push_back(type);
}

void UnitTutorialCtrl::resetConstraint() {
    // Goes through a copy, because setConstraintFlag erases from constraintList_ and would
    // invalidate the loop's iterators.
    for (ConstraintType type : std::vector(constraintList_)) setConstraintFlag(type, false);
}

static ShotCtrl* shotOf(const UnitBase* unit) {
    return unit->ActionCtrl() ? unit->ActionCtrl()->getShotCtrl() : nullptr;
}

void UnitTutorialCtrl::setPermitShotCommand(int commandType) {
    if (ShotCtrl* shot = shotOf(parentUnit_)) shot->setPermitCommand(commandType);
}
void UnitTutorialCtrl::setPermitChargeShot() { setPermitShotCommand(int(Command::Charge)); }
void UnitTutorialCtrl::resetPermitShotCommand() {
    if (ShotCtrl* shot = shotOf(parentUnit_)) shot->resetPermitCommand();
}

void UnitTutorialCtrl::enableDamage(bool enable) { parentUnit_->EnableBulletDamage(enable); }
void UnitTutorialCtrl::enableDead(bool enable) {
    parentUnit_->EnableDead(enable);
    EnableDead = enable;
}
