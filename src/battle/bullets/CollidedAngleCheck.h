#pragma once
#include "battle/bullets/CollidedAngleCheckData.h"
#include <memory>
#include <vector>

// Whether a unit is guarded against what comes from a direction.
struct CollidedAngleCheck {
    using CheckData = CollidedAngleCheckData;
    static bool innerAngles(engine::Quaternion rotation, engine::Vector3 up, engine::Vector3 collidedVector,
                            const std::vector<std::shared_ptr<CheckData>>& checkTargets);
};
