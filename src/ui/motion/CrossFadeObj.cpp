/*
 * Fades an object in or out by the alpha of its canvas group, in equal steps over a fixed number
 * of updates. fade() sets the goal and the starting alpha, eachUpdate() counts down, and finish()
 * sets the exact end and decides whether the object takes hits.
 */
#include "ui/motion/CrossFadeObj.h"
#include "engine/widgets/Canvas.h"

namespace Common::UI {

COMPONENT(CrossFadeObj)

void CrossFadeObj::created() { group_ = object()->getOrAdd<engine::CanvasGroup>(); }

bool CrossFadeObj::IsActive() const { return group_->alpha() > 0.99f; }

void CrossFadeObj::finish() {
    framesLeft_ = 0;
    group_->setTakesHits(view_);
    group_->setAlpha(view_ ? 1 : 0);
}

void CrossFadeObj::fade(bool view, bool isImidiate) {
    const bool isThere = group_->alpha() == (view ? 1.f : 0.f);
    // The alpha can match the goal while a fade runs: fade(true) sets it to 0, so a fade(false)
    // right after must finish that fade, not return.
    if (isThere && !isImidiate && framesLeft_ == 0) return;
    view_ = view;
    if (isThere || isImidiate) return finish();
    framesLeft_ = FRAME_COUNT;
    group_->setTakesHits(false);
    group_->setAlpha(view ? 0 : 1);
}

void CrossFadeObj::eachUpdate() {
    if (framesLeft_ == 0) return;
    if (--framesLeft_ == 0) return finish();
    // With 10 frames the first update leaves 9, so an object that comes has an alpha of 0.1.
    const float gone = float(framesLeft_) / FRAME_COUNT;
    group_->setAlpha(view_ ? 1 - gone : gone);
}

}
