#pragma once
#include "base/EnumNames.h"

// Where something is put: around the centre of the map or the player, turned first or moved first. P2C turns it from
// the player to the centre, PLA as the camera looks.
enum class WavePlacement : int {
#define PLACEMENT(name, number, what) name = number,
#include "battle/areas/WavePlacements.def"
#undef PLACEMENT
};
inline std::span<const base::EnumName> enumNamesOf(WavePlacement*) {
    static constexpr base::EnumName names[] = {
#define PLACEMENT(name, number, what) {#name, number},
#include "battle/areas/WavePlacements.def"
#undef PLACEMENT
    };
    return names;
}
