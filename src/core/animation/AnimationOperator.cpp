/*
 * Starts a state on one animator together with the particle systems below the object, then waits
 * for the end to call back. `collectAnimation` gathers animators and particles once, on creation
 * or at the latest in `playState`. `setCallback` chooses how the end is seen, by state events or
 * by the polling `checkUpdate`, and keeps that wait in `handle_`, where a new wait replaces the
 * old one. Time reaches the animators through `update`, which lends them a speed for the length of
 * its call.
 */
#include "core/animation/AnimationOperator.h"
#include "core/animation/AnimatorExtension.h"
#include "core/containers/NodesPosHolder.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "engine/animation/StateEvents.h"
#include "engine/drawing/ParticleSystem.h"

COMPONENT(Anim::AnimationOperator)

namespace Anim {
namespace {

constexpr int animationCount = 10;

}

void AnimationOperator::collectAnimation() {
    // Comes on creation and with every `playState`; a second pass would list the animators twice
    // and set the speed back to 1.
    if (isSetup_) return;
    isSetup_ = true;
    animationSpeed_ = 1;
    if (!animation_) animation_ = findAnimationObject();
    if (!nodesPosHolder_) nodesPosHolder_ = get<Container::NodesPosHolder>();
    for (engine::Animator* animator : object()->getAllInChildren<engine::Animator>()) {
        animatorList_.emplace_back(animator);
        animator->setEnabled(true);
        animator->speed = 0;
        animator->unscaledTime = false;
        animator->setEnabled(false);
    }
    getParticleLifeTime();
}

engine::Animator* AnimationOperator::findAnimationObject() const { return get<engine::Animator>(); }

float AnimationOperator::getParticleLifeTime() {
    particleSystemAry_.clear();
    // Starts from 0 so that a system that is gone no longer counts. Systems of 1.5 and 4 seconds
    // give 4; none at all gives 0.
    particleLifeTime_ = 0;
    for (engine::ParticleSystem* particles : object()->getAllInChildren<engine::ParticleSystem>(true)) {
        particleSystemAry_.emplace_back(particles);
        particleLifeTime_ = std::max(particleLifeTime_, particles->duration());
    }
    return particleLifeTime_;
}

void AnimationOperator::playParticle() {
    for (auto& particles : particleSystemAry_) {
        if (!particles) continue;
        // Stopped and cleared first, so that a repeat doesn't begin among the particles of the
        // last play.
        particles->stop(false);
        particles->clear(false);
        particles->play(false);
    }
}

bool AnimationOperator::play(int id, int layerIndex, Callback callback) {
    // An id outside 0 to 9 is refused before anything changes: its callback is dropped and an
    // earlier one goes on waiting.
    if (id < 0 || id >= animationCount) return false;
    animationId_ = id;
    return playState(std::to_string(id), layerIndex, std::move(callback));
}

bool AnimationOperator::playState(engine::NameId state, int layerIndex, Callback callback) {
    if (!animation_) return false;
    animation_->setEnabled(true);
    // If this is the first pass, it switches the listed animators off again;
    // `AnimatorExtension::play` below enables the one that is needed.
    collectAnimation();
    bool found = animation_->hasState(state, layerIndex);
    if (found) {
        AnimatorExtension::play(*animation_, state, layerIndex, 0);
        playParticle();
    }
    setCallback(std::move(callback));
    return found;
}

void AnimationOperator::setCallback(Callback callback) {
    if (!callback || !animation_) return;
    handle_ = nullptr;
    engine::Stream<engine::Unit> over;
    if (engine::StateEvents* events = animation_->stateEvents()) {
        // With state events the end is the entry into a state named "end", not the end of the
        // played state itself.
        over = events->entry.stream()
                   .where([](const engine::StateEvent& event) { return event.state.is("end"); })
                   .asUnit();
    } else {
        over = engine::Stream<engine::Unit>::fromRoutine(
            [this](auto observer, auto cancel) { return checkUpdate(observer, cancel); });
    }
    handle_ = over.bindTo(*object()).subscribe([this, callback = std::move(callback)](engine::Unit) {
        // Off before the callback: the callback may play the next animation, which this would
        // otherwise switch off again.
        if (animation_) animation_->setEnabled(false);
        callback();
    });
}

// Where no state tells the end: the animation's own time, or that of the particles where it has none.
engine::Routine AnimationOperator::checkUpdate(engine::Observer<engine::Unit> over, engine::CancelFlag cancel) {
    engine::StateInfo state;
    // Goes on until the time reaches 1. A state of length 0 leaves the loop after one frame and
    // then waits for the particles, 4 seconds if the longest lasts 4.
    do {
        co_await engine::endOfFrame();
        if (cancel || !animation_) co_return;
        state = animation_->current(0);
    } while (state.time < 1 && state.length > 0);
    if (state.length == 0) co_await engine::seconds(particleLifeTime_);
    if (!cancel) over.yield({});
}

void AnimationOperator::update(float dt) {
    for (size_t i = 0; i < animatorList_.size(); ++i) { // a callback may come in here
        engine::Ref<engine::Animator> animator = animatorList_[i];
        if (!animator || !animator->object()->isActive()) continue;
        animator->speed = animationSpeed_;
        animator->update(dt);
        // Asked again, because a callback inside `update` may have destroyed the animator.
        if (animator) animator->speed = 0;
    }
}

void AnimationOperator::setTrigger(const std::string& name) {
    if (animation_ && !name.empty()) animation_->setTrigger(name);
}

float AnimationOperator::getLength() const {
    if (!animation_) return 99999;
    engine::StateInfo state = animation_->current(0);
    // After `play(3)` the path has to be "Base Layer.3". `playState` with a name doesn't touch
    // `animationId_`, so the last number still counts here.
    return state.fullPath == engine::NameId("Base Layer." + std::to_string(animationId_)) ? state.length : 99999;
}

engine::Vector3 AnimationOperator::getNodePosition(const std::string& name) const {
    if (nodesPosHolder_) return (*nodesPosHolder_)[name];
    engine::Vector3 position;
    object()->visit(false, [&](engine::Object& node) {
        if (node.name() != name) return false;
        position = node.transform()->position();
        return true;
    });
    return position;
}

bool AnimationOperator::tryGetNodePosition(const std::string& name, engine::Vector3& position) const {
    position = {};
    // Without a holder this fails, while `getNodePosition` goes on to search the nodes of the
    // object.
    return nodesPosHolder_ && nodesPosHolder_->tryGetValue(name, position);
}

bool AnimationOperator::IsRunning() const { return animation_ && animation_->isActiveAndEnabled(); }

void AnimationOperator::fields(engine::Fields& f) { f("animation_", animation_, "{0..9} > end"); }

}
