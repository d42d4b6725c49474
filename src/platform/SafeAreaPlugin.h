#pragma once
#include "engine/Math.h"

// The part of the screen that nothing covers, in pixels of `Resolution`. Read once and kept until `reset`.
class SafeAreaPlugin {
public:
    static engine::Vector2 Resolution();
    static void reset();
    static engine::Rect getRect();
    static void forceSetResolution(float width, float height); // the area stays
};
