#pragma once
#include <cstdint>
#include <stdexcept>

namespace PMath {

// Settings that a table packs as the decimal digits of one number.
class DigitHelper {
public:
    // The digit at a position, 0 being the units. Numbers below 1 have none but 0.
    static constexpr int32_t getDigitValue(int32_t n, int32_t digit) {
        if (n < 1 || digit < 0) return 0;
        for (; digit > 0 && n > 0; --digit) n /= 10;
        return n % 10;
    }
    // Several digits at once: nobody has said how they count, so it throws.
    static int32_t getDigitValue(int32_t, int32_t, int32_t) { throw std::logic_error("not implemented"); }
};

}
