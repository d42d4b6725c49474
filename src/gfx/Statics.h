#pragma once
#include "engine/drawing/Texture.h"

namespace Fx::Statics {

// A picture that no longer changes. `isDestroy`: the target isn't needed any more.
engine::Ref<engine::Texture2D> convertTexture2DFromRenderTexture(engine::RenderTexture& src, bool isDestroy);

}
