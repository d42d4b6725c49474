/*
 * Couples a second effect to the body's own play. withTarget() starts the target at once, starts
 * the own play on subscription, and stops the target when the own play completes or the
 * subscription is disposed. A restart goes through dropPlay(), which ends the own play but lets
 * the target run on into its next play. setup() has to supply the target before these plays, as it
 * is used unchecked.
 */
#include "gfx/effects/EffectBodyBinder.h"

COMPONENT(Common::EffectBodyBinder)

namespace Common {

using engine::Observer;
using engine::Stream;
using engine::Subscription;
using engine::Unit;

void EffectBodyBinder::setup(EffectBody* target, Release release) {
    target_ = target;
    EffectBody::setup(std::move(release));
}

Stream<Unit> EffectBodyBinder::withTarget(std::function<Stream<Unit>()> ownPlay) {
    target_->play();
    return Stream<Unit>::create([self = engine::Ref<EffectBodyBinder>(this), target = target_,
                                 ownPlay = std::move(ownPlay)](const Observer<Unit>& observer) {
        const auto isDropped = std::make_shared<bool>(false);
        self->isDropped_ = isDropped;
        // The target's end hangs on a flag of its own, apart from the one in the base, so that
        // dropPlay() can suppress both.
        const Subscription endOfTarget = Subscription::onDispose([=] {
            if (target && !*isDropped) target->stop();
        });
        const Subscription own = ownPlay().subscribe([=](Unit) { observer.next({}); },
                                                     [=](std::exception_ptr error) { observer.fail(error); },
                                                     [=] {
                                                         // The target stops before the waiting side hears of
                                                         // completion.
                                                         endOfTarget.dispose();
                                                         observer.complete();
                                                     });
        self->disposable_ = own;
        return Subscription::onDispose([=] {
            own.dispose();
            endOfTarget.dispose();
        });
    });
}

void EffectBodyBinder::play() {
    // It plays through the stream and not through the base's held play, since the subscription
    // carries the target's end.
    dropPlay();
    playDisposable_ = playAsObservable().subscribe();
}

Stream<Unit> EffectBodyBinder::playAsObservable() {
    // The class name is needed: a virtual call would come back here and start the target again
    // without end.
    return withTarget([this] { return EffectBody::playAsObservable(); });
}

Stream<Unit> EffectBodyBinder::playOneShotAsObservable(float seconds) {
    return withTarget([=, this] { return EffectBody::playOneShotAsObservable(seconds); });
}

void EffectBodyBinder::dropPlay() {
    if (isDropped_) *isDropped_ = true; // the target is played anew right away
    std::exchange(disposable_, {});
    EffectBody::dropPlay();
}

void EffectBodyBinder::stop() {
    std::exchange(disposable_, {}).dispose();
    EffectBody::stop();
}

}
