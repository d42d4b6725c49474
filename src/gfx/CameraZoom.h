#pragma once
#include "engine/drawing/Camera.h"
#include <algorithm>
#include <cmath>

namespace Fx {

// Angles of view are told for 9:16. A taller screen shows as much from left to right, and more above and below: so much
// is added to the logarithm of half the angle's tangent.
inline float zoomShift(const engine::Camera& camera) { return std::log(std::max(1.f, 0.5625f / camera.aspect())); }

// The angle that was told.
inline float toldFieldOfView(const engine::Camera& camera) {
    constexpr float HalfDegree = 0.0087266463f;
    return std::atan(std::tan(camera.fieldOfView() * HalfDegree) * std::exp(-zoomShift(camera))) / HalfDegree;
}

}
