/*
 * Keeps callbacks in a first-in, first-out queue that accepts more even while stopped.
 */
#pragma once
#include "engine/Component.h"
#include <deque>
#include <functional>

namespace IO {

// Calls a few of many that wait in each frame.
class LoadingCallbackQueue : public engine::Component {
public:
    void add(std::function<void()> action) { requests_.push_back(std::move(action)); }
    // The dropped callbacks are never called; `stop`, in contrast, keeps them for a later `play`.
    void dropAllRequests() { requests_.clear(); }
    void stop() { isRunning_ = false; }
    void play() { isRunning_ = true; }
    bool IsRuuning() const { return isRunning_; }
    int Count() const { return int(requests_.size()); }
    int MaxRequestPerFrame() const { return maxRequestPerFrame_; }
    void MaxRequestPerFrame(int count) { maxRequestPerFrame_ = count; }

    // Undoes a `stop` that came before the component started.
    void started() override { play(); }
    void eachUpdate() override;

private:
    std::deque<std::function<void()>> requests_;
    int maxRequestPerFrame_ = 10;
    bool isRunning_ = true;
};

}
