#pragma once
#include "battle/shots/ShotDefine.h"
#include "engine/Routine.h"

// The longer a charge is held, the more bullets.
struct ShotAddBullet {
    static engine::Routine executeTrigger(ShotDefine::Trigger trigger);
    static void setupChargeEvent(const ShotDefine::Trigger& trigger);
};
