#pragma once
#include "engine/Stream.h"

// Gives back what nobody uses any more: between two phases of the game, around scene changes, before heavy loading.
class RegularGarbageCollector {
public:
    // Requests made while one refresh runs only wait for its end. The callback may be null.
    static void unloadResources(std::function<void()> callback);
    static engine::Stream<engine::Unit> unloadResources();         // waits a second at most
    static engine::Stream<engine::Unit> unloadResourcesInfinity(); // as long as it takes
    static engine::Stream<engine::Unit> gcCollectAsync();
    static bool IsRunning();

    // Unloading by itself every 15 seconds. Nobody switches it on.
    static bool IsAutoExec();
    static void setAutoExec(bool isAutoExec);
};
