/*
 * Runs one pooled effect through its life: it is placed, started, stepped, then hidden and handed
 * back. A play is either held by the body itself through isHeld_, or tied to a subscription whose
 * disposal ends it; both finish in end(). A new play that the body holds first calls dropPlay(),
 * which marks the old one as dropped, so that its disposal can't hide or hand back the body. Time
 * passes only through update(), so a one-shot depends on its owner stepping the body.
 */
#include "gfx/effects/EffectBody.h"
#include "engine/drawing/Renderer.h"
#include "gfx/effects/OneShotEffectPlayer.h"

COMPONENT(Common::EffectBody)

namespace Common {

using engine::Observer;
using engine::Stream;
using engine::Subscription;
using engine::Unit;

void EffectBody::fields(engine::Fields& f) {
    f("oneShotEffectPlayer_", oneShotEffectPlayer_);
    f("lifeTime_", lifeTime_);
    f("isRotateZero_", isRotateZero_);
    f("isAnimatorUseAlpha_", isAnimatorUseAlpha_);
}

void EffectBody::created() {
    init_ = {transform()->localPosition(), transform()->localRotation(), transform()->localScale()};
    reset();
}

bool EffectBody::HasParticleSystem() const { return oneShotEffectPlayer_ && oneShotEffectPlayer_->HasParticleSystem(); }

bool EffectBody::IsAlive() const {
    return elapsedTime_ <= oneShotEffectPlayer_->LifeTime() && oneShotEffectPlayer_->IsPlaying();
}

// --- placed

engine::Vector3 EffectBody::followedPosition() const {
    // The parent's scale doesn't stretch the offset: a parent at (10, 0, 0), turned 90 degrees
    // about y, puts the offset (0, 0, 1) at (11, 0, 0) whatever its scale.
    return parent_->position() + parent_->rotation() * local_.position;
}

engine::Quaternion EffectBody::followedRotation() const {
    return isRotateZero_ ? engine::Quaternion() : parent_->rotation() * local_.rotation;
}

void EffectBody::updateCoord() {
    if (!parent_)
        return transform()->setLocal(local_.position, isRotateZero_ ? engine::Quaternion() : local_.rotation,
                                     local_.scale);
    transform()->setLocalScale(parent_->localScale() * local_.scale);
    transform()->setPlace(followedPosition(), followedRotation());
}

void EffectBody::update(float dt) {
    // Time counts in any case; without a parent, place and pause stay as they are.
    elapsedTime_ += dt;
    if (!parent_) return;
    if (parent_->object()->isActiveInHierarchy()) { // a fallen enemy's model is parked elsewhere
        transform()->setPlace(followedPosition(), followedRotation());
        transform()->setLocalScale(parent_->localScale() * local_.scale);
    }
    setPause(dt <= 0);
}

void EffectBody::setPause(bool isPause) {
    if (oneShotEffectPlayer_) oneShotEffectPlayer_->pause(isPause);
}

// --- played

// As its stream does, but without any: so bullets fly by the hundred.
void EffectBody::play() {
    dropPlay();
    object()->setActive(true);
    isReturnPoolStop_ = true;
    begin();
    // Set last, as dropPlay() clears it; stop() reads it to end a play that has no subscription.
    isHeld_ = true;
}

void EffectBody::playOneShot(float seconds) {
    dropPlay();
    playDisposable_ = playOneShotAsObservable(seconds).subscribe();
}

void EffectBody::playRenderer() {
    dropPlay();
    playDisposable_ = playRendererAsObservable().subscribe();
}

void EffectBody::dropPlay() {
    isHeld_ = false;
    if (isDropped_) *isDropped_ = true;
    // Named with its class, so that an override of stop() doesn't run here.
    EffectBody::stop();
}

void EffectBody::begin() {
    oneShotEffectPlayer_->play();
    elapsedTime_ = 0;
    updateCoord();
}

void EffectBody::end(Hides what, bool handsBack) {
    if (!release_) return;
    if (what == Hides::Object)
        object()->setActive(false);
    else
        showMeshes(false);
    oneShotEffectPlayer_->stop();
    // Comes last, so the taker gets a body that is already hidden and stopped.
    if (handsBack) release_(this);
}

Stream<Unit> EffectBody::untilDisposed(Hides what) {
    return Stream<Unit>::create([self = engine::Ref<EffectBody>(this), what](const Observer<Unit>&) {
        // Each subscribed play brings its own flag and shares it with its closure, so dropping one
        // play doesn't mark the next.
        const auto isDropped = std::make_shared<bool>(false);
        self->isDropped_ = isDropped;
        self->disposable_ = Subscription::onDispose([=] {
            if (self && !*isDropped) self->end(what, self->isReturnPoolStop_);
        });
        return self->disposable_;
    });
}

Stream<Unit> EffectBody::playAsObservable() {
    object()->setActive(true);
    isReturnPoolStop_ = true;
    // The play begins with this call, not when somebody subscribes.
    begin();
    return untilDisposed(Hides::Object);
}

Stream<Unit> EffectBody::playRendererAsObservable() {
    showMeshes(true);
    isReturnPoolStop_ = true;
    begin();
    return untilDisposed(Hides::Meshes);
}

Stream<Unit> EffectBody::playOneShotAsObservable(float seconds) {
    // A given time wins even when it is shorter. With 0, a player's 1.5 s and a lifeTime_ of 2 s
    // give 2 s.
    const float life = seconds != 0 ? seconds : std::max(oneShotEffectPlayer_->LifeTime(), lifeTime_);
    object()->setActive(true);
    begin();
    return Stream<Unit>::create([self = engine::Ref<EffectBody>(this), life](const Observer<Unit>& observer) {
        const auto isDropped = std::make_shared<bool>(false);
        self->isDropped_ = isDropped;
        const Subscription end = Subscription::onDispose([=] {
            if (self && !*isDropped) self->end(Hides::Object, true);
        });
        // Paused steps add nothing to elapsedTime_, so a pause prolongs the play. With a life of
        // 0.05 and steps of 0.02 it ends after the third, at 0.06.
        const Subscription ticks = engine::everyUpdate()
                                       .takeWhile([=](Unit) { return self && self->elapsedTime_ < life; })
                                       .subscribe({}, {}, [=] {
                                           // The value arrives while the effect still shows; by
                                           // completion it is hidden and handed back.
                                           observer.next({});
                                           end.dispose();
                                           observer.complete();
                                       });
        self->disposable_ = ticks;
        return Subscription::onDispose([=] {
            ticks.dispose();
            end.dispose();
        });
    });
}

// --- ended

void EffectBody::stop() {
    playDisposable_ = nullptr;
    // Emptied before it is disposed, so a stop() from within the release callback finds nothing
    // left to end.
    std::exchange(disposable_, {}).dispose();
    if (std::exchange(isHeld_, false)) end(Hides::Object, isReturnPoolStop_);
}

void EffectBody::nonReleaseStop() {
    isReturnPoolStop_ = false;
    stop();
}

void EffectBody::release() {
    // A running play hands the body back through its own end; calling release_ here as well would
    // return it twice.
    if (disposable_ || isHeld_) return stop();
    if (release_) release_(this);
}

void EffectBody::destroyed() {
    // Cleared first, or stop() would end the held play and hand a dying body back.
    isHeld_ = false;
    stop();
    playDisposable_.dispose();
}

// --- copies and meshes

EffectBody* EffectBody::cloneInstantiate() const {
    EffectBody* copy = engine::instantiate(this);
    copy->object()->setActive(true);
    copy->transform()->setParent(parent_, false);
    // The empty callback matters: without one, end() returns early and the copy would be neither
    // hidden nor stopped.
    copy->setup([](EffectBody*) {});
    // Copied this late because created() sets local_ back to init_.
    copy->local_ = local_;
    copy->object()->setActive(false);
    return copy;
}

void EffectBody::initRenderer() {
    object()->setActive(true);
    showMeshes(false);
}

void EffectBody::showMeshes(bool isShown) {
    for (auto* mesh : object()->getAllInChildren<engine::MeshRenderer>()) mesh->setEnabled(isShown);
}

}
