#pragma once
#include <cstdint>

namespace engine {

// Constant within a frame, but for `realtime`. Frame numbers start at 1.
struct Time {
    static double time(); // scaled, like all that doesn't say otherwise
    static float delta();
    static double unscaledTime();
    static float unscaledDelta();
    static int64_t frame();
    static double realtime();  // moves within a frame
    static double fixedTime(); // outside of a fixed step: the latest step
    static float fixedDelta(); // 1/60 s
    static double sceneTime(); // scaled, since the scene finished loading; after 1200 π s it begins anew

    static float timeScale();
    static void setTimeScale(float scale);
    static void setLongestStep(double seconds); // of scaled time in one frame; the rest of a longer one is left out
    static int targetFrameRate();               // -1 = not set
    static void setTargetFrameRate(int rate);
    static void setCaptureRate(int rate); // above 0: each frame advances game time by 1/n

    // On a virtual clock all of this depends on the frames alone, however long they really take.
    static void setVirtual(bool isVirtual);
    static bool isVirtual();
};

}
