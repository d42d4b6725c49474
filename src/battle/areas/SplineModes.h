#pragma once
#include "base/EnumNames.h"

// How the two handles of an anchor belong together.
enum class BezierControlPointMode : int {
    Free,
    Aligned,  // on one line, each at its own distance
    Mirrored, // at the same one
    Liner,    // both on the point: straight pieces
};
ENUM_NAMES(BezierControlPointMode, {"Free", 0}, {"Aligned", 1}, {"Mirrored", 2}, {"Liner", 3})

// What a walker does at the end of its path.
enum class SplineWalkerMode : int { Once, Loop, PingPong };
ENUM_NAMES(SplineWalkerMode, {"Once", 0}, {"Loop", 1}, {"PingPong", 2})

// How a walker gets on.
enum class SplineWalkerInterpolation : int {
    Speed, // so many units a second
    Liner, // the others take so many seconds
    Accel,
    Brake,
    Arch,  // fast, slow in the middle, fast
    Trace, // it has no path: it keeps to another object
};
ENUM_NAMES(SplineWalkerInterpolation, {"Speed", 0}, {"Liner", 1}, {"Accel", 2}, {"Brake", 3}, {"Arch", 4}, {"Trace", 5})
