/*
 * Plays one form of a special attack and turns the events of its clip into control, flashes,
 * shots, sounds and an effect. setupSpEvent must come first, for it sets the unit, the owner and
 * the lists that the rest reads. activeSpAttack then starts the clip with callbacks, through which
 * the clip drives requestSpEvent, requestSpSound and requestCreateEffect. spEventControlleOn
 * undoes what activeSpAttack and spEventControlleOff switched off, and abortSpAttack calls it when
 * the clip is cut short. The flags of the running attack lie in the unit's UnitSkillCtrl, where
 * UnitBadStatusCtrl reads them too.
 */
#include "battle/skills/SpSkillCtrl.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/SpAttackBody.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/UnitVoiceManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/shots/AttackBase.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/SpType.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/skills/SpskillanimeventdataTableAccessor.h"

using BattleUI::BattleUICtrl;
using Colour = UnitSkillCtrl::ColorType;

// Needs setupSpEvent to have run and the unit to have a SkillCtrl, as the pointer is followed
// unchecked.
UnitSkillCtrl& SpSkillCtrl::skills() const { return *parentUnit_->SkillCtrl(); }

void SpSkillCtrl::setupSpEvent(UnitBase* unit, UnitSpSkillCtrl* owner, const std::string& skillId, SpType spType) {
    parentUnit_ = unit;
    unitSpSkillCtrl_ = owner;
    skillId_ = skillId;
    spType_ = spType;
    const auto rows = Singleton<SpskillanimeventdataTableAccessor>::Instance();
    // An attack without a row has its unit, id and type by now, so it can still run; it just gets
    // no sounds or effect here.
    if (!rows->containsKey(skillId)) return;
    spSeList_ = rows->getSe(skillId).toArray();
    spVoiceList_ = rows->getVoice(skillId).toArray();
    spMusicList_ = rows->getMusic(skillId).toArray();
    spEffectId_ = rows->getEffectId(skillId);
    spEffectNode_ = rows->getNode(skillId);
    const auto offset = rows->getOffset(skillId);
    // Missing coordinates count as 0: an offset of only 1 and 2 becomes (1, 2, 0).
    auto at = [&](int i) { return i < offset.Count() ? offset[i] : 0; };
    spEffectOffset_ = {at(0), at(1), at(2)};
    if (spEffectId_.empty()) return;
    // Registered now because requestCreateEffect later asks the unit for this node by name.
    unit->registryNode(spEffectNode_);
    if (EffectManager::Instance()) EffectManager::Instance()->requestCreateEffectTemplate(spEffectId_, 8);
}

// --- begun and broken off

void SpSkillCtrl::takeOverFlags() {
    // None leaves both flags as the attack before set them. The other types write both, so a Short
    // attack after a Combo one also clears IsSpComboSkill.
    if (spType_ == SpType::None) return;
    skills().IsShortSpSkill = spType_ == SpType::Short;
    skills().IsSpComboSkill = spType_ == SpType::Combo;
}

// Only the events of the model give her back: without one she isn't taken over.
void SpSkillCtrl::activeSpAttack() {
    takeOverFlags();
    UnitAvatarCtrl* avatar = parentUnit_->AvatarCtrl();
    auto* figure = avatar ? avatar->getProvider() : nullptr;
    const engine::Object* object = avatar ? avatar->getAvatarObj() : nullptr;
    // Returning from here leaves IsExecSpSkill untouched: she keeps control, and a later abort has
    // no clip to stop.
    if (!figure || !object || !object->getInChildren<Common::SpAttackBody>(true)) {
        requestSpSound(SoundEventType::SeEvent, 0); // there are no clips that would call them
        return requestSpSound(SoundEventType::VoiceEvent, 0);
    }
    if (parentUnit_->ActionCtrl()) parentUnit_->ActionCtrl()->reset(false);
    avatar->EnableUpdate = false;
    // The callbacks hold the bare address of this object, so it must neither move nor be destroyed
    // while the clip can still call them.
    figure->startSpSkill(unitSpSkillCtrl_->getRegistId(skillId_),
                         {.event = [this](EventType type) { requestSpEvent(type); },
                          .sound = [this](SoundEventType type, int number) { requestSpSound(type, number); },
                          .effect = [this](EventType, int) { requestCreateEffect(); }});
    if (auto* cameras = BattleCameraSwitcher::Instance())
        if (auto* live = cameras->getLiveCameraManager()) live->registUIObject(figure->SpPictures());
    avatar->resetSkillAnimSetting();
    avatar->resetRequestAnim();
    skills().IsExecSpSkill(true);
    // A mark left over from an earlier attack would make the first shot event of this one end the
    // performance instead of firing.
    skills().IsSpSoftAbort = false;
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->EnableMove(false);
    if (parentUnit_->ActionCtrl()) parentUnit_->ActionCtrl()->EnableFire = false;
}

