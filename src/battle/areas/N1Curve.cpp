/*
 * Builds easing curves as functions and applies them to a value within a range.
 */
#include "battle/areas/N1Curve.h"
#include <cmath>

const N1Curve::Func01& N1Curve::line() {
    static const Func01 line = [](float x) { return x; };
    return line;
}

N1Curve::Func01 N1Curve::power(float pow) {
    // With a power of 2, a share of 0.5 gives 1 - 0.25 = 0.75.
    return [p = clamp(pow, 1, 100)](float x) { return 1 - std::pow(1 - x, p); };
}
N1Curve::Func01 N1Curve::sphere(float pow) {
    return [p = clamp(pow, 0.01f, 100)](float x) { return std::pow(std::sqrt(1 - (1 - x) * (1 - x)), p); };
}
N1Curve::Func01 N1Curve::cube(float pow) {
    return [p = clamp(pow, 0.01f, 100)](float x) { return std::pow(x * x * (3 - 2 * x), p); };
}

float N1Curve::calc(float x, float maxX, float n, const Func01& func) {
    const float floor = clamp(n, 0, 1);
    // For n 0.2, x 5, maxX 10 and a straight line: 0.2 + 0.8 * 0.5 = 0.6. A maxX of 0 or less
    // counts as the end.
    return floor + (1 - floor) * func(maxX > 0 ? clamp(x, 0, maxX) / maxX : 1);
}
