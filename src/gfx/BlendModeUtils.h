#pragma once

namespace engine {
class Material;
}

namespace Fx::BlendModeUtils {

enum class Mode { Opaque, Cutout, Fade, Transparent };

// A blade, a flame, a glow: its shader draws after all that is solid, and nothing puts another one in its place.
bool isLight(const engine::Material& material);

void setBlendMode(engine::Material& material, Mode blendMode);

}