void SpSkillCtrl::abortSpAttack(bool force) {
    // spEventControlleOn clears this flag, so a second abort, or one after the clip gave control
    // back, skips to the flashes.
    if (skills().IsExecSpSkill()) {
        if (!force && skills().IsShortSpSkill) {
            // The clip plays on with its flashes; spEventShot finds the mark and ends the
            // performance instead of striking.
            skills().IsSpSoftAbort = true;
            return;
        }
        UnitAvatarCtrl* avatar = parentUnit_->AvatarCtrl();
        if (avatar && avatar->getProvider()) avatar->getProvider()->abortSpSkill();
        // The clip's own event won't come any more, so control is given back here, or she would
        // stay unable to move and fire.
        spEventControlleOn();
        skills().transAmEffectOff(); // the clip that would do it plays no more
        if (!unitSpSkillCtrl_->IsLeadingOn()) unitSpSkillCtrl_->requestSpStopMusicForce();
        if (avatar) avatar->setMoveMotion();
        if (BattleCameraCtrl* camera = BattleCameraCtrl::Instance()) {
            if (!camera->isEnabled()) camera->setEnabled(true);
            if (parentUnit_->isCurrentPlayer()) camera->resetTempLerpScale();
        }
        if (parentUnit_->isCurrentPlayer() && BattleCameraSwitcher::Instance())
            BattleCameraSwitcher::Instance()->forceEndLiveCamera();
    }
    // Done even when no attack is running, since the clip can give control back before its flashes
    // are off.
    skills().spModelFlashOff();
    skills().bodyModelFlashOff();
}

// --- events of the animation

void SpSkillCtrl::requestSpEvent(EventType type) {
    using enum SpAttackEvent::EventType;
    auto flash = [&](EventType first, auto turnOn) { // gold, blue, red, green, white
        // The events of one flash must stand together in EventType in the order of the colours, as
        // the distance from the gold one picks the colour: 0 is gold, 2 is red. Anything below 0
        // or above White returns false, so that the next flash, and at last the switch, gets its
        // turn.
        const int colour = int(type) - int(first);
        if (colour < 0 || colour > int(Colour::White)) return false;
        (skills().*turnOn)(UnitSkillCtrl::getFlashColor(Colour(colour)));
        return true;
    };
    if (flash(SpModelFlashOnGold, &UnitSkillCtrl::spModelFlashOn) ||
        flash(BodyModelFlashOnGold, &UnitSkillCtrl::bodyModelFlashOn) ||
        flash(TransAmEffectOnGold, &UnitSkillCtrl::transAmEffectOn))
        return;
    switch (type) {
    case ShotEvent: return spEventShot(false);
    case ShotEvent2: return spEventShot(true);
    case ControlleOn: return spEventControlleOn();
    case ControlleOff: return spEventControlleOff();
    case LoopEnd: return spLoopEnd();
    case SpModelFlashOn: return skills().spModelFlashOn(UnitSkillCtrl::getFlashColor(Colour::Gold));
    case SpModelFlashOff: return skills().spModelFlashOff();
    case BodyModelFlashOff: return skills().bodyModelFlashOff();
    case TransAmEffectOnParam: return skills().transAmEffectOnParam();
    case TransAmEffectOff: return skills().transAmEffectOff();
    case DelayedActivateSkill:
        if (auto* special = skills().getActiveSkill(BattleUI::SkillType::Special))
            special->callPassiveAnimationEventKey();
        return;
    case SpDeriveCheckStart: return unitSpSkillCtrl_->getSpDerivedCtrl().checkStart(parentUnit_);
    default: return;
    }
}

