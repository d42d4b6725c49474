/*
 * Fixed colours for use in battles, each given as red, green, blue and alpha.
 */
#pragma once
#include "engine/Math.h"

namespace BattleUtil {

// Beyond 1 it shines.
struct ColorPallet {
    static constexpr engine::Colour shineYellowColor_g{1.5f, 1.5f, 0, 1};
    static constexpr engine::Colour shineBlueColor_g{0, 0, 1.5f, 1};
    static constexpr engine::Colour shineGreenColor_g{0.294f, 1.125f, 0.294f, 1};
    static constexpr engine::Colour shinePinkColor_g{1.5f, 0.1176f, 0.86475f, 1};
    static constexpr engine::Colour shineRedColor_g{1.2945f, 0.117f, 0.3525f, 1};
    static constexpr engine::Colour shineWhiteColor_g{1.153f, 0.872f, 1.718f, 1};
    // In red, green and blue this is twice shineRedColor_g and three times spComboColor3_g: 1.2945
    // * 2 = 0.863 * 3 = 2.589. Changing the hue of one breaks that match. Of the five combo
    // colours only this one goes beyond 1.
    static constexpr engine::Colour spComboColor1_g{2.589f, 0.234f, 0.705f, 1};
    static constexpr engine::Colour spComboColor2_g{0.1f, 0.2353f, 0.9922f, 1};
    static constexpr engine::Colour spComboColor3_g{0.863f, 0.078f, 0.235f, 1};
    static constexpr engine::Colour spComboColor4_g{0.5546f, 0.4062f, 0.6484f, 1};
    static constexpr engine::Colour spComboColor5_g{0.9254f, 0.8745f, 0.1686f, 1};
    static constexpr engine::Colour superArmorColor_g{1.5f, 1.2645f, 0, 1};
    static constexpr engine::Colour invincibleColor_g{0, 1.2f, 1.5f, 1};
};

}
