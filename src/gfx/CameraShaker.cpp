/*
 * Shakes a camera by forces that wait and then die away. ShakeForces adds up all running forces
 * into one offset per step. CameraShaker applies it in the late update, on unscaled time, by
 * shifting the viewport; CameraShaker2 applies it in the update, on scaled time and with random
 * strength, by moving its own transform. Both do nothing while no force is left.
 */
#include "gfx/CameraShaker.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include <cmath>

COMPONENT(Fx::CameraShaker)
COMPONENT(Fx::CameraShaker2)

namespace Fx {

using engine::Vector2;

void ShakeForces::add(Vector2 force, float waitTime, float keepTime, float fadeTime) {
    const bool isOddFrame = engine::Random::range(0, 2) == 1;
    // Forces beyond MAX_PARAM are dropped silently. The random flag decides to which side the
    // first push goes.
    if (params_.size() < MAX_PARAM) params_.push_back({force, waitTime, fadeTime, keepTime + fadeTime, isOddFrame});
}

void ShakeForces::clear() { params_.clear(); }

Vector2 ShakeForces::step(float dt, bool isRandom) {
    Vector2 sum;
    // Backwards, so that erasing an entry doesn't make the loop skip another.
    for (size_t i = params_.size(); i-- > 0;) {
        Param& param = params_[i];
        if (param.waitTime > 0) {
            param.waitTime = std::max(0.f, param.waitTime - dt);
            continue;
        }
        param.currentTime = std::max(0.f, param.currentTime - dt);
        // The push shrinks with the time left: an offset of 10 with 0.25 of 0.5 seconds left gives
        // 5. A time of 0 gives no push instead of a division by zero.
        Vector2 push = param.time > 0 ? param.offset * (param.currentTime / param.time) : Vector2();
        if (isRandom) {
            const float x = engine::Random::range(0.f, push.x);
            const float y = engine::Random::range(0.f, push.y);
            push = {x, y};
        }
        sum = sum + push * (param.isOddFrame ? 1.f : -1.f);
        // The side changes with every step, so the force trembles instead of drifting.
        param.isOddFrame = !param.isOddFrame;
        if (param.currentTime <= 0) params_.erase(params_.begin() + std::ptrdiff_t(i));
    }
    return sum;
}

void CameraShaker::fields(engine::Fields& f) { f("camera_", camera_); }

void CameraShaker::addForce(Vector2 force, float waitTime, float fadeTime) {
    forces_.add(force, waitTime, 0, fadeTime);
}

void CameraShaker::clear() {
    forces_.clear();
    shakeOffset_ = {};
}

void CameraShaker::started() {
    if (!camera_) camera_ = get<engine::Camera>();
    if (!camera_) camera_ = engine::Camera::main();
}

engine::Rect CameraShaker::moved(engine::Rect part, Vector2 way) {
    // The part grows on each side by the larger shift, so it still covers its old place and keeps
    // its proportions. A way of (0.1, 0) turns the full view into x 0, y -0.1 and a size of 1.2 by
    // 1.2.
    const float more = std::max(std::abs(way.x), std::abs(way.y));
    return {part.x + way.x - more * part.width, part.y + way.y - more * part.height, part.width * (1 + 2 * more),
            part.height * (1 + 2 * more)};
}

void CameraShaker::eachLateUpdate() {
    if (forces_.empty()) return;
    shakeOffset_ = forces_.step(engine::Time::unscaledDelta(), false);
    if (!camera_) return;
    const Vector2 screen = engine::Screen::size();
    // Offsets are in pixels, while the viewport counts in fractions of the screen.
    camera_->setViewport(moved({0, 0, 1, 1}, {shakeOffset_.x / screen.x, shakeOffset_.y / screen.y}));
}

void CameraShaker2::addForce(Vector2 force, float waitTime, float keepTime, float fadeTime) {
    forces_.add(force, waitTime, keepTime, fadeTime);
}

void CameraShaker2::clear() {
    forces_.clear();
    shakeOffset_ = {};
}

void CameraShaker2::eachUpdate() {
    if (forces_.empty()) return;
    shakeOffset_ = forces_.step(engine::Time::delta(), true);
    transform()->setLocalPosition({shakeOffset_.x, shakeOffset_.y, 0});
}

}
