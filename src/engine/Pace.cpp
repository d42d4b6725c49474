#include "engine/Pace.h"
#include "engine/Time.h"
#include "engine/World.h"
#include <chrono>
#include <condition_variable>
#include <mutex>

namespace engine {
namespace {

struct {
    std::mutex mutex;
    std::condition_variable someEnded;
    int underWay = 0, ended = 0;
    int framesSinceEnd = 0;
} all;

World::System pace{Phase::Answers,
                   [] {
                       if (Time::isVirtual()) Pace::frame();
                   },
                   -100}; // before the answers are looked for

}

Pace::Work Pace::begin() {
    std::lock_guard lock(all.mutex);
    ++all.underWay;
    return Work(&all, [](const void*) {
        std::lock_guard guard(all.mutex);
        --all.underWay;
        ++all.ended;
        all.someEnded.notify_all();
    });
}

void Pace::frame() {
    std::unique_lock lock(all.mutex);
    if (all.underWay > 0 && all.ended == 0 && ++all.framesSinceEnd > 10) {
        all.someEnded.wait_for(lock, std::chrono::microseconds(16667), [] { return all.ended > 0; });
    }
    if (std::exchange(all.ended, 0) > 0) all.framesSinceEnd = 0;
}

}
