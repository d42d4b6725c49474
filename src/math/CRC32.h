#pragma once
#include "base/Bytes.h"
#include "base/Hash.h"
#include <optional>

namespace PMath {

// The ids of names, and checksums of packed records.
class CRC32 {
public:
    static constexpr uint32_t CRC32_MASK = 0xFFFFFFFF;

    static constexpr base::Hash compute(std::string_view str, uint32_t defaultCrc = CRC32_MASK) {
        return base::hashName(str, defaultCrc);
    }
    template <std::same_as<std::optional<std::string>> Text>
    static base::Hash compute(const Text& str, uint32_t defaultCrc = CRC32_MASK) {
        return str ? base::hashName(*str, defaultCrc) : base::Hash();
    }
    static uint32_t compute(base::ByteView bytes, uint32_t defaultCrc = CRC32_MASK);
    // Throws std::out_of_range for a span that leaves the bytes.
    static uint32_t compute(base::ByteView bytes, int start, int length, uint32_t defaultCrc = CRC32_MASK);
};

}
