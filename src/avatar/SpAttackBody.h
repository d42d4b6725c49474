/*
 * Declares the one place through which a special attack's model is driven, so that callers needn't
 * know how many events and animators it has.
 */
#pragma once
#include "avatar/SpAttackEvent.h"

namespace engine {
class Animator;
}

namespace Common {

// The model beside a character who performs a special attack: its animators, and what their clips call.
class SpAttackBody : public engine::Component {
public:
    // The type of the handler picks the overload: one that takes an EventType is for events, one
    // that takes a SoundEventType and a number is for sounds.
    void setSpAttackEventCallBack(SpAttackEvent::SpAttackEventCallback::Handler callBack, bool isAdd);
    void setSpAttackEventCallBack(SpAttackEvent::SpAttackSoundEventCallback::Handler callBack, bool isAdd);
    void setSpEffectEventCallBack(SpAttackEvent::SpAttackEffectCallBack::Handler callBack, bool isAdd);
    void playAnim(const std::string& state);
    void setAnimTrigger(const std::string& triggerName);
    void resetAnimTrigger(const std::string& triggerName);
    void setAnimSpeed(float speed);

    void fields(engine::Fields& f) override;

private:
    void eachEvent(auto&& action);
    void eachAnimator(auto&& action);

    std::vector<engine::Ref<SpAttackEvent>> spAttackEvents_;
    std::vector<engine::Ref<engine::Animator>> animators_;
};

}
