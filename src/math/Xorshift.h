#pragma once
#include <cstdint>

namespace PMath {

// The random numbers of game logic. Players share seeds, so each draw is the same on every device: how many draws there
// are and in which order is behaviour.
class Xorshift {
public:
    Xorshift() = default;
    explicit Xorshift(uint32_t seed) { Seed(seed); }

    uint32_t Seed() const { return seed_; } // 0 until one is set
    void Seed(uint32_t value);              // 0 counts as 123456789

    uint32_t Random();
    int32_t range(int32_t min, int32_t max); // both ends included, in either order; no draw where they are equal
    float range(float min, float max);       // 65,536 steps, both ends included

    static constexpr uint32_t getQuickDirtyRandom(uint32_t seed) {
        seed ^= seed << 13;
        seed ^= seed >> 17;
        return seed ^ seed << 15;
    }

private:
    uint32_t x_ = 123456789, y_ = 362436069, z_ = 521288629, w_ = 88675123;
    uint32_t seed_ = 0;
};

}
