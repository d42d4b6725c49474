/*
 * Works off waiting callbacks in the order they came, a limited number per frame.
 */
#include "assets/LoadingCallbackQueue.h"
#include "engine/Report.h"

namespace IO {

COMPONENT(LoadingCallbackQueue)

void LoadingCallbackQueue::eachUpdate() {
    if (!isRunning_) return;
    // The number is fixed before the loop, so 25 waiting with a limit of 10 take three frames. A
    // callback may drop the rest, hence the second test.
    for (int n = std::min(Count(), maxRequestPerFrame_); n > 0 && !requests_.empty(); n--) {
        // Taken out before it runs, since the callback may change the queue.
        auto action = std::move(requests_.front());
        requests_.pop_front();
        engine::guarded("a loading callback", action);
    }
}

}
