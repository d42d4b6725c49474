/*
 * Draws numbers by xorshift from four words of state that Seed fills; both range forms map a draw
 * to an interval.
 */
#include "math/Xorshift.h"
#include <algorithm>

namespace PMath {

void Xorshift::Seed(uint32_t value) {
    seed_ = value ? value : 123456789;
    uint32_t s = seed_;
    uint32_t* words[] = {&x_, &y_, &z_, &w_};
    // Each word is mixed from the one before, so all four follow from seed_.
    for (uint32_t i = 0; i < 4; ++i) *words[i] = s = (s ^ s >> 30) * 1812433253 + i;
}

uint32_t Xorshift::Random() {
    uint32_t t = x_ ^ x_ << 11;
    x_ = y_;
    y_ = z_;
    z_ = w_;
    return w_ = w_ ^ w_ >> 19 ^ t ^ t >> 8;
}

int32_t Xorshift::range(int32_t min, int32_t max) {
    int32_t low = std::min(min, max), width = std::max(min, max) - low;
    uint32_t span = static_cast<uint32_t>(width < 0 ? -width : width); // beyond 32 bits it wraps, the same everywhere
    if (span == 0) return low;
    uint32_t r = Random();
    // range(5, 2) has low 2 and span 3; r % 4 is 0 to 3, giving 2 to 5.
    return static_cast<int32_t>(static_cast<uint32_t>(low) + r % (span + 1));
}

float Xorshift::range(float min, float max) {
    // Takes a draw even where min equals max, unlike the integer form.
    auto k = static_cast<float>(range(0, 65535));
    return min + (max - min) * (k / 65535);
}

}
