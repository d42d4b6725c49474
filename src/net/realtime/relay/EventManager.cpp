/*
 * Carries actions from other threads to the one that dispatches, through a queue under one mutex.
 * `Start` has to come before the first `Schedule`, as it drops what is there.
 */
#include "net/realtime/relay/EventManager.h"
#include <utility>

namespace Vell::Library {

void EventManager::Schedule(std::function<void()> action) {
    std::lock_guard lock(mutex_);
    queue_.push_back(std::move(action));
}

void EventManager::Start() { reset(true); }
void EventManager::Stop() { reset(false); }

void EventManager::reset(bool isRunning) {
    std::deque<std::function<void()>> gone; // what they hold may come back here when it is let go
    std::lock_guard lock(mutex_);
    isRunning_ = isRunning;
    gone.swap(queue_);
}

void EventManager::Dispatch() {
    for (;;) {
        std::function<void()> action;
        {
            std::lock_guard lock(mutex_);
            if (!isRunning_ || queue_.empty()) return;
            action = std::move(queue_.front());
            queue_.pop_front();
        }
        // Runs without the lock, so an action may itself schedule or stop.
        action();
    }
}

}