void SpSkillCtrl::spEventControlleOff() {
    // Set here as well as in activeSpAttack, so that a clip which gives control back and takes it
    // again counts as running once more.
    skills().IsExecSpSkill(true);
    // Camera and interface follow the player's own unit; the attack of another unit must leave
    // them alone.
    if (parentUnit_->isCurrentPlayer()) {
        if (BattleCameraSwitcher::Instance() && BattleCameraCtrl::Instance())
            BattleCameraSwitcher::Instance()->liveCameraOn(skillId_, BattleCameraCtrl::Instance()->getLookAtPosition());
        if (BattleUICtrl::Instance()) BattleUICtrl::Instance()->enableChangePlayer = false;
    }
    if (UnitMoveCtrl* move = parentUnit_->MoveCtrl()) {
        move->EnableMove(false);
        move->finishMove();
        move->resetEventMove();
    }
    if (parentUnit_->ActionCtrl()) parentUnit_->ActionCtrl()->EnableFire = false;
    if (parentUnit_->ChargeCtrl()) parentUnit_->ChargeCtrl()->EnableCharge(false);
    parentUnit_->setEnableBodyCollider(false);
    parentUnit_->EnableDamage(false);
}

void SpSkillCtrl::spEventControlleOn() {
    const bool isCurrent = parentUnit_->isCurrentPlayer();
    if (isCurrent && BattleUICtrl::Instance()) BattleUICtrl::Instance()->enableChangePlayer = true;
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->EnableMove(true);
    if (PlayerActionCtrl* action = parentUnit_->ActionCtrl()) {
        // Only Short attacks are started through spAttack, so only they can leave a melee attack
        // going here. It is reset so that it doesn't run on once she is free.
        action->EnableFire = true;
        AttackBase* attack = skills().IsShortSpSkill && action->getAttackCtrl()
                                 ? action->getAttackCtrl()->getAttackBase(AttackType::Sp)
                                 : nullptr;
        if (attack && attack->isAttack()) {
            if (isCurrent && BattleCameraCtrl::Instance()) BattleCameraCtrl::Instance()->resetTempLerpScale();
            attack->reset(false);
        }
    }
    if (parentUnit_->AvatarCtrl()) parentUnit_->AvatarCtrl()->EnableUpdate = true;
    if (parentUnit_->ChargeCtrl()) parentUnit_->ChargeCtrl()->EnableCharge(true);
    // The list must be emptied along with the sounds: emplace keeps an existing entry, so a number
    // left behind would shut out the handle of the next sound with that number.
    for (auto& [number, handle] : seHandleList_) parentUnit_->stopSE(handle);
    seHandleList_.clear();
    parentUnit_->EnableDamage(true);
    auto* cameras =
        BattleCameraSwitcher::Instance() ? BattleCameraSwitcher::Instance()->getLiveCameraManager() : nullptr;
    if (isCurrent && cameras) cameras->liveCameraManagerEnd();
    // While MainCtrl wants the collider off, it stays off although the attack is over; without a
    // MainCtrl it comes back at once.
    if (!parentUnit_->MainCtrl() || !parentUnit_->MainCtrl()->isDisableBodyCollider())
        parentUnit_->setEnableBodyCollider(true);
    // UnitBadStatusCtrl keeps ailment values below their threshold while this is set, so clearing
    // it lets ailments break out again.
    skills().IsExecSpSkill(false);
    unitSpSkillCtrl_->getSpDerivedCtrl().checkFinish(); // from now on taps are the player's
}

void SpSkillCtrl::endPerformance() {
    // The unit is checked because the callback given to spShot may arrive well after the event
    // that fired it.
    UnitAvatarCtrl* avatar = parentUnit_ ? parentUnit_->AvatarCtrl() : nullptr;
    if (avatar && avatar->getProvider()) avatar->getProvider()->endSpSkill();
}

