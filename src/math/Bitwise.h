#pragma once
#include <cstdint>

namespace PMath {

// Bits of 32-bit words.
class Bitwise {
public:
    static constexpr int numberOfSetBits(uint32_t x) { return __builtin_popcount(x); }
    static constexpr int nlz(uint32_t x) { return x ? __builtin_clz(x) : 32; } // zeros above the highest 1
    static constexpr int ntz(uint32_t x) { return x ? __builtin_ctz(x) : 32; } // zeros below the lowest 1
    static constexpr uint32_t msb(uint32_t x) { return x ? 0x80000000u >> nlz(x) : 0; }
    static constexpr uint32_t lsb(uint32_t x) { return x & (0 - x); }
    static constexpr uint32_t reverse(uint32_t x) {
        x = (x & 0x55555555) << 1 | (x >> 1 & 0x55555555);
        x = (x & 0x33333333) << 2 | (x >> 2 & 0x33333333);
        x = (x & 0x0F0F0F0F) << 4 | (x >> 4 & 0x0F0F0F0F);
        return __builtin_bswap32(x);
    }
    // `rol` turns to the right and `ror` to the left. Their callers rely on it.
    static constexpr int32_t rol(int32_t value, int16_t n) { return turnRight(value, n & 31); }
    static constexpr int32_t ror(int32_t value, int16_t n) { return turnRight(value, -n & 31); }
    static constexpr bool contains(int32_t flags1, int32_t flags2) { return flags1 & flags2; }

private:
    static constexpr int32_t turnRight(int32_t value, int n) {
        auto bits = static_cast<uint32_t>(value);
        return static_cast<int32_t>(bits >> n | bits << (-n & 31));
    }
};

}
