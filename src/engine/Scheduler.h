#pragma once
#include "engine/Subscription.h"
#include <cstddef>

namespace engine {

class Component;
class Routine;
class Run;

// Runs what waits over frames: the routines of components and of streams, timers, and what other threads have posted.
// All of it but component routines survives scene loads.
class Scheduler {
public:
    enum class Beat { Fixed, Updates, Routines, Late, End };

    // At each beat from the next one on, in order of start, until it answers false or is disposed.
    static Subscription tick(Beat beat, std::function<bool()> run);

    // Without an owner it is never stopped from outside. `onError` runs when one has ended it.
    static Run start(Component* owner, Routine routine, std::function<void()> onError = {});
    static void stopAll(Component& owner);
    static void setFailureHook(std::function<void()> hook); // called after an error has ended a component's routine
    // Clocks are sums of many frames: a wait of half a second is over after 30 of them, whatever their last digit.
    static bool isTime(double now, double due) { return now > due - 1e-6; }

    // Calls of the frame.
    static void run(Beat beat);
    static void runPosted();
    static void clear();
    static void tellPause(bool paused);
    static void tellQuit();
    static size_t routines();
    static size_t ticking();
};

}
