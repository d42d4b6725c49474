#pragma once
#include "engine/Math.h"
#include <cstdint>

namespace engine {

// Chance for what only one player sees. Runs the same again after the same seed. Main thread only.
class Random {
public:
    static void seed(uint32_t value);

    static float value();                     // 0 to 1, both possible
    static float range(float min, float max); // both ends possible
    static int range(int min, int max);       // never `max`, unless it equals `min`
    static Vector3 direction();               // length 1, every direction alike
    static Quaternion rotation();             // every rotation alike
};

} // namespace engine
