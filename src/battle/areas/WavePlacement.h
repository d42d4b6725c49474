#pragma once
#include "base/EnumNames.h"

// Where something is put: around the centre of the map or the player, turned first or moved first. P2C turns it from
// the player to the centre, PLA as the camera looks.
enum class WavePlacement : int {
#define PLACEMENT(name, number, what) name = number,
#include "battle/areas/WavePlacements.def"
#undef PLACEMENT
};
ENUM_NAMES(WavePlacement, {"CenterAnglePosition", 0}, {"PlayerAnglePosition", 1}, {"CenterPositionAngle", 2},
           {"PlayerPositionAngle", 3}, {"CenterAnglePositionP2C", 4}, {"PlayerAnglePositionP2C", 5},
           {"CenterPositionAngleP2C", 6}, {"PlayerPositionAngleP2C", 7}, {"CenterAnglePositionPLA", 8},
           {"CenterPositionAnglePLA", 9}, {"PlayerAnglePositionFix", 10}, {"PlayerPositionAngleFix", 11})
