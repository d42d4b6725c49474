/*
 * Sets triggers on animators, by touch or by a key. A touch sets the trigger and locks the object,
 * and the update unlocks it when the animator has left its loop state and run through it again.
 * The manager instead goes through its own accessors and those added under a handle, and sets the
 * trigger on each animator whose key matches.
 */
#include "screens/home/scene/AnimTrigger.h"
#include "engine/animation/Animator.h"

namespace Scenario::Home {

COMPONENT(TouchAnimTrigger)
COMPONENT(AnimTrigger::Accessor)
COMPONENT(AnimTrigger::Manager)

// --- touched

void TouchAnimTrigger::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("triggerName_", triggerName_);
    f("loopStateName_", loopStateName_);
}

void TouchAnimTrigger::play() {
    if (!anim_ || triggerName_.empty() || loopStateName_.empty() || isPlay_) return;
    isPlay_ = true;
    isTrans_ = false;
    anim_->setTrigger(triggerName_);
    anim_->update(0); // it is taken at once
}

void TouchAnimTrigger::eachUpdate() {
    if (!isPlay_ || !anim_) return;
    const engine::StateInfo now = anim_->current();
    const bool isLoop = now.name == engine::NameId(loopStateName_);
    // The animator may still stand in the loop from before the touch, say at time 3.2. Without
    // having seen it leave, the test below would unlock at once.
    if (!isLoop) isTrans_ = true;
    if (isTrans_ && isLoop && now.time >= 0.999) isPlay_ = isTrans_ = false;
}

// --- told by scripts

namespace AnimTrigger {

void Accessor::fields(engine::Fields& f) { f("animList_", animList_); }
void Accessor::Info::fields(engine::Fields& f) {
    f("anim", anim);
    f("key", key);
}

void Manager::fields(engine::Fields& f) { f("accessor_", accessor_); }

void Manager::add(base::Hash handle, Accessor* accessor) {
    // Whoever has no accessor to give may pass null, and no entry is made.
    if (accessor) additional_.set(handle, accessor);
}

void Manager::setTrigger(const std::string& key, const std::string& trigger) {
    // A copy, so that the added ones don't pile up in the manager's own list with each call.
    auto all = accessor_;
    for (auto& [handle, accessor] : additional_) all.push_back(accessor);
    for (const auto& accessor : all)
        if (accessor)
            for (const Accessor::Info& each : accessor->AnimList())
                if (each.key == key && each.anim) each.anim->setTrigger(trigger);
}

}

}
