// An active skill is used, takes its course and charges anew.
#include "avatar/MirelAvatarProvider.h"
#include "battle/Battle.h"
#include "battle/BattleLogManager.h"
#include "battle/UnitVoiceManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/CircleHitEffectCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/ShieldCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/UICutIn.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillInfoTypes.h"
#include "battle/skills/SkillNodeEffect.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/SkillCommandPacket.h"
#include "battle/sync/Synchronizer2.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "sound/Player.h"

namespace UnitCtrl::Skill {

using BattleUI::SkillType;
using Signal = StateMachineBase::FSMBase::Signal;
using Signals = ActiveSkill::ActiveSkillSignal;

// --- used

bool ActiveSkill::execute() {
    UnitMainCtrl* main = unit_ ? unit_->MainCtrl() : nullptr;
    // An ExecSkillIndex of -1 means that no button is waiting for the unit's next step, so a
    // second press before that step is turned away. No use is counted and no points are taken
    // here, since executeUnitMain() can still refuse.
    if (!checkEnableActivate() || !main || main->ExecSkillIndex != -1) return false;
    if (unit_->ChargeCtrl()) unit_->ChargeCtrl()->setChargeState(ChargeState::Reset);
    currentState_ = State::Execute;
    main->ExecSkillIndex = int(ButtonType);
    return true;
}

bool ActiveSkill::executeUnitMain(bool skipActivateCheck) {
    // execute() may have shown Execute already. Taking it back leaves a refused start shown as
    // waiting, and ENTER of executeState() sets it again for one that succeeds.
    currentState_ = State::Wait;
    if (!unit_ || (!skipActivateCheck && !checkEnableActivate())) return false;
    UnitSkillCtrl& skills = *unit_->SkillCtrl();
    const UnitLockCtrl* lock = unit_->LockCtrl();
    // The distance is stored before the callback and the passive skills below, so that they can
    // read the value of this use.
    LockTargetDistance = lock && lock->isLockOn() ? lock->getTargetDist() : -1;
    skills.activeSkillTriggerCallback(*this, true, false);
    // The use is counted at its beginning because endExecution() compares this count with the
    // limit.
    ++activateCount_;
    // This has to come before the skill's own shot further down: entering executeState() resets
    // the unit's actions, which would hit a shot already begun.
    state_.call(Signals::ActivateSkill);
    time_ = 0;
    // Points beyond the need stay for the next use: 130 points with a need of 100 leave 30. The
    // floor of 0 matters when the check was skipped and there were too few, such as 80.
    if (IsSkillPointValid()) skillPoint_ = std::max(0.f, skillPoint_ - needSkillPoint_);
    writeLog();
    usageActiveSkillChecker_.update(activateCount_, true);
    skills.activatePassiveSkillActiveSkillTiming();

    if (shield_) shield_->protectShield();
    if (PlayerActionCtrl* action = unit_->ActionCtrl()) {
        action->resetShotCommandReserve();
        if (!special_ && shotCommand_ != ShotCommandType::None && !shotId_.empty())
            action->shot(shotCommand_, true, false);
    }
    // With the flag set, the passive skills wait for DelayPsvSkillExecute, which the animation's
    // event sends through callPassiveAnimationEventKey().
    if (!(settingFlags_ & SettingFlagType::AnimEventPassiveActivate)) activatePassiveSkillCheck();
    playBeginning();
    if (special_) {
        if (unit_->isCurrentPlayer()) BattleUI::CutIn::UICutIn::playCutIn();
        skills.activeSpSkill(sheetId_);
    }
    if (unit_->TutorialCtrl()) {
        using Mission = UnitTutorialCtrl::MissionType;
        unit_->TutorialCtrl()->activateFlag(ButtonType == SkillType::First    ? Mission::Skill1
                                            : ButtonType == SkillType::Second ? Mission::Skill2
                                                                              : Mission::Special);
    }
    enableOptionAnimation(true);
    return true;
}

void ActiveSkill::writeLog() {
    BattleLogManager* logs = Battle::Instance() ? Battle::Instance()->LogMan() : nullptr;
    if (!logs || !unit_->MainCtrl()) return;
    const int slot = unit_->objId.PlayerSlot();
    const bool isSupporter = unit_->MainCtrl()->Supporter;
    // Special skills have a count of their own and leave before the equipment is logged.
    if (special_) return logs->PlayerLog().addSpSkillCount(slot, isSupporter);
    logs->PlayerLog().addAcSkillCount(slot, isSupporter);
    logs->PlayerLog().addAcSkillEquipmentId(slot, isSupporter, equipmentIdHash_);
}

void ActiveSkill::activatePassiveSkillCheck() {
    for (const auto& skill : passiveSkillList_) {
        // The time is handed over before the check, so that a passive skill that comes on now
        // already knows the length of this execution, buffs included.
        skill->setActiveSkillTime(EffectTime());
        skill->checkActivate(PassiveSkill::CheckTiming::Always, unit_);
    }
    // This keeps a later DelayPsvSkillExecute from running the checks again in the same execution.
    // EXIT of executeState() clears it.
    isExecDelayPassive_ = true;
}

void ActiveSkill::playBeginning() {
    if (unit_->MainCtrl() && unit_->MainCtrl()->CircleEff) unit_->MainCtrl()->CircleEff->anomalyStopEffect();
    if (!oneShotEffectId_.empty() && EffectManager::Instance())
        EffectManager::Instance()->playOneShot(oneShotEffectId_, unit_->transform(), {}, {}, engine::Vector3::one());
    if (!oneShotSeId_.empty()) Sound::Player::playSE(oneShotSeId_);
    if (auto* voices = UnitVoiceManager::Instance()) voices->useActiveSkill(int(ButtonType), unit_);
}

// --- what it does to her

void ActiveSkill::enableOptionAnimation(bool enable) {
    auto* figure = unit_ && unit_->AvatarCtrl() ? unit_->AvatarCtrl()->getProvider() : nullptr;
    // A repeated call does nothing, so endExecution() can ask for the end although the timed
    // signal has already brought it. The flag changes only when an animation was really started or
    // ended; without a figure or with another shot command it stays as it is.
    if (enable == isEnableOptionAnimation_ || !figure) return;
    if (shotCommand_ == ShotCommandType::Skill2)
        enable ? figure->legSkillStart(true, CROSS_FADE_ANIM_TIME) : figure->legSkillEnd(true, CROSS_FADE_ANIM_TIME);
    else if (shotCommand_ == ShotCommandType::Skill1)
        enable ? figure->armSkillStart(true, CROSS_FADE_ANIM_TIME) : figure->armSkillEnd(true, CROSS_FADE_ANIM_TIME);
    else
        return;
    isEnableOptionAnimation_ = enable;
}

void ActiveSkill::endLoopAnimation() {
    auto* figure = unit_ && unit_->AvatarCtrl() ? unit_->AvatarCtrl()->getProvider() : nullptr;
    // The choice goes by the button here, not by the shot command as in enableOptionAnimation().
    if (!figure || ButtonType == SkillType::Special) return;
    ButtonType == SkillType::Second ? figure->legSkillLoopEnd() : figure->armSkillLoopEnd();
}

// While she is held still, the others can't take her place.
void ActiveSkill::setPushReserve(bool enable) const {
    if (auto* display = BattleUI::BattleUICtrl::Instance(); display && unit_->isCurrentPlayer())
        display->UnitIcons()->setPushReserveEnable(enable);
}

// At the start of execution this switches on what holds and protects the unit, and at the end it
// takes back what still stands. A special skill leaves at once, so its flags stay false and
// updateExecute() sends no timed signals for them.
void ActiveSkill::setFreezeRegulation(bool isEnable) {
    UnitMainCtrl* main = unit_ ? unit_->MainCtrl() : nullptr;
    if (special_ || !main || !unit_->AvatarCtrl()) return;
    if (FreezeTime() > 0) {
        if (isEnable) {
            main->requestFreeze(FreezeTime(), true);
            setPushReserve(false);
        } else {
            // If the freeze has run out by itself, EndFreezeTime has cleared the flag. Resetting
            // regardless could cut short a freeze that something else has asked for since.
            if (isFreezing_) {
                main->resetFreeze();
                setPushReserve(true);
            }
            // The lengthened time counts for one execution; the next begins with freezeTime_ alone
            // unless setFreezeTime() is called again.
            detailEffectFreezeTime_ = 0;
        }
        isFreezing_ = isEnable;
    }
    if (invincibleTime_ > 0) {
        // One true has to be met by exactly one false. When EndInvincibleTime has already given
        // it, isInvincible_ is false and none is given here.
        if (isEnable || isInvincible_) main->setEnableInvincibleCount(isEnable, true);
        isInvincible_ = isEnable;
    }
    if (isEnable && !enterMotionId_.empty())
        unit_->AvatarCtrl()->requestAnim({.id = enterMotionId_, .fadeTime = 0.2f, .isSkill = true});
    if (animationLoopTime_ != 0) {
        if (!isEnable && isLoopAnimation_) endLoopAnimation();
        isLoopAnimation_ = isEnable;
    }
}

bool ActiveSkill::setFreezeTime(float time) {
    // Only the skill's own time is compared, so the last accepted value counts and not the
    // longest. With 2 of its own, 1.5 is refused, and 3 followed by 2.5 leaves 2.5.
    if (time < freezeTime_ || !unit_ || !unit_->MainCtrl()) return false;
    detailEffectFreezeTime_ = time;
    return true;
}

void ActiveSkill::updateNodeEffectVisible() {
    if (currentState_ != State::Execute) return;
    const engine::Object* figure = unit_ && unit_->AvatarCtrl() ? unit_->AvatarCtrl()->getAvatarObj() : nullptr;
    // A missing figure doesn't count as hidden; then the effect's own place in the scene decides
    // alone.
    const bool isHidden = figure && !figure->isActive();
    for (const auto& effect : nodeEffects_)
        isHidden || !effect->ActiveHierarchy() ? effect->stopLoopEffect() : effect->playLoopEffect();
}

// Copies of her on other devices lower their shields, too.
void ActiveSkill::syncShieldBreak() {
    if (!shield_ || !unit_ || !Synchronizer2::Instance()) return;
    const auto& nobody = UnitSkillCtrl::emptySyncObjIdTargets();
    // The message goes out without target units. The skill is named by the number of its button,
    // written as text in param, and the flags mark it as the end of an active skill.
    unit_->SkillCtrl()->sendPassiveSkill({.uid = unit_->objId,
                                          .targetId0 = nobody[0],
                                          .targetId1 = nobody[1],
                                          .targetId2 = nobody[2],
                                          .targetId3 = nobody[3],
                                          .param = std::to_string(int(ButtonType)),
                                          .effTime = 0,
                                          .info = SkillInfoTypes::IsActiveSkill | SkillInfoTypes::End,
                                          .target = SkillTargetFlags::Self});
}

// --- how long it lasts

float ActiveSkill::EffectTimeNormalizedRatio() const {
    // With an effect time of 8 and time_ at 2 this gives 0.75, from which EffectRestTime() gets 6.
    // From 8 on it gives 0, as it does outside of execution, and the test for zero also prevents a
    // division by it.
    if (EffectTime() <= 0 || currentState_ != State::Execute) return 0;
    return 1 - std::clamp(time_ / EffectTime(), 0.f, 1.f);
}

float ActiveSkill::EffectRestTime() const {
    const float ratio = EffectTimeNormalizedRatio();
    return ratio > 0 ? ratio * EffectTime() : 0;
}

// --- the states

int ActiveSkill::onAnyState(int signal) {
    // The states call this after their own handling, so during EXECUTE the machine may already
    // have moved on when these common steps run.
    if (signal == Signals::RetryResetSkill) {
        specialSkillPointChecker_.onRetryReset();
        usageActiveSkillChecker_.onRetryReset();
    }
    if (signal != Signal::EXECUTE) return 0;
    IsChangeState = false;
    // This happens in each state, not just in execution, so passive skills can also end while the
    // skill is waiting or charging. IsChangeState is gathered anew each time and holds for one
    // update.
    for (const auto& skill : passiveSkillList_) {
        skill->updateDeactivate(unit_);
        IsChangeState |= skill->IsChangeState;
    }
    for (const auto& effect : nodeEffects_) effect->update();
    // The fraction is cut off, so 45.9 percent counts as 45.
    if (special_) specialSkillPointChecker_.update(int(SkillPointNormalizedRatio() * 100), false);
    usageActiveSkillChecker_.update(activateCount_, false);
    return 0;
}

int ActiveSkill::initState(int signal) {
    if (signal == Signals::FirstStateCool) go<&ActiveSkill::coolState>();
    if (signal == Signals::FirstStateWait) go<&ActiveSkill::waitState>();
    return onAnyState(signal);
}

int ActiveSkill::waitState(int signal) {
    if (signal == Signal::ENTER) currentState_ = State::Wait;
    if (signal == Signals::ActivateSkill) go<&ActiveSkill::executeState>();
    // After a retry a special skill has to charge, while one of the other kind may stay ready.
    if (signal == Signals::RetryResetSkill && special_) go<&ActiveSkill::coolState>();
    return onAnyState(signal);
}

int ActiveSkill::executeState(int signal) {
    UnitSkillCtrl* skills = unit_ ? unit_->SkillCtrl() : nullptr;
    switch (signal) {
    case Signal::ENTER:
        currentState_ = State::Execute;
        if (unit_->ActionCtrl()) unit_->ActionCtrl()->reset(false);
        setFreezeRegulation(true);
        for (const auto& effect : nodeEffects_) effect->play();
        break;
    case Signal::EXECUTE: updateExecute(); break;
    // Each way out of execution passes here, so what ENTER switched on is taken back in this place
    // and not in endExecution().
    case Signal::EXIT:
        for (const auto& effect : nodeEffects_) effect->stopWithPlayOutEffect();
        setFreezeRegulation(false);
        isExecDelayPassive_ = false;
        ++activateCountAfter_;
        break;
    case Signals::DeactivateSkill: endExecution(); break;
    // The callback comes before endExecution(), so that listeners still find the time and the
    // shield as they were. DeactivateSkill ends the skill without telling them, and AbortSkill
    // tells them with true as the last argument.
    case Signals::NormalDeactivateSkill:
        if (skills) skills->activeSkillTriggerCallback(*this, false, false);
        endExecution();
        break;
    case Signals::AbortSkill:
        if (skills) skills->activeSkillTriggerCallback(*this, false, true);
        endExecution();
        break;
    case Signals::ImmediateTermination:
        // Setting the time to its end leaves the ending to updateExecute(), which still waits for
        // a running attack that holds the skill.
        if (EffectTime() != -1)
            time_ = EffectTime(); // ends with the next update
        else
            state_.call(Signals::NormalDeactivateSkill);
        break;
    case Signals::UnusableSkill: go<&ActiveSkill::unusableState>(); break;
    case Signals::DelayPsvSkillExecute:
        if (!isExecDelayPassive_) activatePassiveSkillCheck();
        break;
    case Signals::EndFreezeTime:
        isFreezing_ = false;
        setPushReserve(true);
        break;
    case Signals::EndInvincibleTime:
        isInvincible_ = false;
        unit_->MainCtrl()->setEnableInvincibleCount(false, true);
        break;
    case Signals::EndLoopAnimationTime:
        isLoopAnimation_ = false;
        endLoopAnimation();
        break;
    case Signals::EndOptionAnimationTime: enableOptionAnimation(false); break;
    }
    return onAnyState(signal);
}

void ActiveSkill::updateExecute() {
    // The checks use the time reached by the last update, because time_ is raised at the end. A
    // skill of 5 seconds that gets to 5 in this update is over in the next one.
    if (isFreezing_ && time_ >= FreezeTime()) state_.call(Signals::EndFreezeTime);
    if (isInvincible_ && invincibleTime_ <= time_) state_.call(Signals::EndInvincibleTime);
    if (isLoopAnimation_ && animationLoopTime_ <= time_) state_.call(Signals::EndLoopAnimationTime);
    // This is sent on each update from 0.1 seconds before the end, for 5 seconds from 4.9 on.
    // enableOptionAnimation() ignores the repeats.
    if (EffectTime() != -1 && time_ >= EffectTime() - OPTION_ANIM_TIME) state_.call(Signals::EndOptionAnimationTime);
    const bool isOver = EffectTimeNormalizedRatio() <= 0 || (shield_ && shield_->IsBroken());
    // A broken shield or a spent effect time doesn't cut off an attack that holds the skill; the
    // test is repeated on each update until the attack is done.
    if (isOver && !isHeldByAttack()) state_.call(Signals::NormalDeactivateSkill);
    time_ += Common::AppTime::DeltaTime(); // also of the state that it has just gone to
}

// Series of attacks and shots of its own end when they are done.
bool ActiveSkill::isHeldByAttack() const {
    const PlayerActionCtrl* action = unit_ ? unit_->ActionCtrl() : nullptr;
    if (!action) return false;
    const ShotCtrl* shots = action->getShotCtrl();
    return action->isActionSpCombo() || action->isActionSpAltShot() ||
           (special_ && shots && shots->IsExecSpAltShot() && unit_->SkillCtrl()->IsExecSpSkill());
}

void ActiveSkill::endExecution() {
    time_ = 0;
    enableOptionAnimation(false);
    if (shield_) {
        shield_->breakShield();
        syncShieldBreak();
    }
    // activateCount_ already includes this use. With a limit of 3 the third use leads to
    // unusableState() and the first two to coolState(), where a limit of -1 leads each time.
    if (ActivateLimit() != -1 && activateCount_ >= ActivateLimit())
        state_.call(Signals::UnusableSkill);
    else
        go<&ActiveSkill::coolState>();
}

int ActiveSkill::coolState(int signal) {
    switch (signal) {
    case Signal::ENTER: currentState_ = State::Cool; break;
    case Signal::EXECUTE:
        // The cast to void is needed because both branches of the conditional must have the same
        // type and updateCoolTime() returns nothing.
        ChargeNormalizedRatio() >= 1 ? void(state_.call(Signals::EndCoolTime)) : updateCoolTime();
        break;
    case Signals::EndCoolTime:
        time_ = 0;
        if (shield_) shield_->repairShield();
        if (auto* voices = UnitVoiceManager::Instance(); voices && special_) voices->specialSkillChargeMax(unit_);
        go<&ActiveSkill::waitState>();
        break;
    case Signals::RecoverySkill: state_.call(Signals::EndCoolTime); break;
    case Signals::ActivateSkill:
        if (!isReceiver()) break; // there it may be charged already
        // The first call has to bring the machine to waitState() at once, and the second starts
        // the skill from there. If the change were put off, ActivateSkill would end up in this
        // case again.
        state_.call(Signals::EndCoolTime);
        state_.call(Signals::ActivateSkill);
        break;
    case Signals::RetryResetSkill:
        // A special skill stays here and has to go on charging; the others become ready straight
        // away.
        if (special_) break;
        time_ = 0;
        if (shield_) shield_->repairShield();
        go<&ActiveSkill::waitState>();
        break;
    }
    return onAnyState(signal);
}

int ActiveSkill::unusableState(int signal) {
    auto recover = [&] {
        if (shield_) shield_->repairShield();
        go<&ActiveSkill::waitState>();
    };
    switch (signal) {
    case Signal::ENTER: currentState_ = State::Disable; break;
    case Signals::RecoverySkill: recover(); break;
    case Signals::ActivateLimitChange:
        if (ReminingActivateCount() > 0) recover(); // another skill may have got its uses back
        break;
    case Signals::RetryResetSkill:
        // recover() runs for special skills, too, so that their shield is repaired before they go
        // on to charge.
        recover();
        if (special_) go<&ActiveSkill::coolState>();
        break;
    case Signals::ActivateSkill:
        if (!isReceiver()) break;
        // These are the same two steps as in coolState(): RecoverySkill leads to waitState(),
        // which then takes ActivateSkill.
        state_.call(Signals::RecoverySkill);
        state_.call(Signals::ActivateSkill);
        break;
    }
    return onAnyState(signal);
}

}
