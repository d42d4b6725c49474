#pragma once
#include "battle/shots/ShotDefine.h"
#include "engine/Routine.h"

// Fires as long as a complete charge is held.
struct ShotGatling {
    static engine::Routine executeCharge(ShotDefine::Trigger trigger);
    static void setupChargeEvent(const ShotDefine::Trigger& trigger);
};
