/*
 * Common showing and hiding for text views: both go through setShown, which drives the animation
 * and whether the canvas takes hits.
 */
#include "scenario/view/TextSystem.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Scenario::TextSystem {

void Base::fields(engine::Fields& f) {
    f("anim_", anim_, "In!; Out!");
    f("canvas_", canvas_);
    f("insideChecker_", insideChecker_);
    f("collider_", collider_);
}

void Base::show() { setShown(true); }
void Base::hide() { setShown(false); }

void Base::setShown(bool isShown) {
    // Repeated calls fire no second trigger; a hide before the first show does nothing either.
    if (std::exchange(isVisibled_, isShown) == isShown) return;
    if (anim_) anim_->setTrigger(isShown ? "In" : "Out");
    if (canvas_) canvas_->setTakesHits(isShown);
}

void Base::setInputEnabled(bool enabled) {
    if (collider_) collider_->setEnabled(enabled);
}

}
