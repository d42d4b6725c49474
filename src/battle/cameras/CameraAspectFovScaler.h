#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Camera;
}

enum class CameraFovMatchMode : int { MatchWidthOrHeight, Expand, Shrink };

// Keeps what a camera frames, whatever the screen's proportions.
class CameraAspectFovScaler : public ComponentEx {
public:
    using ScreenMatchMode = CameraFovMatchMode;

    void calculate();

    void created() override;
    void eachUpdate() override { calculate(); }
    void fields(engine::Fields& f) override;

private:
    ScreenMatchMode screenMatchMode = ScreenMatchMode::MatchWidthOrHeight;
    engine::Vector2 refarenceFov{45, 45}; // across and up
    float matchWidthOrHeightRate = 1;     // 0 keeps the width, 1 the height
    engine::Ref<engine::Camera> camera_;
};
