#pragma once
#include <functional>

// Curves from 0 to 1 that answer a share with another one.
struct N1Curve {
    using Func01 = std::function<float(float)>;

    static const Func01& line();
    static Func01 power(float pow);  // 1 to 100: the higher, the sooner it is at the top
    static Func01 sphere(float pow); // 0.01 to 100, as for the next one
    static Func01 cube(float pow);

    static float calc(float x, float maxX, float n, const Func01& func); // from n at 0 to 1 at maxX
    static float clamp(float v, float min, float max) { return v < min ? min : v > max ? max : v; }
};
