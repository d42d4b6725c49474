#pragma once
#include "engine/Stream.h"
#include "engine/drawing/Texture.h"

namespace Fx {

// The picture of this frame, as soon as it is complete.
class CapturerFrameBuffer {
public:
    static engine::Stream<engine::Ref<engine::Texture2D>> capturer();
};

}
