/*
 * Offers easing curves as static functions without state. Those that take just two ends and a
 * value fit TweenerFunc and can go straight to a tween. Curves with further parameters have a
 * function at the end that binds them, `exp` aside. `punch` takes no ends, so its bound form lays
 * it over a straight line.
 */
#pragma once
#include <functional>

namespace PMath {

// The curves along which everything moves, fades and turns: from `start` to `end` as `value` goes from 0 to 1. Beyond
// that they go on; only `spring` stops there. Some miss their end a little, so whoever needs the end sets it.
class NTweener {
public:
    using TweenerFunc = std::function<float(float start, float end, float value)>;

    // Adds `start` back after the subtraction, so ends of very different size can miss: from 1e8
    // to 1 it arrives at 0.
    static float linear(float start, float end, float value);
    // A power above 0 starts slowly, one below 0 quickly.
    static float exp(float start, float end, float value, float power);
    static float easeIn(float start, float end, float value);
    static float easeOut(float start, float end, float value);
    // Not the curve of easeInOutQuad: at 0.25 it has covered 0.15625, that one 0.125.
    static float easeInOut(float start, float end, float value);
    static float clerp(float start, float end, float value); // degrees, the shorter way round
    static float spring(float start, float end, float value);
    // From Quad to Quint the power rises from 2 to 5, so at 0.5 the ease-ins have covered 1/4,
    // 1/8, 1/16 and 1/32.
    static float easeInQuad(float start, float end, float value);
    static float easeOutQuad(float start, float end, float value);
    static float easeInOutQuad(float start, float end, float value);
    static float easeInCubic(float start, float end, float value);
    static float easeOutCubic(float start, float end, float value);
    static float easeInOutCubic(float start, float end, float value);
    static float easeInQuart(float start, float end, float value);
    static float easeOutQuart(float start, float end, float value);
    static float easeInOutQuart(float start, float end, float value);
    static float easeInQuint(float start, float end, float value);
    static float easeOutQuint(float start, float end, float value);
    static float easeInOutQuint(float start, float end, float value);
    static float easeInSine(float start, float end, float value);
    static float easeOutSine(float start, float end, float value);
    static float easeInOutSine(float start, float end, float value);
    // The ease-in starts 1/1024 of the way along, the ease-out stops as much short, and the in-out
    // curve misses both ends by half of that.
    static float easeInExpo(float start, float end, float value);
    static float easeOutExpo(float start, float end, float value);
    static float easeInOutExpo(float start, float end, float value);
    static float easeInCirc(float start, float end, float value);
    static float easeOutCirc(float start, float end, float value);
    static float easeInOutCirc(float start, float end, float value);
    static float easeInBounce(float start, float end, float value);
    static float easeOutBounce(float start, float end, float value);
    static float easeInOutBounce(float start, float end, float value);
    // The back curves leave the range between their ends on the way, which matters for values such
    // as sizes that must not go below zero.
    static float easeInBack(float start, float end, float value);
    static float easeOutBack(float start, float end, float value);
    static float easeInOutBack(float start, float end, float value);
    static float punch(float amplitude, float value); // a shake that dies away

    // `count` multiplies the number of swings. `power` scales the base 2 of their growth or decay,
    // so 1 leaves it at 2.
    static float easeInElastic(float start, float end, float value, float power, float count);
    static float easeOutElastic(float start, float end, float value, float power, float count);
    static float easeInOutElastic(float start, float end, float value, float power, float count);
    static float easeInPoweredX(float start, float end, float value, float b); // `b` is not 1
    static float easeOutPoweredX(float start, float end, float value, float b);
    static float easeInOutPoweredX(float start, float end, float value, float b);
    // A power of 1 is a straight line, and 2 in the ease-in matches easeInQuad.
    static float easeInPoweredLinear(float start, float end, float value, float power);
    static float easeOutPoweredLinear(float start, float end, float value, float power);
    static float easeInOutPoweredLinear(float start, float end, float value, float power);

    // The amplitude is in the units of the tweened value.
    static TweenerFunc punchTweenerFunc(float amplitude);
    // The parameters are copied into the function that is returned, so it can outlive the caller's
    // variables.
    static TweenerFunc easeInElasticTweenerFunc(float power, float count);
    static TweenerFunc easeOutElasticTweenerFunc(float power, float count);
    static TweenerFunc easeInOutElasticTweenerFunc(float power, float count);
    static TweenerFunc easeInPoweredXTweenerFunc(float b);
    static TweenerFunc easeOutPoweredXTweenerFunc(float b);
    static TweenerFunc easeInOutPoweredXTweenerFunc(float b);
    static TweenerFunc easeInPoweredLinearTweenerFunc(float power);
    static TweenerFunc easeOutPoweredLinearTweenerFunc(float power);
    static TweenerFunc easeInOutPoweredLinearTweenerFunc(float power);
};

}
