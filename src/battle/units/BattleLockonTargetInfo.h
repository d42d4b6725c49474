#pragma once
#include "battle/units/TargetBase.h"

// Somebody who can be aimed at, as a search sees it.
struct BattleLockonTargetInfo {
    BattleLockonTargetInfo() = default;
    BattleLockonTargetInfo(TargetBase* target, float distanceSqr);
    static uint8_t getAttributeSecond(const UnitBase* unit);

    engine::Ref<TargetBase> target;
    float distanceSqr = 0;
    float hitPointRatio = 0;
    int weight = 0;
    uint8_t attr2nd = 255;
};
