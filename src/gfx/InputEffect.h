#pragma once

namespace Sub::Fx {

// Sparks where the player taps. Nobody has built it yet.
struct InputEffect {
    static void setEnable(bool) {}
};

}
