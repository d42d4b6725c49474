/*
 * Draws a random tilt and roll at each enabling and turns the object by them. created() must have
 * run before, as it keeps the rotation to begin from.
 */
#include "gfx/RandomRotator.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include <cmath>

COMPONENT(Common::Fx::RandomRotator)

namespace Common::Fx {

using engine::Quaternion;
using engine::Random;

void RandomRotator::created() { srcRot_ = transform()->localRotation(); }

void RandomRotator::enabled() {
    constexpr float radians = 0.017453292f;
    const float around = Random::range(0.f, 6.2831855f);
    // For 30 degrees the number lies between 0.866 and 1; 0.933 gives a tilt of about 21 degrees.
    const float tilt = std::acos(Random::range(std::cos(cornAgl_ * radians), 1.f)); // even over the cone's cap
    const float roll = Random::range(-0.5f * rollAgl_, 0.5f * rollAgl_);
    const Quaternion turn = Quaternion::about({std::cos(around), std::sin(around), 0}, tilt / radians) *
                            Quaternion::about({0, 0, -1}, roll);
    const Quaternion from = memory1stRot_ ? srcRot_ : transform()->localRotation();
    // The turn is made around the z axis; srcDir_ and its inverse carry it over to the cone's own
    // direction.
    transform()->setLocalRotation(srcDir_ * turn * srcDir_.inverse() * from);
    if (playOnece_) setEnabled(false);
}

void RandomRotator::fields(engine::Fields& f) {
    f("srcDir_", srcDir_);
    f("cornAgl_", cornAgl_);
    f("rollAgl_", rollAgl_);
    f("playOnece_", playOnece_);
    f("memory1stRot_", memory1stRot_);
}

}
