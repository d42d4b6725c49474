// What the finger, or the auto-pilot in its place, makes a character do.
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/shots/AttackBase.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/AttackDefine.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Routine.h"
#include "engine/Transform.h"

using BattleUI::BattleInput;
using BattleUI::BattleUICtrl;
using engine::Vector3;
using State = MouseState;

// --- the order in which things count

void UnitMainCtrl::input() {
    UnitBase& unit = *parentUnit_;
    if (!isInput || unit.isActionRestrict() || isExecuteCharaChange()) return;
    if (!unit.MoveCtrl() || !unit.ActionCtrl() || !unit.ChargeCtrl() || !unit.LockCtrl()) return;
    const UnitAvatarCtrl* avatar = unit.AvatarCtrl();
    if (avatar && (avatar->IsExecFinishSpCombo() || avatar->IsExecFinishSpMode())) return;
    if (ExecSkillIndex != -1) {
        if (unit.SkillCtrl()) unit.SkillCtrl()->executeUnitMain(ExecSkillIndex);
        ExecSkillIndex = -1;
        return;
    }
    if (!ExecSpSkillId.empty()) {
        if (unit.SkillCtrl()) unit.SkillCtrl()->executeSpUnitMain(ExecSpSkillId);
        ExecSpSkillId.clear();
        return;
    }
    if (unit.ActionCtrl()->interruptCheckCommandReserve() || checkForceFreeze() || inputFlick() || checkFreeze())
        return;
    inputMove();
    if (!checkActionFreeze()) inputAction();
}

void UnitMainCtrl::requestFreeze(float wait, bool isForce) { requestFreezeOw(std::max(freezeWait_, wait), isForce); }
void UnitMainCtrl::requestFreezeOw(float wait, bool isForce) {
    freezeWait_ = wait;
    if (isForce) disableSkipFreeze_ = true;
}
void UnitMainCtrl::resetFreeze() {
    freezeWait_ = actionFreezeWait_ = 0;
    disableSkipFreeze_ = false;
}
void UnitMainCtrl::updateFreeze() {
    const float dt = Common::AppTime::DeltaTime();
    if (freezeWait_ > 0) freezeWait_ -= dt;
    if (actionFreezeWait_ > 0) actionFreezeWait_ -= dt;
    if (freezeWait_ <= 0) disableSkipFreeze_ = false;
}

// --- the finger

static const MouseCtrl* masterTouch() { return Battle::Instance() ? Battle::Instance()->getMouseCtrl() : nullptr; }

Vector3 UnitMainCtrl::getSwipeVector() const {
    const MouseCtrl* touch = parentUnit_->getActiveMouseCtrl();
    return touch ? touch->getSwipeVector() : Vector3();
}
Vector3 UnitMainCtrl::getSwipeVectorNonScale() const {
    const MouseCtrl* touch = parentUnit_->getActiveMouseCtrl();
    return touch ? touch->getSwipeVectorNonScale() : Vector3();
}
bool UnitMainCtrl::isFlickEnd() const {
    const MouseCtrl *own = parentUnit_->getMouseCtrl(), *master = masterTouch();
    return own && master && (own->Flick() == State::End || master->Flick() == State::End);
}

// The player may steer while the auto-pilot does, too.
void UnitMainCtrl::overwriteMasterFlick() {
    MouseCtrl* own = parentUnit_->getMouseCtrl();
    const MouseCtrl* master = masterTouch();
    if (!own || !own->EmulateMode() || !master || master->Flick() != State::End) return;
    own->overwritePosition(*master);
    parentUnit_->ChargeCtrl()->chargeRelease();
    interrupt_.next({master->getStartPositionV2(), master->getCurrentPositionV2()});
}

static Vector3 toWorld(const UnitBase& unit, Vector3 swipe) {
    const auto* camera = BattleCameraCtrl::Instance();
    return camera ? camera->convertDirection(swipe, unit.transform()->up()) : Vector3(swipe.x, 0, swipe.y).normalized();
}

Vector3 UnitMainCtrl::calcMoveDirection(Vector3 swipeVector) const {
    const UnitMoveCtrl& move = *parentUnit_->MoveCtrl();
    const Vector3 before = move.getMoveForce() > 0 ? move.getMoveDirection() : Vector3();
    return lerp(before, toWorld(*parentUnit_, swipeVector), moveDirBlendRatio_);
}
Vector3 UnitMainCtrl::calcMoveDirectionLast(Vector3 lastVector) const {
    return lerp(parentUnit_->MoveCtrl()->getMoveDirection(), toWorld(*parentUnit_, lastVector), moveDirBlendRatio_);
}
void UnitMainCtrl::requestMoveDash(Vector3 swipeVector) {
    parentUnit_->MoveCtrl()->requestMove(calcMoveDirection(swipeVector), 1);
    lastSwipeVector_ = swipeVector;
}

// --- a flick: an attack or a step

