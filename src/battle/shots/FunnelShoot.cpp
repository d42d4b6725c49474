/*
 * Fires one shot event, then holds until wait_ has passed and the event is over. With shots left
 * it goes back to Chase, otherwise to Exit.
 */
#include "battle/shots/FunnelShoot.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/units/TargetBase.h"

void FunnelShoot::setup(int type, const std::vector<float>& values) {
    type_ = type;
    wait_ = FunnelCtrl::getListValue(values, 0, 1);
    if (type != 1) return;
    lookAtLerp_ = FunnelCtrl::getListValue(values, 1, 0.05f);
    lookAtLerpMax_ = FunnelCtrl::getListValue(values, 2, 0.5f);
    lerpTime_ = FunnelCtrl::getListValue(values, 3, 2);
}

void FunnelShoot::execute() {
    const TargetBase* target = currentTarget();
    // The share of the turn grows from 0.05 to 0.5 by default, and is 0.275 at sec_ 1 of 2.
    if (type_ == 1 && target)
        turnTowards(*target, engine::lerp(lookAtLerp_, lookAtLerpMax_, sec_ < lerpTime_ ? sec_ / lerpTime_ : 1));
    if (!exit_) {
        // Without a target nothing is fired, but the wait still runs.
        toExit();
        if (target) ctrl_.executeShotEvent();
    } else if (updateTime() >= wait_ && !ctrl_.isExecuteShotEvent())
        ctrl_.transitState(ctrl_.hasShotsLeft() ? FunnelCtrl::State::Chase : FunnelCtrl::State::Exit, false);
}
