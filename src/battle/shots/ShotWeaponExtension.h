#pragma once
#include "battle/shots/ShotDefine.h"

// What the tables say about some weapons beyond their shots.
struct ShotWeaponExtension {
    static std::shared_ptr<const ShotWeaponExtension> loadExtenstionParams(const std::string& shotId); // null: nothing

    std::string id;
    uint8_t usage = 0, comboType = 0;
    ShotDefine::Range rhythmComboRange;
    float chargeReset = 0;             // seconds for which a complete charge is kept
    ShotDefine::Range chargeJustRange; // of these, 0 to 1
    uint8_t reloadType = 0;
    float energyMax = 0;
    engine::Vector2 recoverSec;
    float recoverDelay = 0;
};
