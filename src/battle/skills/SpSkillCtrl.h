#pragma once
#include "avatar/SpAttackEvent.h"
#include "engine/Math.h"
#include "engine/Ref.h"
#include <map>
#include <string>

class UnitBase;
class UnitSkillCtrl;
class UnitSpSkillCtrl;
enum class SpType : int;

// One form of a special attack: an animation takes the character over, and its events fire, sound, shine and give her
// back.
class SpSkillCtrl {
public:
    using EventType = SpAttackEvent::EventType;
    using SoundEventType = SpAttackEvent::SoundEventType;

    void setupSpEvent(UnitBase* unit, UnitSpSkillCtrl* owner, const std::string& skillId, SpType spType);
    SpType getSpType() const { return spType_; }

    void activeSpAttack();
    void abortSpAttack(bool force); // without force a melee attack goes on to its next shot event

    void requestSpEvent(EventType type);
    void requestSpSound(SoundEventType type, int number);
    void requestCreateEffect();

private:
    void takeOverFlags();
    void spEventControlleOff();
    void spEventControlleOn();
    void spEventShot(bool isSecond);
    void spLoopEnd();
    void endPerformance();
    void requestMusic(SoundEventType type, int number);
    UnitSkillCtrl& skills() const;

    engine::Ref<UnitBase> parentUnit_;
    UnitSpSkillCtrl* unitSpSkillCtrl_ = nullptr;
    std::string skillId_;
    SpType spType_{};
    std::vector<std::string> spSeList_, spVoiceList_, spMusicList_;
    std::map<int, int> seHandleList_; // of sounds that somebody may stop
    std::string spEffectId_, spEffectNode_;
    engine::Vector3 spEffectOffset_;
};
