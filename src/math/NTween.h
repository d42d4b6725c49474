#pragma once
#include "engine/Math.h"
#include "engine/Stream.h"
#include "math/NTweener.h"

namespace PMath {

// Eased values frame by frame, after the updates of each frame, and at last exactly the target. The clock is game time
// unless another one is given.
class NTween {
public:
    using GetTime = std::function<double()>; // seconds

    static engine::Stream<float> tweenRateAsObservable(float duration, GetTime getTime = {}); // 0 to 1
    static engine::Stream<float> tweenPingPongAsObservable(float duration);                   // 0 to 1 to 0
    static engine::Stream<float> tweenAsObservable(float duration, float from, float to, NTweener::TweenerFunc func);
    static engine::Stream<engine::Vector2> tweenVector2AsObservable(float duration, engine::Vector2 from,
                                                                    engine::Vector2 to, NTweener::TweenerFunc func);
    static engine::Stream<engine::Vector3> tweenVector3AsObservable(float duration, engine::Vector3 from,
                                                                    engine::Vector3 to, NTweener::TweenerFunc func);
    static engine::Stream<engine::Colour> tweenColorAsObservable(float duration, engine::Colour from, engine::Colour to,
                                                                 NTweener::TweenerFunc func, GetTime getTime = {});
    static engine::Stream<engine::Colour> tweenPingPongColorAsObservable(float duration, engine::Colour from,
                                                                         engine::Colour to, NTweener::TweenerFunc func);
};

}
