#pragma once
#include "engine/Stream.h"

namespace Timer {

// Time as a value from 0 to 1, once per frame, ending with exactly 1.
class NormalizedTimer {
public:
    static engine::Stream<float> interval(float duration);
    static engine::Stream<float> pingPong(float pingSec, float pongSec); // up to 1, then down to 0
};

}
