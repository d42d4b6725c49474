#pragma once
#include <string>

// What the viewer of figures is set to.
struct MirelAvatarViewerData {
    std::string PersonalityType = "001";
    float ShootingParameterX = 0, ShootingParameterY = 0, CombatParameterX = 0, CombatParameterY = 0;
};
