/*
 * Builds a look rotation, rolls it if asked and makes it relative to `from`, so that `from *
 * result` is the look again.
 */
#include "core/QuaternionHelper.h"

namespace Sub {

engine::Quaternion QuaternionHelper::LookRotationFrom(engine::Quaternion from, engine::Vector3 forward,
                                                      engine::Vector3 upwards, float offsetZ) {
    engine::Quaternion look = engine::Quaternion::look(forward, upwards);
    if (offsetZ != 0) look = engine::Quaternion::euler(look.euler() + engine::Vector3(0, 0, offsetZ));
    return from.inverse() * look;
}

}
