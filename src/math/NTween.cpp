/*
 * Builds streams of eased values from streams of rates. A rate stream measures the time since its
 * start on each late update and closes with 1; the ping-pong one plays a rate of half the length,
 * then its mirror image, then 0. The tweens map such rates through an easing function and close
 * with a fixed value.
 */
#include "math/NTween.h"
#include "engine/Time.h"

namespace PMath {
namespace {

using engine::Colour;
using engine::Stream;
using engine::Vector2;
using engine::Vector3;

// One overload for each type lets `eased` be written once. Components are eased separately, so a
// curve that overshoots can push a colour channel beyond its two ends.
float ease(const NTweener::TweenerFunc& f, float from, float to, float rate) { return f(from, to, rate); }
Vector2 ease(const NTweener::TweenerFunc& f, Vector2 from, Vector2 to, float rate) {
    return {f(from.x, to.x, rate), f(from.y, to.y, rate)};
}
Vector3 ease(const NTweener::TweenerFunc& f, Vector3 from, Vector3 to, float rate) {
    Vector3 out;
    for (int i = 0; i < 3; ++i) out[i] = f(from[i], to[i], rate);
    return out;
}
Colour ease(const NTweener::TweenerFunc& f, Colour from, Colour to, float rate) {
    Colour out;
    out.r = f(from.r, to.r, rate);
    out.g = f(from.g, to.g, rate);
    out.b = f(from.b, to.b, rate);
    out.a = f(from.a, to.a, rate);
    return out;
}

// Some easings miss their end, so `last` follows.
template <typename T>
Stream<T> eased(const Stream<float>& rate, T from, T to, NTweener::TweenerFunc func, T last) {
    // The closing rate goes through `func` as well, so the end comes twice: as `func` gives it,
    // then as `last`.
    return rate.map([=, func = std::move(func)](float r) { return ease(func, from, to, r); })
        .concat(Stream<T>::value(last));
}

}

Stream<float> NTween::tweenRateAsObservable(float duration, GetTime getTime) {
    if (!getTime) getTime = engine::Time::time;
    // Deferred, so that `start` is read on subscription and not when the tween is built. The
    // second half of a ping-pong thus measures its own time.
    return Stream<float>::defer([duration, getTime = std::move(getTime)] {
        return engine::everyLateUpdate()
            .map([getTime, start = getTime()](engine::Unit) { return getTime() - start; })
            .takeWhile([duration](double elapsed) { return elapsed <= duration; })
            .map([duration](double elapsed) {
                // With a duration of 0, an elapsed time of 0 passes the test above and would give
                // 0 / 0 here.
                return duration > 0 ? engine::clamp01(static_cast<float>(elapsed / duration)) : 1.f;
            })
            .concat(Stream<float>::value(1));
    });
}

Stream<float> NTween::tweenPingPongAsObservable(float duration) {
    Stream<float> half = tweenRateAsObservable(duration * 0.5f);
    return half.concat(half.map([](float rate) { return 1 - rate; })).concat(Stream<float>::value(0));
}

Stream<float> NTween::tweenAsObservable(float duration, float from, float to, NTweener::TweenerFunc func) {
    return eased(tweenRateAsObservable(duration), from, to, std::move(func), to);
}
Stream<Vector2> NTween::tweenVector2AsObservable(float duration, Vector2 from, Vector2 to, NTweener::TweenerFunc func) {
    return eased(tweenRateAsObservable(duration), from, to, std::move(func), to);
}
Stream<Vector3> NTween::tweenVector3AsObservable(float duration, Vector3 from, Vector3 to, NTweener::TweenerFunc func) {
    return eased(tweenRateAsObservable(duration), from, to, std::move(func), to);
}
Stream<Colour> NTween::tweenColorAsObservable(float duration, Colour from, Colour to, NTweener::TweenerFunc func,
                                              GetTime getTime) {
    return eased(tweenRateAsObservable(duration, std::move(getTime)), from, to, std::move(func), to);
}
Stream<Colour> NTween::tweenPingPongColorAsObservable(float duration, Colour from, Colour to,
                                                      NTweener::TweenerFunc func) {
    // The rate ends at 0, so the closing value is `from`.
    return eased(tweenPingPongAsObservable(duration), from, to, std::move(func), from);
}

}
