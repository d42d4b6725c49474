#pragma once
#include "engine/Gpu.h"

namespace engine::gpu {

// The finest level of a texture, which hardly anybody asks the device for.
void readTexels(Texture texture, int width, int height, uint8_t* rgba);

// What compiling has put by for the next time, which takes two milliseconds more then.
void releaseCompiler();

}
