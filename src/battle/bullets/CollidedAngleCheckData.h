#pragma once
#include "engine/Math.h"

// What guards a unit on one side.
enum class CollidedCheckOriginType : int { None, Sheld, BadStatus_Blow, MoveCtrl_Step };

// A direction, in the unit's own frame, from which nothing can hit it.
class CollidedAngleCheckData {
public:
    using OriginType = CollidedCheckOriginType;

    CollidedAngleCheckData(float angle, OriginType origin, engine::Vector3 forward = {0, 0, 1}, bool isEnable = true)
        : AngleRange(angle),
          Origin(origin),
          LocalForwardVector(forward == engine::Vector3() ? engine::Vector3::forward() : forward),
          IsEnable(isEnable) {}
    bool checkInnerCollided(float angle) const { return AngleRange >= std::abs(angle); }

    float AngleRange;
    OriginType Origin;
    engine::Vector3 LocalForwardVector;
    bool IsEnable;
};
