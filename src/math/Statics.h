#pragma once
#include "engine/Math.h"

namespace PMath {

// Numbers, angles in degrees unless the name says otherwise, rotations and colours.
class Statics {
public:
    static constexpr float NAPIER_E = 2.7182817f;
    static constexpr float ToDegrees = 57.29578f;

    static int32_t divSafe(int32_t a, int32_t b, int32_t ifZeroDivide = 0);
    static float divSafe(float a, float b, float ifZeroDivide = 0) { return b == 0 ? ifZeroDivide : a / b; }
    static double divSafe(double a, double b, double ifZeroDivide = 0) { return b == 0 ? ifZeroDivide : a / b; }

    // What is left after `Time` of a quantity that halves every `HalfLife`. All of it after no time, whatever the
    // half-life: a frame that takes none moves nothing.
    static float calcRateByHalfLife(float HalfLife, float Time);
    static double calcRateByHalfLife(double HalfLife, double Time);
    static float calcRateIntegralByHalfLife(float HalfLife, float Time); // of that, from 0 to `Time`
    static double calcRateIntegralByHalfLife(double HalfLife, double Time);

    // Into half a turn to either side. 180 becomes -180, and -180 becomes 180.
    static float normalizeRadian(float angle);
    static double normalizeRadian(double angle);
    static float normalizeDegree(float angle);
    static double normalizeDegree(double angle);

    // Round and round in [min, max); an empty range gives `min`. With fractions, what lies below by whole ranges gives
    // `max`.
    static int32_t wrap(int32_t x, int32_t min, int32_t max);
    static float wrap(float x, float min, float max);
    static double wrap(double x, double min, double max);

    template <typename T>
    static constexpr bool isIn(T value, T min, T max) {
        return min <= value && value < max;
    }

    static engine::Matrix4 Qua2Mat(engine::Quaternion q); // of any length
    static engine::Quaternion Mat2Qua(const engine::Matrix4& m);
    static engine::Vector4 rgb2hsv(engine::Colour colour); // hue, saturation, value, alpha: each 0 to 1
    static engine::Colour hsv2rgb(engine::Vector4 hsva);
};

class Vector2Helper {
public:
    static float manhattanDistance(engine::Vector2 a, engine::Vector2 b);
    static constexpr engine::Vector2 rotateLeft90(engine::Vector2 v) { return {-v.y, v.x}; }
    static constexpr engine::Vector2 rotateRight90(engine::Vector2 v) { return {v.y, -v.x}; }
    // From `forward` to `vec`, clockwise positive: -180 to below 180, or 0 to below 360.
    static float angleS180(engine::Vector2 forward, engine::Vector2 vec);
    static float angleU360(engine::Vector2 forward, engine::Vector2 vec);
};

}
