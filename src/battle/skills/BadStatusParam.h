#pragma once
#include "base/Hash.h"
#include "engine/Math.h"
#include <string>
#include <vector>

// A row of the table of ailments.
struct BadStatusParam {
    std::string id, statusId;
    int category = 0, type = 0, priority = 0;
    float time = 0;
    float decRatio = 0;          // of its threshold, by which its value ebbs away in a second
    float addThresholdRatio = 0; // by which the threshold grows each time
    bool tapRecover = false;
    float recoverTime = 0; // that each tap takes off
    bool blowOut = false;
    float damage = 0, damageRatio = 0, damageInterval = 0;
    std::string skillId, effectId, motionId;
    std::vector<base::Hash> iconIds;
    std::string seId;
};

// How the hit throws its target.
struct BadStatusExParam {
    float blowTime = 0, blowForce = 0;
    engine::Vector3 blowVector;
};
