/*
 * Stateless arithmetic: decay by half-life, wrapping of angles and numbers, conversion between
 * quaternions and matrices and between colour models, and signed angles in the plane. The float
 * and double overloads of decay and wrapping share the templates at the top.
 */
#include "math/Statics.h"
#include <cmath>
#include <limits>

namespace PMath {
namespace {

constexpr float ln2 = 0.6931472f, pi = 3.1415927f, twoPi = 6.2831855f;

// A time of 0 is tested first because with a half-life of 0 it would make 0 / 0. For a time above
// 0 that half-life gives 0.5 to the power of infinity, which is 0: nothing is left.
template <typename T>
T rate(T halfLife, T time) {
    return time == 0 ? 1 : std::pow(T(0.5), time / halfLife);
}

// The area under rate, which is e to the power of -k * time. For a half-life and a time of 1 it is
// 0.5 / 0.693, about 0.72; times a starting speed, that is the way covered.
template <typename T>
T rateIntegral(T halfLife, T time) {
    T k = static_cast<T>(ln2) / halfLife;
    return (1 - std::pow(static_cast<T>(Statics::NAPIER_E), -(k * time))) / k;
}

// fmod takes the sign of its first argument, so the two signs are treated apart to keep that
// positive: 190 gives 10 - 180 = -170, and -190 gives 180 - 10 = 170.
template <typename T>
T normalize(T angle, T half, T whole) {
    return angle >= 0 ? std::fmod(angle + half, whole) - half : half - std::fmod(half - angle, whole);
}

template <typename T>
T wrapFraction(T x, T min, T max) {
    if (min == max) return min;
    return x < min ? max - std::fmod(min - x, max - min) : std::fmod(x - min, max - min) + min;
}

}

int32_t Statics::divSafe(int32_t a, int32_t b, int32_t ifZeroDivide) {
    return b == 0 ? ifZeroDivide : b == -1 ? -a : a / b;
}

float Statics::calcRateByHalfLife(float HalfLife, float Time) { return rate(HalfLife, Time); }
double Statics::calcRateByHalfLife(double HalfLife, double Time) { return rate(HalfLife, Time); }
float Statics::calcRateIntegralByHalfLife(float HalfLife, float Time) { return rateIntegral(HalfLife, Time); }
double Statics::calcRateIntegralByHalfLife(double HalfLife, double Time) { return rateIntegral(HalfLife, Time); }

float Statics::normalizeRadian(float angle) { return normalize(angle, pi, twoPi); }
double Statics::normalizeRadian(double angle) { return normalize<double>(angle, pi, twoPi); }
float Statics::normalizeDegree(float angle) { return normalize(angle, 180.f, 360.f); }
double Statics::normalizeDegree(double angle) { return normalize(angle, 180., 360.); }

int32_t Statics::wrap(int32_t x, int32_t min, int32_t max) {
    // In 64 bits, as the width of the full int32_t range does not fit 32.
    int64_t width = static_cast<int64_t>(max) - min, from = static_cast<int64_t>(x) - min;
    if (width == 0) return min;
    // The shift by one below min keeps max out: in 0 to 5, -1 gives 4, -5 gives 0 and -6 gives 4
    // again.
    return static_cast<int32_t>(from < 0 ? max - 1 - (-from - 1) % width : min + from % width);
}
float Statics::wrap(float x, float min, float max) { return wrapFraction(x, min, max); }
double Statics::wrap(double x, double min, double max) { return wrapFraction(x, min, max); }

engine::Matrix4 Statics::Qua2Mat(engine::Quaternion q) {
    // Dividing by the squared length lets a quaternion of another length do without a square root;
    // a zero one gives not-a-number.
    float x = q.x, y = q.y, z = q.z, w = q.w, n = 1 / (w * w + z * z + x * x + y * y);
    engine::Matrix4 m;
    m(0, 0) = (w * w + x * x - y * y - z * z) * n;
    m(0, 1) = 2 * (x * y - z * w) * n;
    m(0, 2) = 2 * (x * z + y * w) * n;
    m(1, 0) = 2 * (x * y + z * w) * n;
    m(1, 1) = (w * w + y * y - x * x - z * z) * n;
    m(1, 2) = 2 * (y * z - x * w) * n;
    m(2, 0) = 2 * (x * z - y * w) * n;
    m(2, 1) = 2 * (y * z + x * w) * n;
    m(2, 2) = (w * w + z * z - x * x - y * y) * n;
    return m;
}

// Expects a rotation without scale. Each diagonal sum is then four times a squared component, so
// half its root is the size; rounding can push it just below 0, hence fmax. The signs are taken
// relative to w, which comes out as 0 or more.
engine::Quaternion Statics::Mat2Qua(const engine::Matrix4& m) {
    auto half = [](float square) { return std::sqrt(std::fmax(0.f, square)) / 2; };
    auto signedLike = [](float value, float sign) { return sign < 0 ? -value : value; };
    return {signedLike(half(1 + m(0, 0) - m(1, 1) - m(2, 2)), m(2, 1) - m(1, 2)),
            signedLike(half(1 - m(0, 0) + m(1, 1) - m(2, 2)), m(0, 2) - m(2, 0)),
            signedLike(half(1 - m(0, 0) - m(1, 1) + m(2, 2)), m(1, 0) - m(0, 1)),
            half(1 + m(0, 0) + m(1, 1) + m(2, 2))};
}

engine::Vector4 Statics::rgb2hsv(engine::Colour c) {
    constexpr float tiny = std::numeric_limits<float>::denorm_min(); // keeps the divisions finite
    engine::Vector4 p =
        c.g < c.b ? engine::Vector4{c.b, c.g, -1, 0.6666667f} : engine::Vector4{c.g, c.b, 0, -0.33333334f};
    // Now q.x is the largest channel and q.z the hue offset that goes with it. For red with more
    // blue than green the offset is -1, and fabs folds the result back: (1, 0, 0.5) gives |-1 +
    // 0.5 / 6|, about 0.917.
    engine::Vector4 q = c.r < p.x ? engine::Vector4{p.x, p.y, p.w, c.r} : engine::Vector4{c.r, p.y, p.z, p.x};
    float d = q.x - std::fmin(q.w, q.y);
    return {std::fabs(q.z + (q.w - q.y) / (6 * d + tiny)), d / (q.x + tiny), q.x, c.a};
}

engine::Colour Statics::hsv2rgb(engine::Vector4 hsva) {
    using engine::clamp01;
    // A hue of 1/3 gives h = 2, where green alone is full. wrap may return 1 for a negative whole
    // hue; h = 6 is the same red as 0.
    float h = wrap(hsva.x, 0.f, 1.f) * 6;
    auto channel = [&](float pure) { return clamp01(hsva.z * (hsva.y * (clamp01(pure) - 1) + 1)); };
    return {channel(std::fabs(h - 3) - 1), channel(2 - std::fabs(h - 2)), channel(2 - std::fabs(h - 4)), hsva.w};
}

float Vector2Helper::manhattanDistance(engine::Vector2 a, engine::Vector2 b) {
    return std::fabs(a.x - b.x) + std::fabs(a.y - b.y);
}

float Vector2Helper::angleS180(engine::Vector2 forward, engine::Vector2 vec) {
    float a = engine::angle(forward, vec);
    // Straight behind, the dot product is 0 and the result -180. The test for 0 avoids a negative
    // zero.
    return dot(rotateRight90(forward), vec) > 0 || a == 0 ? a : -a;
}

float Vector2Helper::angleU360(engine::Vector2 forward, engine::Vector2 vec) {
    float a = angleS180(forward, vec);
    return a < 0 ? a + 360 : a;
}

}
