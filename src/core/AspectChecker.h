#pragma once
#include "engine/machine/Screen.h"

namespace Common::GameScreen {

class AspectChecker {
public:
    // An upright screen from 3:4 to 9:16.
    static bool isStandardScreen() {
        constexpr float ERROR_RANGE = 0.01f;
        const float ratio = float(engine::Screen::height()) / float(engine::Screen::width());
        return 4.0f / 3 - ERROR_RANGE <= ratio && ratio <= 16.0f / 9 + ERROR_RANGE;
    }
};

}
