/*
 * Passes handlers to the events of a special attack's model, and animation commands to its
 * animators. Each public method goes through eachEvent or eachAnimator, which skip null entries.
 * Handlers end up in the callbacks of each SpAttackEvent, which calls them when a clip does.
 */
#include "avatar/SpAttackBody.h"
#include "core/Diagnostics.h"
#include "engine/animation/Animator.h"

COMPONENT(Common::SpAttackBody)

namespace Common {

void SpAttackBody::fields(engine::Fields& f) {
    f("spAttackEvents_", spAttackEvents_);
    f("animators_", animators_);
}

// An empty list is reported, since no handler could then ever be called; an empty list of
// animators passes silently.
void SpAttackBody::eachEvent(auto&& action) {
    if (spAttackEvents_.empty()) return Diagnostics::Error::warn("spAttackEvents_ is null");
    for (const auto& event : spAttackEvents_)
        if (event) action(*event);
}
void SpAttackBody::eachAnimator(auto&& action) {
    for (const auto& animator : animators_)
        if (animator) action(*animator);
}

// Takes the handler by value, so each event gets a copy of its own. With isAdd false the earlier
// handlers are dropped, and an empty handler then leaves none.
static void install(auto& callback, auto handler, bool isAdd) {
    isAdd ? callback.add(std::move(handler)) : callback.set(std::move(handler));
}
void SpAttackBody::setSpAttackEventCallBack(SpAttackEvent::SpAttackEventCallback::Handler callBack, bool isAdd) {
    eachEvent([&](SpAttackEvent& event) { install(event.spAttackEventCallback, callBack, isAdd); });
}
void SpAttackBody::setSpAttackEventCallBack(SpAttackEvent::SpAttackSoundEventCallback::Handler callBack, bool isAdd) {
    eachEvent([&](SpAttackEvent& event) { install(event.spAttackSoundEventCallback, callBack, isAdd); });
}
void SpAttackBody::setSpEffectEventCallBack(SpAttackEvent::SpAttackEffectCallBack::Handler callBack, bool isAdd) {
    eachEvent([&](SpAttackEvent& event) { install(event.spEffectEventCallback, callBack, isAdd); });
}

void SpAttackBody::playAnim(const std::string& state) {
    eachAnimator([&](engine::Animator& animator) {
        // Animators may know different states: those without this one go on with what they play.
        // The others start it on layer 0 from time 0.
        if (animator.hasState(state, 0)) animator.playFixed(state, 0, 0);
    });
}
void SpAttackBody::setAnimTrigger(const std::string& triggerName) {
    eachAnimator([&](engine::Animator& animator) { animator.setTrigger(triggerName); });
}
void SpAttackBody::resetAnimTrigger(const std::string& triggerName) {
    eachAnimator([&](engine::Animator& animator) { animator.resetTrigger(triggerName); });
}
void SpAttackBody::setAnimSpeed(float speed) {
    // Replaces the speed rather than multiplying it, and it stays until the next call.
    eachAnimator([&](engine::Animator& animator) { animator.speed = speed; });
}

}
