#pragma once
#include "battle/shots/ShotDefine.h"
#include "engine/Routine.h"

// Bullets at what the unit aims at.
struct ShotStandard {
    static engine::Routine executeTrigger(ShotDefine::Trigger trigger);
    static void setupChargeEvent(const ShotDefine::Trigger& trigger);
};
