#pragma once
#include "engine/Curve.h"
#include "engine/Gradient.h"
#include "engine/Math.h"
#include <memory>

// How a streak behind a moving node looks.
struct WindTrailParam {
    engine::Colour color{0, 0, 0, 0};
    std::shared_ptr<engine::Gradient> colorGradient; // null: the usual one
    float time = 0;                                  // that a point of it lives
    float duration = 0;                              // that it follows
    float fadeTime = 0;
    float widthMultiplier = 0;
    engine::Curve widthCurve;
};
