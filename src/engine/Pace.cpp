#include "engine/Pace.h"
#include "engine/Time.h"
#include "engine/World.h"
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {
namespace {

struct {
    std::mutex mutex;
    std::condition_variable someEnded;
    int underWay = 0, ended = 0;
    int framesSinceEnd = 0, quietFrames = 0;
    std::atomic<int> realTimes = 0, hurries = 0, messages = 0;
} all;
double gameTime = 0, due = 0; // of the last frame, and the real time at which it is over

World::System pace{Phase::Answers,
                   [] {
                       if (Time::isVirtual()) Pace::frame();
                   },
                   -100}; // before the answers are looked for

}

Pace::Work Pace::begin() {
    std::lock_guard lock(all.mutex);
    ++all.underWay;
    all.quietFrames = 0; // also before the next frame
    return Work(&all, [](const void*) {
        std::lock_guard guard(all.mutex);
        --all.underWay;
        ++all.ended;
        all.someEnded.notify_all();
    });
}

int Pace::quietFrames() {
    std::lock_guard lock(all.mutex);
    return all.quietFrames;
}

Pace::Work Pace::keepRealTime() {
    if (all.realTimes++ == 0) gameTime = Time::unscaledTime();
    return Work(&all, [](const void*) { --all.realTimes; });
}

Pace::Work Pace::hurry() {
    ++all.hurries;
    return Work(&all, [](const void*) { --all.hurries; });
}

Pace::Work Pace::takeTime() {
    ++all.messages;
    return Work(&all, [](const void*) { --all.messages; });
}

bool Pace::isHurried() { return all.hurries > 0 && all.messages == 0; }

bool Pace::isPictureDue() {
    constexpr double between = 1 / 30.0; // from the end of one
    static bool isDrawn = false;
    static double last = 0;
    const double now = Time::realtime();
    if (isDrawn) last = now;
    return isDrawn = !isHurried() || now - last >= between;
}

bool Pace::isRealTime() { return all.realTimes > 0; }

void Pace::frame() {
    using namespace std::chrono;
    const double now = duration<double>(steady_clock::now().time_since_epoch()).count();
    if (isRealTime()) {
        const double passed = Time::unscaledTime() - std::exchange(gameTime, Time::unscaledTime());
        due = std::max(due + passed, now); // a slow frame isn't made up for
        std::this_thread::sleep_for(duration<double>(due - now));
        return;
    }
    due = now;
    std::unique_lock lock(all.mutex);
    if (all.underWay > 0 && all.ended == 0 && ++all.framesSinceEnd > 10) {
        all.someEnded.wait_for(lock, std::chrono::microseconds(16667), [] { return all.ended > 0; });
    }
    all.quietFrames = all.underWay > 0 || all.ended > 0 ? 0 : all.quietFrames + 1;
    if (std::exchange(all.ended, 0) > 0) all.framesSinceEnd = 0;
}

}
