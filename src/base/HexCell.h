#pragma once
#include <algorithm>
#include <cstdlib>

namespace base {

// A place among hexes that stand side by side in columns. Row 0 is the uppermost; odd columns stand half a row higher.
struct HexCell {
    int x = 0, y = 0;
    constexpr bool operator==(const HexCell&) const = default;

    constexpr int stepsTo(HexCell other) const {
        const int across = other.x - x, along = other.slant() - slant();
        return std::max({std::abs(across), std::abs(along), std::abs(across + along)});
    }

private:
    constexpr int slant() const { return y - (x + (x & 1)) / 2; } // rows of a grid whose third axis is straight
};

}
