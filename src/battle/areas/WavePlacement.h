#pragma once

// Where something is put: around the centre of the map or the player, turned first or moved first. P2C turns it from
// the player to the centre, PLA as the camera looks.
enum class WavePlacement : int {
    CenterAnglePosition,
    PlayerAnglePosition,
    CenterPositionAngle,
    PlayerPositionAngle,
    CenterAnglePositionP2C,
    PlayerAnglePositionP2C,
    CenterPositionAngleP2C,
    PlayerPositionAngleP2C,
    CenterAnglePositionPLA,
    CenterPositionAnglePLA,
    PlayerAnglePositionFix,
    PlayerPositionAngleFix,
};
