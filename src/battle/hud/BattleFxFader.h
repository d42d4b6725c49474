#pragma once
#include "engine/Math.h"
#include <functional>

namespace BattleUI::Fx {

// Colours the picture behind the display.
class BattleFxFader {
public:
    void play(engine::Colour, float, std::function<void()> callback, bool, bool) {
        if (callback) callback();
    }
    void stop(float, std::function<void()> callback) {
        if (callback) callback();
    }
};

}
