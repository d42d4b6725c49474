#include "engine/Random.h"
#include <cmath>
#include <random>

namespace engine {

namespace {

// Splitmix64: any seed will do, also 0.
uint64_t& state() {
    static uint64_t s = (uint64_t(std::random_device{}()) << 32) | std::random_device{}();
    return s;
}

uint32_t next() {
    uint64_t z = state() += 0x9E3779B97F4A7C15u;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
    return uint32_t((z ^ (z >> 31)) >> 32);
}

constexpr float Turn = 6.28318530718f;

} // namespace

void Random::seed(uint32_t value) { state() = value; }

float Random::value() { return float(next() >> 8) / float(0xFFFFFF); }

float Random::range(float min, float max) {
    const float t = value();
    return min * (1 - t) + max * t;
}

int Random::range(int min, int max) {
    if (min == max) {
        next(); // the draws that follow don't depend on the range
        return min;
    }
    if (min > max) {
        min++, max++;
        std::swap(min, max); // downwards: from `min` to above `max`
    }
    const auto count = uint64_t(int64_t(max) - min);
    return int(int64_t(min) + int64_t((uint64_t(next()) * count) >> 32));
}

Vector3 Random::direction() {
    const float height = range(-1.0f, 1.0f);
    const float angle = range(0.0f, Turn);
    const float radius = std::sqrt(std::max(0.0f, 1 - height * height));
    return {radius * std::cos(angle), height, radius * std::sin(angle)};
}

Quaternion Random::rotation() {
    const float share = value();
    const float a = range(0.0f, Turn);
    const float b = range(0.0f, Turn);
    const float r = std::sqrt(1 - share), s = std::sqrt(share);
    return {r * std::sin(a), r * std::cos(a), s * std::sin(b), s * std::cos(b)};
}

} // namespace engine
