/*
 * Takes a funnel away and ends it. Types 1 and 2 first move it and shrink it for time_, while
 * other types skip that. Both ways lead to callToExit, which plays the effect and sets the phase
 * to its last part, where execute fades it over wait_ and then calls exit on the controller.
 */
#include "battle/shots/FunnelExit.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

void FunnelExit::setup(int type, const std::vector<float>& values) {
    const bool isMoving = type == 1 || type == 2;
    type_ = type;
    // Types that don't move get no wait either, so they end without a fade.
    time_ = isMoving ? FunnelCtrl::getListValue(values, 0, 20) : 0;
    wait_ = isMoving ? FunnelCtrl::getListValue(values, 1, 0.25f) : 0;
    speed_ = FunnelCtrl::getListValue(values, 2, 0.05f);
    anchor_ = int(FunnelCtrl::getListValue(values, 3, 0));
}

void FunnelExit::enter() {
    FunnelBase::enter();
    srcScale_ = place().localScale();
}

void FunnelExit::execute() {
    if (exit_) {
        if (wait_ > 0) ctrl_.fade(1 - sec_ / wait_);
        if (updateTime() >= wait_) ctrl_.exit();
        return;
    }
    if (type_ == 1) return flyAway();
    if (type_ == 2) return flyHome();
    callToExit();
}

void FunnelExit::callToExit() {
    ctrl_.playExitEffect();
    toExit();
}

void FunnelExit::flyAway() {
    const Vector3 position = place().position();
    // Where the anchor is missing, from stays at the funnel's own position and there is no way to
    // fly.
    Vector3 from = position;
    if (anchor_ == 0 && ctrl_.FunnelUnit()->LockCtrl()) from = ctrl_.FunnelUnit()->LockCtrl()->getLastTargetPosition();
    if (anchor_ == 1 && ctrl_.CurrentUnit()) from = ctrl_.CurrentUnit()->transform()->position();
    if (anchor_ == 2) from = ctrl_.getStartPosition();
    updateTime();
    place().setPosition(position + (position - from).normalized() * (speed_ * Common::AppTime::DeltaRatio()));
    updateExitScale();
    if (sec_ >= time_) callToExit();
}

void FunnelExit::flyHome() {
    updateTime();
    if (const Transform* node = ctrl_.getLaunch().node; node && time_ > 0) {
        const Vector3 position = place().position();
        // The step starts from the present position, not from the first one, so it speeds up: with
        // time_ 20, a quarter of the remaining way at sec_ 5, half at 10.
        place().setPosition(lerp(position, node->position(), sec_ / time_));
        place().lookAt(position); // its back to the node
    }
    updateExitScale();
    if (sec_ >= time_) callToExit();
}

void FunnelExit::updateExitScale() const {
    // Works from the scale saved in enter, so the steps don't multiply: at sec_ 5 of 20 it is 0.75
    // of that.
    if (time_ > 0) place().setLocalScale(srcScale_ * std::max(0.f, 1 - sec_ / time_));
}
