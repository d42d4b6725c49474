#pragma once
#include <deque>
#include <functional>
#include <mutex>
#include <string>

namespace Vell::Library {

// Hands work over to the thread that calls `Dispatch`.
class EventManager {
public:
    explicit EventManager(std::string name) : name_(std::move(name)) {}
    const std::string& Name() const { return name_; }

    void Schedule(std::function<void()> action); // from any thread
    void Start();                                // both empty the queue
    void Stop();
    // All that is there, and what comes meanwhile. An error goes to the caller; what lies behind it waits for the next
    // call.
    void Dispatch();

private:
    void reset(bool isRunning);

    const std::string name_;
    std::mutex mutex_;
    std::deque<std::function<void()>> queue_;
    bool isRunning_ = false;
};

}
