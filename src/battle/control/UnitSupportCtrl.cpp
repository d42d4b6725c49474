/*
 * Runs a supporter through a state machine: phaseReady waits for a call and the cool time,
 * phaseStart plays her entrance, phaseActive lets her fight until her time is up, phaseEnd waits
 * for her exit animation and hides her, then phaseReady follows again. phaseAbort is the short cut
 * that hides her at once. time_ is shared: it counts the cool time while she waits and the
 * fighting time while she is active, so a change of phase has to leave it right for the next. The
 * setup with a unit comes first, then update drives the phases.
 */
#include "battle/control/UnitSupportCtrl.h"
#include "battle/Battle.h"
#include "battle/UnitVoiceManager.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/MirelActionCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitAnimId.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

using Common::AppTime;
using StateMachineBase::FSMBase;
using Signal = FSMBase::Signal;

void UnitSupportCtrl::setup(UnitBase* parent, const SetupInfo& info) {
    parentUnit_ = parent;
    setup_ = info;
    callsLeft_ = info.execLimit;
    time_ = currentCoolTime_ = info.coolTime; // the first call needs no waiting
    activateCount_ = 0;
    fsmState_.transition(FSMBase::state<&UnitSupportCtrl::phaseReady>(this));
    if (auto* units = UnitManager::Instance()) units->registSupportUnit(parent);
}
void UnitSupportCtrl::setup(float activeTime, int execLimit) {
    setup_.activeTime = activeTime;
    setup_.execLimit = callsLeft_ = execLimit;
}

// A call is paid for here, not when she comes, so calling twice during the cool time costs two.
// One made while she fights is kept, since request_ is cleared when phaseReady is left.
void UnitSupportCtrl::start() {
    if (callsLeft_ == 0) return;
    if (callsLeft_ > 0) --callsLeft_;
    request_ = true;
}
// Skips the request, the cool time and callsLeft; phaseReady uses it too once its own checks have
// passed.
void UnitSupportCtrl::startResidentSupport() {
    fsmState_.transition(FSMBase::state<&UnitSupportCtrl::phaseStart>(this));
}
// phaseStart and phaseActive answer the signal, the other phases ignore it. With isAreaChange the
// next wait in phaseReady is counted as full.
void UnitSupportCtrl::abort(bool isAreaChange) {
    fsmState_.call(SupportCtrlSignal::Abort);
    resetAreaChange_ = isAreaChange;
}
// Works from any phase and also takes back the grown cool time and the used calls, as if she had
// just been set up.
void UnitSupportCtrl::forceAbort() {
    currentCoolTime_ = setup_.coolTime;
    callsLeft_ = setup_.execLimit;
    activateCount_ = 0;
    fsmState_.transition(FSMBase::state<&UnitSupportCtrl::phaseAbort>(this));
    resetAreaChange_ = true;
}

const SupportInfo& UnitSupportCtrl::getSupportInfo() {
    // A total of 0 or less counts as complete, which avoids dividing by zero; 10 of 40 gives 0.25.
    auto share = [&](float all) { return all <= 0 ? 1 : time_ / all; };
    info_.state = state_;
    info_.execLimit = callsLeft_;
    if (state_ == State::Ready) {
        info_.activeRatio = 0;
        info_.coolRatio = share(currentCoolTime_);
    } else {
        info_.activeRatio = share(setup_.activeTime);
        info_.coolRatio = 0;
        info_.activeRestTime = std::max(0.f, setup_.activeTime - time_);
    }
    return info_;
}

// --- waits to be called

int UnitSupportCtrl::phaseReady(int signal) {
    if (signal == Signal::ENTER) state_ = State::Ready;
    if (signal == Signal::EXIT) request_ = false;
    if (signal != Signal::EXECUTE) return 0;
    if (std::exchange(resetAreaChange_, false)) time_ = currentCoolTime_;
    const Battle* battle = Battle::Instance();
    if (battle && battle->IsinBattle()) {
        if (time_ < currentCoolTime_) {
            time_ = std::min(currentCoolTime_, time_ + AppTime::DeltaTime());
        } else if (request_) {
            startResidentSupport();
            // Grows from the second call on, each time from the grown value: 30 at a ratio of 0.5
            // gives waits of 30, 45 and 67.5 after the first three calls.
            if (activateCount_ > 0) currentCoolTime_ += currentCoolTime_ * setup_.coolAddRatio;
            ++activateCount_;
        }
    }
    if (UnitSkillCtrl* skill = parentUnit_->SkillCtrl()) skill->EnableUpdate = battle && battle->IsInAction();
    return 0;
}

void UnitSupportCtrl::transitPhaseReady() {
    fsmState_.transition(FSMBase::state<&UnitSupportCtrl::phaseReady>(this));
    time_ = 0;
}

// --- comes

