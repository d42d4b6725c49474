/*
 * Builds its streams from the engine's frame updates and measures elapsed time against a start
 * value, rather than adding up deltas.
 */
#include "core/time/NormalizedTimer.h"
#include "engine/Time.h"

namespace Timer {

using engine::Stream;

Stream<float> NormalizedTimer::interval(float duration) {
    if (duration <= 0) return Stream<float>::value(1);
    // Deferred so that the start is read at subscription. The appended 1 is needed because a frame
    // rarely falls on the exact end.
    return Stream<float>::defer([duration] {
        return engine::everyUpdate()
            .map([start = engine::Time::time()](engine::Unit) { return engine::Time::time() - start; })
            .takeWhile([duration](double elapsed) { return elapsed <= duration; })
            .map([duration](double elapsed) { return std::min(static_cast<float>(elapsed / duration), 1.f); })
            .concat(Stream<float>::value(1));
    });
}

Stream<float> NormalizedTimer::pingPong(float pingSec, float pongSec) {
    return interval(pingSec).concat(interval(pongSec).map([](float value) { return 1 - value; }));
}

}
