/*
 * Sets the camera's vertical field of view from reference angles across and up, anew on each
 * update, so that a changed screen size is followed.
 */
#include "battle/cameras/CameraAspectFovScaler.h"
#include "base/EnumNames.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include <cmath>

ENUM_NAMES(CameraFovMatchMode, {"MatchWidthOrHeight", 0}, {"Expand", 1}, {"Shrink", 2})
COMPONENT(CameraAspectFovScaler)

void CameraAspectFovScaler::fields(engine::Fields& f) {
    f("screenMatchMode", screenMatchMode);
    f("refarenceFov", refarenceFov);
    f("matchWidthOrHeightRate", matchWidthOrHeightRate);
}

void CameraAspectFovScaler::created() {
    camera_ = get<engine::Camera>();
    calculate();
}

void CameraAspectFovScaler::calculate() {
    if (!camera_) return;
    constexpr float halfRadians = 0.017453292f * 0.5f;
    const engine::Vector2 screen = engine::Screen::size();
    // Both values are tangents of half the vertical angle; the one across is divided by the
    // screen's proportions. At 45 degrees and 1920x1080 they are 0.233 and 0.414: Expand gives
    // about 26 degrees, Shrink 45.
    const float width = std::tan(refarenceFov.x * halfRadians) * screen.y / screen.x;
    const float height = std::tan(refarenceFov.y * halfRadians);
    const float half = screenMatchMode == ScreenMatchMode::Shrink ? std::max(width, height)
                       : screenMatchMode == ScreenMatchMode::Expand
                           ? std::min(width, height)
                           : std::exp2(engine::lerp(std::log2(width), std::log2(height), matchWidthOrHeightRate));
    camera_->setFieldOfView(std::atan(half) * 57.29578f * 2);
}
