#pragma once
#include "engine/Math.h"

namespace Diagnostics {

// Panels for developers are laid out for one size of screen and scaled to the real one.
class DefaultGUI {
public:
    static constexpr float WIDTH = 720, HEIGHT = 480, BUTTON_HEIGHT = 40;

    // At the beginning of a pass of the immediate GUI. Answers the size in which to lay out.
    static engine::Vector2 noticeUpdateVariableScreenByOnGUI();
};

}