bool UnitMainCtrl::inputFlick() {
    overwriteMasterFlick();
    return AssistFlickMove ? inputFlickAssist(true) : flick();
}
bool UnitMainCtrl::inputFlickAssist(bool checkCombatRange) {
    return (!checkCombatRange || parentUnit_->ActionCtrl()->isCombatRange()) && flick();
}

bool UnitMainCtrl::flick() {
    UnitBase& unit = *parentUnit_;
    PlayerActionCtrl& action = *unit.ActionCtrl();
    UnitMoveCtrl& move = *unit.MoveCtrl();
    if (!isFlickEnd() || (unit.SkillCtrl() && unit.SkillCtrl()->IsExecSpSkill())) return false;
    const ShotCtrl* shot = action.getShotCtrl();
    if (action.getAttackState() == PlayerAttackState::Shot && shot && !shot->isEnableCancel()) return false;
    bool isCancelAttack = false;
    if (move.isStep()) {
        if (!move.isEnableCancelStep()) return false;
        isCancelAttack = move.isRainbowStep();
        move.cancelStep();
    }
    AttackBase* attack = action.getAttackCtrl() ? action.getAttackCtrl()->getCurrentAttackBase() : nullptr;
    Vector3 vector = getSwipeVectorNonScale();
    AttackInputDir dir = AttackDefine::getInputDir(vector);
    if (dir == AttackInputDir::Up && action.getCombatCtrlType() == PlayerCombatCtrlType::Auto &&
        !DisableFlickFirstCombo && attack && attack->checkAutoAttackRange()) { // she is there already
        vector = {};
        dir = AttackInputDir::None;
    }
    resetFreeze();
    const auto* pattern = attack ? attack->getNextComboPattern(dir) : nullptr;
    if (!pattern || !pattern->step) {
        action.attack(vector, isCancelAttack);
        return true;
    }
    const bool isStepping = move.requestStepMove(toWorld(unit, vector));
    if (AssistFlickMove)
        lastSwipeVector_ = getSwipeVector();
    else if (isStepping || !stepBugFix_g)
        action.reset(false);
    return true;
}

// --- a swipe: she runs

void UnitMainCtrl::inputMove() {
    if (AssistFlickMove) return inputMoveAssist();
    const MouseCtrl* touch = parentUnit_->getActiveMouseCtrl();
    if (!touch || isFlickEnd()) return;
    float max =
        std::max((1 - Singleton<Config::OptionParameters>::Instance()->SwipeSensitivity) * 2, 0.1f) * moveSwipeMax_;
    float higher = moveForceHigher_;
    if (touch->isInputHidSwipe()) {
        const auto* input = BattleInput::Instance();
        max = 0.9f;
        if (input && input->getKey(BattleInput::ButtonType::Assist)) higher = 0.95f; // runs, but doesn't dash
    }
    swipe(*touch, max, higher);
}

void UnitMainCtrl::swipe(const MouseCtrl& touch, float max, float higher) {
    UnitMoveCtrl& move = *parentUnit_->MoveCtrl();
    const PlayerActionCtrl& action = *parentUnit_->ActionCtrl();
    switch (touch.Swipe()) {
    case State::Start: return;
    case State::Keep: {
        if (action.getAttackState() != PlayerAttackState::None && !action.isExecuteGatling()) return;
        const Vector3 vector = touch.getSwipeVector();
        const float force = touch.getSwipeRatioLowerCut(moveSwipeMin_, max, moveForceLower_, higher);
        force > 0 ? move.requestMove(calcMoveDirection(vector), force) : move.finishMove();
        lastSwipeVector_ = vector;
        return;
    }
    case State::End:
        if (!move.isDash()) move.finishMove();
        return;
    case State::None:
        if (move.isDash() && move.getMoveForce() > 0)
            move.requestMoveDirection(calcMoveDirectionLast(lastSwipeVector_));
        else
            move.finishMove();
        return;
    }
}

void UnitMainCtrl::inputMoveAssist() {
    UnitMoveCtrl& move = *parentUnit_->MoveCtrl();
    const MouseCtrl* touch = parentUnit_->getActiveMouseCtrl();
    skipInputAction_ = false;
    if (!touch) return;
    if (std::exchange(move.IsStepToDash, false)) {
        requestMoveDash(lastSwipeVector_);
        skipInputAction_ = true;
        return;
    }
    if (!parentUnit_->ActionCtrl()->isCombatRange()) {
        if (move.isDash()) {
            if ((skipInputAction_ = inputFlickAssist(false))) return;
        } else if (isFlickEnd()) {
            requestMoveDash(getSwipeVector());
            skipInputAction_ = true;
            return;
        }
    } else if (isFlickEnd()) {
        return;
    }
    if (touch->Swipe() == State::Keep && touch->Flick() != State::None) return;
    swipe(*touch, moveSwipeMax_, moveForceHigher_);
}

// --- a tap: shots, charged shots and blows

