#pragma once
#include <memory>

namespace engine {

// On a virtual clock frames take no time, but transfers and jobs on other threads do: minutes of the game would go by
// while a file is read. So, as long as such work is under way, a frame waits until some of it ends, 1/60 s at most; not
// in the ten frames after an end, because what has ended leads to the next.
class Pace {
public:
    // Work is under way as long as a copy of this lives. Any thread may let go of it.
    using Work = std::shared_ptr<const void>;
    static Work begin();
    static int quietFrames(); // on the virtual clock, since any was under way

    // While one of these lives, others wait for what the player does: a frame on the virtual clock takes as long as it
    // adds to the game's time, and a walk's client goes on between its steps.
    static Work keepRealTime();
    static bool isRealTime();

    // While one of these lives, a window's frames don't wait for their time: behind a loading screen, where each step
    // of the loading takes one. Most of them aren't drawn, since that takes longer than the step.
    static Work hurry();
    static Work takeTime(); // while one of these lives, a message waits for the player: nothing is hurried
    static bool isHurried();
    static bool isPictureDue(); // asked before each frame

    static void frame(); // waits, if that is due
};

}
