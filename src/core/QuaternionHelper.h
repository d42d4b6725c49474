#pragma once
#include "engine/Math.h"

namespace Sub {

class QuaternionHelper {
public:
    // A look along `forward`, as seen by something that is turned by `from` already; `offsetZ` rolls it, in degrees.
    static engine::Quaternion LookRotationFrom(engine::Quaternion from, engine::Vector3 forward,
                                               engine::Vector3 upwards = engine::Vector3::up(), float offsetZ = 0);
};

}
