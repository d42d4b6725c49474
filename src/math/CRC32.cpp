/*
 * Checksums bytes through the base codec, which gets the complement of the starting value.
 */
#include "math/CRC32.h"
#include "base/Codec.h"
#include <stdexcept>

namespace PMath {

uint32_t CRC32::compute(base::ByteView bytes, uint32_t defaultCrc) { return base::crc32(bytes, ~defaultCrc); }

uint32_t CRC32::compute(base::ByteView bytes, int start, int length, uint32_t defaultCrc) {
    // This comes before the range check, so even a bad start passes here.
    if (length < 1) return ~defaultCrc;
    if (start < 0 || static_cast<size_t>(start) + length > bytes.size()) {
        throw std::out_of_range("The span leaves the bytes.");
    }
    return compute(bytes.subspan(start, length), defaultCrc);
}

}
