#pragma once

namespace engine {
class Material;
}

namespace Fx::BlendModeUtils {

enum class Mode { Opaque, Cutout, Fade, Transparent };

void setBlendMode(engine::Material& material, Mode blendMode);

}
