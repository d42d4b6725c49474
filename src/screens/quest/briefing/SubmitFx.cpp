/*
 * Plays one effect at a time: show() makes a body from the template, and the clip's end event
 * clears the handler's reference, reports completion and destroys the body.
 */
#include "screens/quest/briefing/SubmitFx.h"
#include "core/Diagnostics.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::SubmitFx {

COMPONENT(Body)
COMPONENT(Handler)

void Body::fields(engine::Fields& f) { f.operation<&Body::_AnimEv_EndFx>("_AnimEv_EndFx", this); }

void Body::_AnimEv_EndFx() {
    // Taken out before it is called, so a second end event reports nothing.
    if (const auto told = std::exchange(onComplete_, nullptr)) told();
    engine::destroy(object());
}

void Handler::fields(engine::Fields& f) { f("bodyPrefab_", bodyPrefab_); }

void Handler::show(std::function<void()> onComplete) {
    if (body_) Diagnostics::Error::stop("");
    body_ = engine::instantiate(bodyPrefab_.get(), transform());
    body_->object()->setActive(true);
    body_->setup([self = engine::Ref<Handler>(this), onComplete = std::move(onComplete)] {
        if (self) self->body_ = nullptr;
        onComplete();
    });
}

}