void UnitMainCtrl::inputAction() {
    if (AssistFlickMove && std::exchange(skipInputAction_, false)) return;
    if (delayedAttackSec_ > 0) {
        delayedAttackSec_ -= Common::AppTime::DeltaTime();
        return;
    }
    UnitBase& unit = *parentUnit_;
    PlayerActionCtrl& action = *unit.ActionCtrl();
    UnitChargeCtrl& charge = *unit.ChargeCtrl();
    const MouseCtrl* touch = unit.getActiveMouseCtrl();
    if (!touch) return;
    if (!unit.LockCtrl()->getLockTarget()) {
        if (touch->Tap() != State::End) return;
        charge.chargeRelease();
        if (touch->isTouchUI()) return;                                   // the tap was for a button
        if (AssistTargetLock || touch->EmulateMode()) assistTargetLock(); // the auto-pilot can't turn round itself
        return;
    }
    if (touch->Tap() == State::Keep && action.isShootMode()) charge.chargeStart(touch->getTapTime());
    if (touch->Tap() != State::End) return;

    switch (charge.getChargeState()) {
    case ChargeState::Keep: {
        auto* ui = BattleUICtrl::Instance();
        if (!ui || ui->ButtonCtrl()->isHoldedAnyButton() || touch->isTouchUI()) return;
        charge.requestChargeRelease();
        action.isCombatMode() ? action.attack(false)
                              : action.shot(ShotCommandType::Charge, false, charge.isChargeJust());
        return;
    }
    case ChargeState::Complete: return charge.requestChargeKeep();
    default: break;
    }
    charge.requestChargeReset();
    const bool wasSwipe = touch->Swipe() == State::End && touch->getSwipeRatio(moveSwipeMin_, moveSwipeMax_) > 0;
    if (wasSwipe || touch->isTouchUI()) return;
    const UnitMoveCtrl& move = *unit.MoveCtrl();
    const AttackBase* attack = action.getAttackCtrl() ? action.getAttackCtrl()->getCurrentAttackBase() : nullptr;
    const bool canLeaveStep = action.getCombatCtrlType() != PlayerCombatCtrlType::Manual && move.isEnableCancelStep() &&
                              attack && attack->isAttackRange();
    if (!move.isStep() || canLeaveStep) inputAttack();
}

void UnitMainCtrl::inputAttack() {
    PlayerActionCtrl& action = *parentUnit_->ActionCtrl();
    if (action.isCombatMode()) {
        // Whoever is near is struck. A lesson that asked her to shoot has been followed all the same.
        if (parentUnit_->TutorialCtrl()) parentUnit_->TutorialCtrl()->activateFlag(UnitTutorialCtrl::MissionType::Shot);
        return action.attack(false);
    }
    if (parentUnit_->ChargeCtrl()->getChargeState() == ChargeState::None) action.shot(getStanceCommand(), false, false);
}

ShotCommandType UnitMainCtrl::getStanceCommand() const {
    using Command = ShotCommandType;
    const UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    if (!move || !move->isDash()) return Command::Stand1;
    const Vector3 v = lastSwipeVector_;
    if (std::abs(v.y) < std::abs(v.x)) return v.x > 0 ? Command::Right : Command::Left;
    return v.y > 0 ? Command::Forward : Command::Backward;
}
ShotCommandType UnitMainCtrl::getActionCommandType() const {
    const UnitChargeCtrl* charge = parentUnit_->ChargeCtrl();
    return charge && charge->getChargeState() != ChargeState::None ? ShotCommandType::Charge : getStanceCommand();
}

// --- another target

void UnitMainCtrl::changeTarget(TargetBase* target, bool) {
    UnitLockCtrl* lock = parentUnit_->LockCtrl();
    if (!parentUnit_->isAlive || !lock || lock->getLockTarget() == target) return;
    lock->setLockTarget(target, false);
    start(delayedAttack());
}
engine::Routine UnitMainCtrl::delayedAttack() {
    delayedAttackSec_ = delayedAttackSecMax_;
    while (delayedAttackSec_ > 0) co_await engine::nextFrame();
    if (parentUnit_->LockCtrl()->getLockTarget() && parentUnit_->ActionCtrl() && parentUnit_->ChargeCtrl())
        inputAttack();
}

// Who aims at nobody looks round first, as a tap on the field does.
void UnitMainCtrl::pressCombat() {
    if (AssistTargetLock && !parentUnit_->LockCtrl()->getLockTarget()) return assistTargetLock();
    if (parentUnit_->ActionCtrl()) parentUnit_->ActionCtrl()->attack(true);
}

void UnitMainCtrl::assistTargetLock() {
    using Zone = BattleUI::TargetArrowZone;
    auto* ui = BattleUICtrl::Instance();
    const MouseCtrl* touch = parentUnit_->getActiveMouseCtrl();
    if (!ui || !touch) return;
    const bool isLeft = touch->getCurrentPositionFromCenterRatio().x < 0;
    for (Zone zone : {isLeft ? Zone::Left : Zone::Right, Zone::Back, isLeft ? Zone::Right : Zone::Left})
        if (ui->lookSideTarget(zone)) return;
}
