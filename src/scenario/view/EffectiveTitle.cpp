/*
 * Sends a caption in with one animator trigger and out with another, which comes from the timer
 * stream or, if that is cut short, from release.
 */
#include "scenario/view/EffectiveTitle.h"
#include "engine/animation/Animator.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

COMPONENT(EffectiveTitle)

void EffectiveTitle::fields(engine::Fields& f) {
    f("text_", text_);
    f("anim_", anim_, "In!; Out!");
}

engine::Stream<engine::Unit> EffectiveTitle::play(const std::string& message, float seconds) {
    text_->setText(message);
    anim_->setTrigger("In");
    isPlaying_ = true;
    return engine::timer(seconds)
        .asUnit()
        .doOnValue([this](engine::Unit) {
            anim_->setTrigger("Out");
            isPlaying_ = false;
        })
        .bindTo(*this);
}

void EffectiveTitle::release() {
    // Disposed first, so that the timer kept here cannot send a second Out after this one.
    AnimHandle.dispose();
    if (isPlaying_) anim_->setTrigger("Out");
}

}
