/*
 * Shows an object for a set time after a delay, then turns it off. setup comes first, show starts
 * the clocks, and update moves them on by the time passed.
 */
#include "avatar/LiveCameraUIObject.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"

COMPONENT(LiveCameraUIObject)

void LiveCameraUIObject::fields(engine::Fields& f) { f("keyName_", keyName_); }

void LiveCameraUIObject::setup(engine::Transform* originParent) {
    originParent_ = originParent;
    object()->setActive(false);
    if (keyName_.empty()) keyName_ = object()->name();
    key_ = base::hashName(keyName_);
}

void LiveCameraUIObject::show(float delay, float time) {
    delay_ = std::max(0.f, delay);
    time_ = std::max(0.f, time);
    delayTimeCnt_ = timeCnt_ = 0;
}

void LiveCameraUIObject::update(float dt) {
    if (!IsRunning()) return;
    if (delayTimeCnt_ <= delay_) {
        delayTimeCnt_ += dt;
        if (delayTimeCnt_ < delay_) return;
        object()->setActive(true);
        // Puts the animator's pose in place without letting time pass.
        if (auto* animator = get<engine::Animator>()) animator->update(0);
        // What goes beyond the delay counts as time shown: with a delay of 0.5, a count of 0.6
        // leaves 0.1.
        dt = delayTimeCnt_ - delay_;
        delayTimeCnt_ = delay_ + 1; // over
    }
    timeCnt_ += dt;
    if (!IsRunning()) object()->setActive(false);
}

void LiveCameraUIObject::end() {
    if (!originParent_) return engine::destroy(object());
    transform()->setParent(originParent_, false);
    object()->setActive(false);
    delay_ = time_ = delayTimeCnt_ = timeCnt_ = 0;
}
