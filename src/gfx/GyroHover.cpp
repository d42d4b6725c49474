/*
 * Turns changes of the device's tilt into a point that swings around zero, and moves and turns
 * objects by it. The point lives in one shared core, which the first caller in a frame moves on;
 * the others only read it. Each transformer remembers its object's rest pose at the start and sets
 * the pose from there in each update, so offsets do not add up over the frames.
 */
#include "gfx/GyroHover.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/machine/Input.h"
#include "math/SmoothLinedSampler.h"
#include "math/Statics.h"

COMPONENT(Sub::Fx::GyroHoverTransformer)

namespace Sub::Fx {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

struct Core {
    static constexpr float HOVER_M = 10, SPRING_K = 5.5f, AIRFRI_HL = 0.2f, Farthest = 2;
    PMath::SmoothLinedSamplerVector3 aclNSampler{4};
    Vector2 pos, v;
    int64_t lastFrameCount = 0;

    void update(float dt) {
        const Vector3 before = aclNSampler.Average();
        aclNSampler.addSample(engine::Input::acceleration().normalized());
        pos += (aclNSampler.Average() - before).xy(); // by how the tilt changes, not by the tilt
        if (pos.length() > 0.001f) v -= pos * (SPRING_K / HOVER_M);
        v *= PMath::Statics::calcRateByHalfLife(AIRFRI_HL, dt);
        pos += v * dt;
        // The limit holds for each axis alone: with a sensitivity of 50 an object moves at most 2
        // * 50 = 100 to each side along an axis.
        pos = {std::clamp(pos.x, -Farthest, Farthest), std::clamp(pos.y, -Farthest, Farthest)};
    }
};
Core core_g;

}

void GyroHover::update() {
    // The exchange stores the present frame and gives back the one before. If both are equal,
    // another caller has already moved the point in this frame.
    if (std::exchange(core_g.lastFrameCount, engine::Time::frame()) != engine::Time::frame())
        core_g.update(Timer::Statics::fixedDeltaT(2, false));
}

Vector2 GyroHover::Pos() const { return core_g.pos; }

void GyroHoverTransformer::fields(engine::Fields& f) {
    f("usePosReaction_", usePosReaction_);
    f("posSensitivity_", posSensitivity_);
    f("useRotReaction_", useRotReaction_);
    f("rotSensitivity_", rotSensitivity_);
    f("additionalSpaceQua_", additionalSpaceQua_);
}

void GyroHoverTransformer::started() {
    defaultPos_ = transform()->localPosition();
    defaultRot_ = transform()->localRotation();
}

void GyroHoverTransformer::eachUpdate() {
    gyroSmoothHover_.update();
    const Vector3 at = gyroSmoothHover_.Pos();
    if (usePosReaction_)
        transform()->setLocalPosition(defaultPos_ + defaultRot_ * additionalSpaceQua_ * (at * posSensitivity_));
    if (useRotReaction_) {
        // The cross product stands at right angles to the drift and is as long as it, so its
        // length also gives the angle: a drift of 2 along one axis turns by 2 * 25 = 50 degrees.
        const Vector3 axis = additionalSpaceQua_ * cross(Vector3::forward(), at);
        transform()->setLocalRotation(defaultRot_ * Quaternion::about(axis, axis.length() * rotSensitivity_));
    }
}

}
