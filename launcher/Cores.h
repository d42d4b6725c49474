#pragma once
#include <chrono>
#include <sched.h>

// Those that this program may use: `taskset` can leave it a few of them.
class Cores {
public:
    Cores();
    int count() const { return CPU_COUNT(&own_); }
    // Whether more than one of them had nothing to do since the last look, half a second ago, and a third of the memory
    // is free. What has begun since then would not be seen sooner.
    bool haveRoom();

private:
    struct Time {
        double idle = 0, all = 0;
    };
    Time time() const;

    cpu_set_t own_;
    std::chrono::steady_clock::time_point looked_ = std::chrono::steady_clock::now();
    Time time_;
};
