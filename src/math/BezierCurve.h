#pragma once
#include "engine/Math.h"
#include <span>

namespace PMath {

// A curve through its first and last control point, of any degree. `t` beyond 0 to 1 goes on outwards.
class BezierCurve {
public:
    static engine::Vector3 evaluate(std::span<const engine::Vector3> controlPoints, float t); // none: zero
    static double bernstein(int n, int i, float t);
    static double binomial(int n, int k);
    static float factorial(int n); // infinite from 35 on
};

}
