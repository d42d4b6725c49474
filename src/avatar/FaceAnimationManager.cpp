/*
 * Decides when a face may blink by watching the animator for the end of a motion. Each play call
 * starts an observer for its layer, which waits until a single motion is left or a looping one has
 * gone round, and then asks for the wink. While an override is on, the base layer's request is
 * refused. BattleFaceObserver stands apart and keeps one of several face objects switched on.
 */
#include "avatar/FaceAnimationManager.h"
#include "avatar/MirelAvatar.h"
#include "core/ComponentEx.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/animation/StateEvents.h"
#include "tables/avatar/Mirel_State_ListTableAccessor.h"

namespace Common::Avatar {

FaceAnimationManager::FaceAnimationManager(MirelAvatar& avatar, engine::SkinnedMeshRenderer* face)
    : avatar_(avatar), wink_(face) {}

void FaceAnimationManager::clear() {
    isOverrideFaceAnimation_ = false;
    wink_.reset();
    baseParam_.clear();
    overrideParam_.clear();
}
void FaceAnimationManager::update() { wink_.update(); }

void FaceAnimationManager::playBase(const std::string& state, float delay) {
    // During an override the wink belongs to the expression, so a new body motion leaves it alone.
    if (!isOverrideFaceAnimation_) wink_.reset();
    baseParam_.clear();
    baseParam_.observe(state, delay);
}
void FaceAnimationManager::playFaceOverride(const std::string& state, float delay) {
    isOverrideFaceAnimation_ = true;
    wink_.reset();
    overrideParam_.clear();
    overrideParam_.observe(state, delay);
}
// Without an override this does nothing. Otherwise the base layer is watched as a loop, since ""
// counts as one, and blinking returns after its next round.
void FaceAnimationManager::disableFaceOverride(float delay) {
    if (!std::exchange(isOverrideFaceAnimation_, false)) return;
    overrideParam_.clear();
    wink_.reset();
    baseParam_.observe("", delay);
}
// The override's own observer may always start the wink, the base one only while no override is
// on.
void FaceAnimationManager::requestApplyAutoWink(const InMotionObserver& param) {
    if (!isOverrideFaceAnimation_ || param.observeLayerIndex_ != BASE_LAYER_INDEX) wink_.play();
}

// --- until a motion is over

void FaceAnimationManager::InMotionObserver::clear() {
    isInMotion_ = isDelaying_ = false;
    transitionDisposable_ = nullptr;
}

// The table decides where it knows the state; for others a "_loop" in the name does.
bool FaceAnimationManager::InMotionObserver::isLoopState(const std::string& state) {
    const auto states = Singleton<Mirel_State_ListTableAccessor>::Instance();
    if (state.empty()) return true;
    return states->containsKey(state) ? states->getLoopFlag(state) : state.find("_loop") != std::string::npos;
}

void FaceAnimationManager::InMotionObserver::observe(const std::string& state, float delay) {
    transitionDisposable_ = nullptr;
    isInMotion_ = !isLoopState(state);
    if (!parent_.avatar_.StateMachineTrigger()) return;
    if (delay > 0) {
        isDelaying_ = true;
        // The timer is kept apart from transitionDisposable_, so that the observe("", 0) below
        // replaces the subscription but leaves the timer running.
        delay_ = engine::timer(delay).subscribe([this](int64_t) { isDelaying_ = false; });
    }
    transitionDisposable_ = (isInMotion_ ? observeIn(state) : observeLoop())
                                .delayFrames(1)
                                .bindTo(parent_.avatar_)
                                .subscribe([this](const engine::Unit&) {
                                    if (isDelaying_)
                                        return observe("", 0); // the state that it was about isn't there yet
                                    isInMotion_ = false;
                                    parent_.requestApplyAutoWink(*this);
                                });
}

// It has been left, and another one entered.
engine::Stream<engine::Unit> FaceAnimationManager::InMotionObserver::observeIn(const std::string& state) const {
    const engine::StateEvents* events = parent_.avatar_.StateMachineTrigger();
    const auto tells = [layer = observeLayerIndex_, target = engine::NameId(state)](bool isSame) {
        return
            [=](const engine::StateEvent& event) { return event.layer == layer && event.state.is(target) == isSame; };
    };
    // Both have to happen on the layer, in either order: the entry of a state other than the
    // target, and the exit of the target.
    return engine::whenAll(events->entry.stream().first(tells(false)), events->exit.stream().first(tells(true)))
        .asUnit();
}

engine::Stream<engine::Unit> FaceAnimationManager::InMotionObserver::observeLoop() const {
    const auto loops = [avatar = engine::Ref<MirelAvatar>(&parent_.avatar_), layer = observeLayerIndex_] {
        engine::Animator* animator = avatar ? avatar->Anim() : nullptr;
        // The whole part of the time counts the rounds: begun at 2.7 the count is 2, and the wait
        // ends once the time reaches 3. Without an avatar or animator it stays 0.
        return animator ? int64_t(animator->current(layer).time) : 0;
    };
    return engine::Stream<engine::Unit>::defer([loops] {
        // The starting count is taken at the first update after subscribing, not when the stream
        // is made.
        return engine::everyUpdate().first([loops, first = std::optional<int64_t>()](const engine::Unit&) mutable {
            if (!first) first = loops();
            return loops() > *first;
        });
    });
}

// --- several faces

// Tells that its object is switched on.
class EnableNotice : public ComponentEx {
public:
    void enabled() override { told.next({}); }
    engine::Subject<engine::Unit> told;
};

// Faces are told apart by name, so a second object of the same name is ignored.
void BattleFaceObserver::addFaceObject(engine::Object* faceMesh) {
    if (!meshMap_.emplace(faceMesh->name(), faceMesh).second) return;
    observableList_.add(faceMesh->getOrAdd<EnableNotice>()->told.subscribe(
        [this, key = faceMesh->name()](const engine::Unit&) { faceChange(key); }));
}
void BattleFaceObserver::faceChange(const std::string& key) {
    // Goes through a copy, so that the map may change while faces are being switched off. With a,
    // b and c, switching b on turns a and c off.
    for (const auto& [name, face] : std::map(meshMap_))
        if (name != key && face) face->setActive(false);
}
void BattleFaceObserver::clear() {
    meshMap_.clear();
    observableList_.clear();
}

}

COMPONENT(Common::Avatar::EnableNotice)
