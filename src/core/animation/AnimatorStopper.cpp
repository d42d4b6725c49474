/*
 * Watches the animator on its own object from `enabled` to `disabled` and switches it off once the
 * named state has been entered.
 */
#include "core/animation/AnimatorStopper.h"
#include "engine/Object.h"
#include "engine/animation/Animator.h"
#include "engine/animation/StateEvents.h"

COMPONENT(Anim::AnimatorStopper)

namespace Anim {

void AnimatorStopper::created() { animator_ = get<engine::Animator>(); }

void AnimatorStopper::enabled() {
    engine::StateEvents* events = animator_ ? animator_->stateEvents(stateName_) : nullptr;
    // Without events for this state nothing is watched, and the animator runs on.
    if (!events) return;
    handle_ = events->entry.stream()
                  .where([this](const engine::StateEvent& event) { return event.state.is(stateName_); })
                  .delayFrames(2, engine::Beat::FrameEnd)
                  .subscribe([this](const engine::StateEvent&) {
                      if (animator_) animator_->setEnabled(false);
                  });
}

void AnimatorStopper::fields(engine::Fields& f) { f("stateName_", stateName_); }

}
