#pragma once
#include "engine/Math.h"
#include <optional>

namespace Core::Fx {

// Draws the battle aside, in a size of its own. So far only the settings that the graphics presets make.
class OffScreenRenderer {
public:
    static inline std::optional<engine::Vector2> PresetSize;
    static inline std::optional<bool> IsUse16BitFBO;
    static inline std::optional<int> PresetAntiAliasing;
};

}