void SpSkillCtrl::spEventShot(bool isSecond) {
    if (skills().IsSpSoftAbort) return endPerformance();
    PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    if (!action) return;
    if (skills().IsShortSpSkill && !isSecond) return action->spAttack(skillId_);
    // A Short attack comes here only with its second event and uses Special for it. The others use
    // Special for the first event and Special2 for the second.
    const auto command = isSecond && !skills().IsShortSpSkill ? ShotCommandType::Special2 : ShotCommandType::Special;
    const int commandId = unitSpSkillCtrl_->getSpShotCommandId(skillId_, command);
    // The second shot gets an empty callback: ending the performance hangs on the first alone, and
    // there only if it wasn't aborted.
    if (isSecond) return action->spShot(commandId, {});
    action->spShot(commandId, [this, unit = parentUnit_](bool abort) {
        if (!abort && unit) endPerformance();
    });
}

void SpSkillCtrl::spLoopEnd() {
    auto* cameras =
        BattleCameraSwitcher::Instance() ? BattleCameraSwitcher::Instance()->getLiveCameraManager() : nullptr;
    // The live camera shows the player's own attack, so the loop of another unit mustn't release
    // it.
    if (parentUnit_->isCurrentPlayer() && cameras) cameras->loopWaitEndRequest();
}

// --- its sounds and its effect

static const std::string* at(const std::vector<std::string>& list, int number) {
    // The number comes from the clip and may have no entry; null then lets the event pass. With
    // two entries 0 and 1 are valid, -1 and 2 are not.
    return number >= 0 && number < int(list.size()) ? &list[size_t(number)] : nullptr;
}

// Of two sounds with one number the first can be stopped.
void SpSkillCtrl::requestSpSound(SoundEventType type, int number) {
    switch (type) {
    case SoundEventType::SeEvent:
        if (const std::string* id = at(spSeList_, number))
            seHandleList_.emplace(number, parentUnit_->playSE(*id, false));
        break;
    case SoundEventType::VoiceEvent:
        if (const std::string* id = at(spVoiceList_, number); id && UnitVoiceManager::Instance())
            UnitVoiceManager::Instance()->playVoiceSPSkillEvent(parentUnit_, *id);
        break;
    case SoundEventType::SeStopEvent:
        // A sound that never began or was stopped before has no handle here, and the event does
        // nothing.
        if (const auto found = seHandleList_.find(number); found != seHandleList_.end()) {
            parentUnit_->stopSE(found->second);
            seHandleList_.erase(found);
        }
        break;
    default: requestMusic(type, number);
    }
}

void SpSkillCtrl::requestMusic(SoundEventType type, int number) {
    const std::string* entry = at(spMusicList_, number);
    BattleSoundPlayer* music = BattleSoundPlayer::Instance();
    const bool isSupporter = parentUnit_->MainCtrl() && parentUnit_->MainCtrl()->Supporter;
    // Music changes only for the player's own unit, and not for a supporter. The number must have
    // an entry even for a stop event, which is any type other than the two that play.
    if (isSupporter || !parentUnit_->isCurrentPlayer() || !entry || !music) return;
    const std::string id = *entry == "test_00" ? "bgm92" : *entry;
    const auto defines = Singleton<DefinesTableAccessor>::Instance();
    if (type == SoundEventType::MusicFixTimeEvent)
        music->changePlayBGMFixTime(id, nullptr, defines->spSkillMusicFadeDefaultTime);
    else if (type == SoundEventType::MusicEvent)
        music->changePlayBGM(id, nullptr);
    else
        music->changeStopBgm(defines->spSkillMusicFadeStopTime);
}

void SpSkillCtrl::requestCreateEffect() {
    // Without an id setupSpEvent registered no node and asked for no template, so there is nothing
    // to play.
    if (spEffectId_.empty() || !EffectManager::Instance()) return;
    EffectManager::Instance()->playOneShot(spEffectId_, parentUnit_->getCacheNode(spEffectNode_), spEffectOffset_, {},
                                           engine::Vector3::one());
}
