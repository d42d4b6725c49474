/*
 * Evaluates a curve as the sum of its control points, each weighted by a Bernstein polynomial that
 * rests on a binomial coefficient.
 */
#include "math/BezierCurve.h"
#include <cmath>

namespace PMath {

engine::Vector3 BezierCurve::evaluate(std::span<const engine::Vector3> controlPoints, float t) {
    // Without points this is -1, so the loop is skipped and the sum stays zero.
    int last = static_cast<int>(controlPoints.size()) - 1;
    double sum[3] = {};
    for (int i = 0; i <= last; ++i) {
        double weight = bernstein(last, i, t);
        for (int k = 0; k < 3; ++k) sum[k] += controlPoints[i][k] * weight;
    }
    return {static_cast<float>(sum[0]), static_cast<float>(sum[1]), static_cast<float>(sum[2])};
}

double BezierCurve::bernstein(int n, int i, float t) {
    return binomial(n, i) * std::pow(static_cast<double>(t), i) * std::pow(1 - static_cast<double>(t), n - i);
}

// As a running product: factorials are too large for long curves, which scripts can make.
double BezierCurve::binomial(int n, int k) {
    if (k < 0 || k > n) return 0;
    double out = 1;
    // For 5 over 2 this goes 1 * 5 / 1 = 5, then 5 * 4 / 2 = 10.
    for (int i = 1; i <= std::min(k, n - k); ++i) out = out * (n - i + 1) / i;
    return out;
}

float BezierCurve::factorial(int n) {
    float out = 1;
    for (int i = 2; i <= n; ++i) out *= static_cast<float>(i);
    return out;
}

}
