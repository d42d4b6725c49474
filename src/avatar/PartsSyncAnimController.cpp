/*
 * Passes each motion of the body on to the animators of a part. A request looks up the part's
 * state in syncData_, stores it in currentState_, and plays it unless it is playing already or the
 * part is inactive. Derived classes supply the table and call setupSyncData() once it is ready.
 */
#include "avatar/PartsSyncAnimController.h"
#include "core/animation/AnimatorExtension.h"
#include "engine/Object.h"
#include "engine/Transform.h"

namespace Common::Avatar {

using Controller = PartsSyncAnimController;

Controller::PartsSyncAnimController(Targets targets) : targetTranses_(std::move(targets)) {
    for (engine::Transform* target : targetTranses_)
        if (auto* animator = target ? target->get<engine::Animator>() : nullptr) targetAnims_.emplace_back(animator);
}

void Controller::setupSyncData() {
    syncData_ = getSyncDataCore();
    const auto found = syncData_.find("default");
    defaultState_ = found == syncData_.end() ? engine::NameId() : found->second;
}

Controller::SyncData Controller::convertHashMap(const StateNames& names) const {
    SyncData states;
    for (const auto& [avatarState, state] : names) {
        // Only the first animator is asked, and it speaks for all targets. Without one, names are
        // taken unchecked.
        const bool isThere =
            !state.empty() && (targetAnims_.empty() || !targetAnims_[0] || targetAnims_[0]->hasState(state, 0));
        states[avatarState] = isThere ? engine::NameId(state) : engine::NameId();
    }
    return states;
}

void Controller::request(const std::string& avatarState, float transDuration, float fixedTime) {
    requestBase(avatarState, transDuration, fixedTime);
}
void Controller::requestBase(const std::string& avatarState, float transDuration, float fixedTime) {
    requestSync(avatarState);
    playAnimation(currentState_, transDuration, fixedTime);
}
void Controller::requestSync(const std::string& avatarState) {
    const auto found = syncData_.find(avatarState);
    // Only an unlisted motion falls back to the default; a listed but empty state is kept and
    // plays nothing.
    currentState_ = found == syncData_.end() ? defaultState_ : found->second;
}

void Controller::playAnimation(engine::NameId state, float transDuration, float fixedTime) {
    // currentState_ is already updated here, so a motion requested while inactive is caught up by
    // setActive(true).
    if (!isActive_ || state == playingState_) return;
    playingState_ = state;
    if (!state) return;
    triggerAnimChange();
    for (engine::Animator* animator : targetAnims_)
        if (animator) Anim::AnimatorExtension::crossFadeInFixedTime(*animator, state, transDuration, 0, fixedTime);
}

void Controller::setActive(bool active) {
    for (engine::Transform* target : targetTranses_)
        if (target) target->object()->setActive(active);
    isActive_ = active;
    // Forgotten so that the same state starts again when the part returns.
    if (!active) playingState_ = {};
    playAnimation(currentState_, 0, 0);
}
void Controller::setAnimSpeed(float speed) {
    for (engine::Animator* animator : targetAnims_)
        if (animator) animator->speed = speed;
}

}