int UnitSupportCtrl::phaseStart(int signal) {
    if (signal == Signal::ENTER) {
        time_ = 0;
        state_ = State::EnterAnimation;
        enter();
    } else if (signal == Signal::EXECUTE) {
        if (!parentUnit_->AvatarCtrl() || parentUnit_->AvatarCtrl()->isAnimEndCurrentState(1)) {
            fsmState_.transition(FSMBase::state<&UnitSupportCtrl::phaseActive>(this));
            parentUnit_->MainCtrl()->enableCtrl(false, false);
        }
    } else if (signal == SupportCtrlSignal::Abort) {
        // Makes getSupportInfo show her time as used up while phaseEnd runs; state_ isn't changed
        // there.
        state_ = State::Active;
        time_ = setup_.activeTime;
        fsmState_.transition(FSMBase::state<&UnitSupportCtrl::phaseEnd>(this));
    }
    return 0;
}

void UnitSupportCtrl::enter() {
    const UnitBase* current = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    // Without a current player she gets neither place nor target, but phaseStart still goes on.
    if (!current) return;
    UnitBase& unit = *parentUnit_;
    unit.EnableBulletDamage(false);
    unit.EnableDead(false);
    unit.EnableLock(true);
    if (UnitMoveCtrl* move = unit.MoveCtrl()) {
        move->finishMove();
        move->resetMove();
        move->resetEventMove();
    }
    if (UnitAvatarCtrl* avatar = unit.AvatarCtrl()) {
        avatar->setEnabled(true);
        avatar->setActiveAvatarObj(true);
        avatar->EnableUpdate = false;
        avatar->requestAnimDirect({std::string(UnitAnimId::CHANGE_FOR_ID), true});
    }
    if (unit.LockCtrl() && current->LockCtrl())
        unit.LockCtrl()->setLockTarget(current->LockCtrl()->getLockTarget(), true);
    if (unit.LookAtCtrl() && current->LookAtCtrl()) unit.LookAtCtrl()->setLookAt(current->LookAtCtrl()->getLookAt());
    const engine::Transform* place = current->transform();
    // The offset is turned with the player, so she appears on the same side whichever way the
    // player faces.
    unit.transform()->setPlace(place->position() + place->rotation() * setup_.pos, place->rotation());
    if (unit.SkillCtrl())
        for (const auto& skill : unit.SkillCtrl()->ActiveSkills()) {
            skill->setSkillPoint(skill->NeedSkillPoint());
            skill->endCoolTime();
        }
    if (auto* voices = UnitVoiceManager::Instance()) voices->supporterUnitIn(&unit);
    unit.MainCtrl()->playAppearEffect();
    if (LogicCtrl* logic = unit.MainCtrl()->LogicCtrl()) logic->requestResetSection();
}

// --- fights, and finishes what she does

int UnitSupportCtrl::phaseActive(int signal) {
    if (signal == Signal::ENTER) state_ = State::Active;
    // Ends her time rather than the phase, so she still finishes her action. A resident leaves
    // EXECUTE on the next line and isn't ended this way; forceAbort does it.
    if (signal == SupportCtrlSignal::Abort) time_ = setup_.activeTime;
    if (signal != Signal::EXECUTE || isResident()) return 0;
    if (time_ < setup_.activeTime) time_ += AppTime::DeltaTime();
    if (time_ < setup_.activeTime) return 0;

    UnitMainCtrl& main = *parentUnit_->MainCtrl();
    if (MirelActionCtrl* action = main.ActionCtrl()) {
        // Takes at least two frames: the first asks the action controller to finish, later ones
        // wait until it has and no special skill runs. The request is then withdrawn for her next
        // visit.
        const bool wasAsked = action->checkFinish();
        if (!wasAsked) action->checkFinish(true);
        const UnitSkillCtrl* skill = parentUnit_->SkillCtrl();
        if (!wasAsked || !action->isFinished || (skill && skill->IsExecSpSkill())) return 0;
        action->checkFinish(false);
    }
    main.enableAIRegulation(false);
    if (UnitAvatarCtrl* avatar = parentUnit_->AvatarCtrl()) {
        avatar->EnableUpdate = false;
        avatar->requestAnim({std::string(UnitAnimId::CHANGE_BACK_ID), true});
    }
    fsmState_.transition(FSMBase::state<&UnitSupportCtrl::phaseEnd>(this));
    return 0;
}

// --- leaves

void UnitSupportCtrl::hide() {
    UnitBase& unit = *parentUnit_;
    if (unit.SkillCtrl()) unit.SkillCtrl()->breakEffect();
    if (unit.BadStatusCtrl()) unit.BadStatusCtrl()->reset();
    unit.MainCtrl()->disableCtrl(false, false);
    if (unit.SkillCtrl()) unit.SkillCtrl()->EnableUpdate = true; // her points go on
    if (!unit.AvatarCtrl()) return;
    unit.AvatarCtrl()->setActiveAvatarObj(false);
    unit.AvatarCtrl()->setEnabled(false);
}

int UnitSupportCtrl::phaseEnd(int signal) {
    if (signal != Signal::EXECUTE) return 0;
    if (parentUnit_->AvatarCtrl() && !parentUnit_->AvatarCtrl()->isAnimEndCurrentState(1)) return 0;
    // Sets time_ to 0, so the cool time starts after the exit animation, not with it.
    transitPhaseReady();
    hide();
    parentUnit_->MainCtrl()->playExitEffect();
    return 0;
}

int UnitSupportCtrl::phaseAbort(int signal) {
    if (signal == Signal::ENTER) hide();
    if (signal == Signal::EXECUTE) transitPhaseReady();
    return 0;
}
