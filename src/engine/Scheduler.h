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

    static Run start(Component* owner, Routine routine); // without an owner: never stopped from outside
    static void stopAll(Component& owner);

    // Calls of the frame.
    static void run(Beat beat);
    static void runPosted();
    static void clear();
    static void tellPause(bool paused);
    static void tellFocus(bool focus);
    static void tellQuit();
    static size_t routines();
    static size_t ticking();
};

}
