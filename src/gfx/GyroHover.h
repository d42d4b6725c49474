#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace Sub::Fx {

// A point that drifts when the device is tilted, and comes back. All who ask see the same one.
class GyroHover {
public:
    void update(); // once a frame, whoever asks first
    engine::Vector2 Pos() const;
};

// Lets its object drift and lean with it.
class GyroHoverTransformer : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    bool usePosReaction_ = true, useRotReaction_ = true;
    float posSensitivity_ = 50, rotSensitivity_ = 25; // degrees
    engine::Quaternion additionalSpaceQua_;
    GyroHover gyroSmoothHover_;
    engine::Vector3 defaultPos_;
    engine::Quaternion defaultRot_;
};

}
