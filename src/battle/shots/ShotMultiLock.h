#pragma once
#include "battle/control/UnitLockCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "engine/Routine.h"

// Bullets at several targets: those that she has collected while she charged, or those that are near.
struct ShotMultiLock {
    enum ExtraValue : int { EV_MAX_COUNT, EV_TARGET_RANGE, EV_TARGET_DELAY, EV_LOCKTYPE, EV_FLOOR_COUNT };

    static engine::Routine executeTrigger(ShotDefine::Trigger trigger, UnitLockCtrl::MultiTargets collected);
    static void setupChargeEvent(const ShotDefine::Trigger& trigger);
};
