/*
 * Computes one eased number from two ends and a progress, keeping no state between calls. Many
 * curves work out a shape from 0 to 1, scale it by `end - start` and add `start`; the powered ones
 * blend the two ends by weight. Many in-out curves double the progress and switch formulas in the
 * middle, where both halves must give the same value. The functions at the end bind extra
 * parameters, so that those curves fit TweenerFunc.
 */
#include "math/NTweener.h"
#include <cmath>

namespace PMath {
namespace {

constexpr float pi = 3.1415927f, halfPi = 1.5707964f, twoPi = 6.2831855f;
// The phase is a quarter of the period, so wave(0, 1) is sin(-pi / 2) = -1. With a count of 1 this
// lets the elastic curves meet their ends, as in d + d * 1 * -1 = 0 at the start of
// easeOutElastic.
constexpr float period = 0.3f, phase = 0.075f;

float wave(float u, float count) { return std::sin((u - phase) * twoPi / period * count); }

}

float NTweener::linear(float start, float end, float t) { return (end - start) * t + start; }

float NTweener::exp(float start, float end, float t, float power) {
    // Power 0 would give 0 / 0 below; the curve nears a straight line there.
    if (power == 0) return linear(start, end, t);
    return (end - start) * (std::exp2(t * power) - 1) / (std::exp2(power) - 1) + start;
}

float NTweener::easeIn(float start, float end, float t) { return (end - start) * t * t + start; }
float NTweener::easeOut(float start, float end, float t) { return (end - start) * ((2 - t) * t) + start; }
float NTweener::easeInOut(float start, float end, float t) { return (end - start) * (t * t * (3 - 2 * t)) + start; }

float NTweener::clerp(float start, float end, float t) {
    float d = end - start;
    // From 350 to 10, d is -340, so it turns 20 upwards and is at 360 halfway. The result is not
    // wrapped back.
    if (d < -180) return (360 - start + end) * t + start;
    if (d > 180) return start - (360 - end + start) * t;
    return d * t + start;
}

float NTweener::spring(float start, float end, float t) {
    // Past 1 the base `1 - c` would be negative, and its power of 2.2 not a number.
    float c = t < 0 ? 0 : t > 1 ? 1 : t;
    float swing = std::sin(pi * c * (2.5f * c * c * c + 0.2f)) * std::pow(1 - c, 2.2f);
    return (end - start) * ((1 + 1.2f * (1 - c)) * (c + swing)) + start;
}

float NTweener::easeInQuad(float start, float end, float t) { return (end - start) * t * t + start; }
float NTweener::easeOutQuad(float start, float end, float t) { return start - (end - start) * t * (t - 2); }
float NTweener::easeInOutQuad(float start, float end, float t) {
    float d = end - start, u = 2 * t;
    if (u < 1) return 0.5f * d * u * u + start;
    // At u = 1 both formulas give half of d. At t = 0.75, u is 1.5 and the way covered 0.875.
    return -0.5f * d * ((u - 1) * (u - 3) - 1) + start;
}

float NTweener::easeInCubic(float start, float end, float t) { return (end - start) * t * t * t + start; }
float NTweener::easeOutCubic(float start, float end, float t) {
    float u = t - 1;
    // u runs from -1 to 0, so this is the ease-in turned about: at t = 0.5 it has covered 1 -
    // 0.125 = 0.875.
    return (end - start) * (u * u * u + 1) + start;
}
float NTweener::easeInOutCubic(float start, float end, float t) {
    float d = end - start, u = 2 * t, w = u - 2;
    if (u < 1) return 0.5f * d * u * u * u + start;
    // w runs from -1 in the middle to 0 at the end. At t = 0.75 it is -0.5, which gives 0.5 * (2 -
    // 0.125) = 0.9375.
    return 0.5f * d * (w * w * w + 2) + start;
}

float NTweener::easeInQuart(float start, float end, float t) { return (end - start) * t * t * t * t + start; }
float NTweener::easeOutQuart(float start, float end, float t) {
    float u = t - 1;
    // An even power drops the sign of u, hence a subtraction where the cubic curve adds.
    return start - (end - start) * (u * u * u * u - 1);
}
float NTweener::easeInOutQuart(float start, float end, float t) {
    float d = end - start, u = 2 * t, w = u - 2;
    if (u < 1) return 0.5f * d * u * u * u * u + start;
    return -0.5f * d * (w * w * w * w - 2) + start;
}

float NTweener::easeInQuint(float start, float end, float t) { return (end - start) * t * t * t * t * t + start; }
float NTweener::easeOutQuint(float start, float end, float t) {
    float u = t - 1;
    return (end - start) * (u * u * u * u * u + 1) + start;
}
float NTweener::easeInOutQuint(float start, float end, float t) {
    float d = end - start, u = 2 * t, w = u - 2;
    if (u < 1) return 0.5f * d * u * u * u * u * u + start;
    return 0.5f * d * (w * w * w * w * w + 2) + start;
}

float NTweener::easeInSine(float start, float end, float t) {
    float d = end - start;
    return d - d * std::cos(t * halfPi) + start;
}
float NTweener::easeOutSine(float start, float end, float t) { return (end - start) * std::sin(t * halfPi) + start; }
float NTweener::easeInOutSine(float start, float end, float t) {
    return -0.5f * (end - start) * (std::cos(t * pi) - 1) + start;
}

float NTweener::easeInExpo(float start, float end, float t) { return (end - start) * std::exp2(10 * (t - 1)) + start; }
float NTweener::easeOutExpo(float start, float end, float t) {
    // Stops at 1 - 1 / 1024 of the way, so a tween needs its closing value.
    return (end - start) * (1 - std::exp2(-10 * t)) + start;
}
float NTweener::easeInOutExpo(float start, float end, float t) {
    float d = end - start, u = 2 * t;
    if (u < 1) return 0.5f * d * std::exp2(10 * (u - 1)) + start;
    return 0.5f * d * (2 - std::exp2(-10 * (u - 1))) + start;
}

float NTweener::easeInCirc(float start, float end, float t) {
    // Progress beyond -1 to 1 puts a negative number under the root, and the result is not a
    // number.
    return start - (end - start) * (std::sqrt(1 - t * t) - 1);
}
float NTweener::easeOutCirc(float start, float end, float t) {
    float u = t - 1;
    return (end - start) * std::sqrt(1 - u * u) + start;
}
float NTweener::easeInOutCirc(float start, float end, float t) {
    float d = end - start, u = 2 * t, w = u - 2;
    if (u < 1) return -0.5f * d * (std::sqrt(1 - u * u) - 1) + start;
    return 0.5f * d * (std::sqrt(1 - w * w) + 1) + start;
}

float NTweener::easeOutBounce(float start, float end, float t) {
    // Four arcs of one parabola, each moved so that its lowest point lies at `rest`. The first
    // falls from 0 to 1 at t = 1 / 2.75; the second dips to 0.75 at t = 0.545 and is back at 1 at
    // t = 2 / 2.75.
    float u = t, rest = 0;
    if (t < 0.36363637f) {
    } else if (t < 0.72727275f) {
        u -= 0.54545456f, rest = 0.75f;
    } else if (static_cast<double>(t) < 2.5 / 2.75) { // this limit alone is no float
        u -= 0.8181818f, rest = 0.9375f;
    } else {
        u -= 0.95454544f, rest = 0.984375f;
    }
    return (end - start) * (7.5625f * u * u + rest) + start;
}
float NTweener::easeInBounce(float start, float end, float t) {
    float d = end - start;
    return d - easeOutBounce(0, d, 1 - t) + start;
}
float NTweener::easeInOutBounce(float start, float end, float t) {
    float d = end - start;
    // Both halves bounce over 0 to d and are then halved, so that `start` is added just once.
    if (t < 0.5f) return (d - easeOutBounce(0, d, 1 - 2 * t)) * 0.5f + start;
    return 0.5f * d + 0.5f * easeOutBounce(0, d, 2 * t - 1) + start;
}

float NTweener::easeInBack(float start, float end, float t) {
    // Negative until t is about 0.63, so it first backs away from `end`: at t = 0.5 by 0.25 *
    // 0.351, or 0.088 of the way.
    return (end - start) * t * t * (2.70158f * t - 1.70158f) + start;
}
float NTweener::easeOutBack(float start, float end, float t) {
    float u = t - 1;
    return (end - start) * (u * u * (2.70158f * u + 1.70158f) + 1) + start;
}
float NTweener::easeInOutBack(float start, float end, float t) {
    float d = end - start, u = 2 * t, w = u - 2;
    if (u < 1) return 0.5f * d * (u * u * (3.5949094f * u - 2.5949094f)) + start;
    return 0.5f * d * (w * w * (3.5949094f * w + 2.5949094f) + 2) + start;
}

float NTweener::punch(float amplitude, float t) {
    // At t = 1 the formula would leave 0.866 / 1024 of the amplitude, so the end is set by hand.
    if (t == 0 || t == 1) return 0;
    return std::exp2(-10 * t) * amplitude * std::sin(t * twoPi / period);
}

float NTweener::easeInElastic(float start, float end, float t, float power, float count) {
    float d = end - start, u = t - 1;
    if (t == 0) return start;
    if (t == 1) return d + start;
    // With a power of 1 the swing grows from 2^-10 to full size. A negative power would make the
    // base negative, with no real result for broken exponents.
    return start - d * std::pow(2 * power, 10 * u) * wave(u, count);
}
float NTweener::easeOutElastic(float start, float end, float t, float power, float count) {
    float d = end - start;
    if (t == 0) return start;
    if (t == 1) return d + start;
    return d + d * std::pow(2 * power, -10 * t) * wave(t, count) + start;
}
float NTweener::easeInOutElastic(float start, float end, float t, float power, float count) {
    float d = end - start, u = 2 * t - 1;
    if (t == 0) return start;
    if (2 * t == 2) return d + start;
    if (2 * t < 1) return start - 0.5f * d * std::pow(2 * power, 10 * u) * wave(u, count);
    return d + 0.5f * d * std::pow(2 * power, -10 * u) * wave(u, count) + start;
}

float NTweener::easeInPoweredX(float start, float end, float t, float b) {
    // The weight of `end`: for b = 4 and t = 0.5 it is (2 - 1) / 3, a third. A b below 1 rises
    // early instead.
    float a = (std::pow(b, t) - 1) / (b - 1);
    return a * end + (1 - a) * start;
}
float NTweener::easeOutPoweredX(float start, float end, float t, float b) {
    // From t = 1 on `start` has no weight, so the result stays at `end`.
    float a = 1 - t <= 0 ? 0 : (std::pow(b, 1 - t) - 1) / (b - 1);
    return a * start + (1 - a) * end;
}
float NTweener::easeInOutPoweredX(float start, float end, float t, float b) {
    float mid = (start + end) * 0.5f;
    // Each half covers half the way: b = 4 and t = 0.25 give a third of the way to `mid`, a sixth
    // of the whole.
    return t < 0.5f ? easeInPoweredX(start, mid, 2 * t, b) : easeOutPoweredX(mid, end, 2 * t - 1, b);
}

float NTweener::easeInPoweredLinear(float start, float end, float t, float power) {
    float a = std::pow(t, power);
    return a * end + (1 - a) * start;
}
float NTweener::easeOutPoweredLinear(float start, float end, float t, float power) {
    // Past t = 1 the base is negative, which gives a number only for whole powers.
    float a = std::pow(1 - t, power);
    return a * start + (1 - a) * end;
}
float NTweener::easeInOutPoweredLinear(float start, float end, float t, float power) {
    float mid = (start + end) * 0.5f;
    return t < 0.5f ? easeInPoweredLinear(start, mid, 2 * t, power) : easeOutPoweredLinear(mid, end, 2 * t - 1, power);
}

NTweener::TweenerFunc NTweener::punchTweenerFunc(float amplitude) {
    // The shake is added as it is, not scaled by the distance, so it also works where both ends
    // are equal.
    return [=](float start, float end, float t) { return linear(start, end, t) + punch(amplitude, t); };
}
NTweener::TweenerFunc NTweener::easeInElasticTweenerFunc(float power, float count) {
    return [=](float start, float end, float t) { return easeInElastic(start, end, t, power, count); };
}
NTweener::TweenerFunc NTweener::easeOutElasticTweenerFunc(float power, float count) {
    return [=](float start, float end, float t) { return easeOutElastic(start, end, t, power, count); };
}
NTweener::TweenerFunc NTweener::easeInOutElasticTweenerFunc(float power, float count) {
    return [=](float start, float end, float t) { return easeInOutElastic(start, end, t, power, count); };
}
NTweener::TweenerFunc NTweener::easeInPoweredXTweenerFunc(float b) {
    return [=](float start, float end, float t) { return easeInPoweredX(start, end, t, b); };
}
NTweener::TweenerFunc NTweener::easeOutPoweredXTweenerFunc(float b) {
    return [=](float start, float end, float t) { return easeOutPoweredX(start, end, t, b); };
}
NTweener::TweenerFunc NTweener::easeInOutPoweredXTweenerFunc(float b) {
    return [=](float start, float end, float t) { return easeInOutPoweredX(start, end, t, b); };
}
NTweener::TweenerFunc NTweener::easeInPoweredLinearTweenerFunc(float power) {
    return [=](float start, float end, float t) { return easeInPoweredLinear(start, end, t, power); };
}
NTweener::TweenerFunc NTweener::easeOutPoweredLinearTweenerFunc(float power) {
    return [=](float start, float end, float t) { return easeOutPoweredLinear(start, end, t, power); };
}
NTweener::TweenerFunc NTweener::easeInOutPoweredLinearTweenerFunc(float power) {
    return [=](float start, float end, float t) { return easeInOutPoweredLinear(start, end, t, power); };
}

}
