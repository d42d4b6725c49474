#pragma once
#include "engine/drawing/Gpu.h"

namespace engine::gpu {

// The finest level of a texture, which hardly anybody asks the device for.
void readTexels(Texture texture, int width, int height, uint8_t* rgba);

// Whether nothing can be seen through a texture. Who fills it says so, and says it anew when that changes; others count
// as see-through.
void setSolid(Texture texture, bool isSolid);
bool isSolid(Texture texture);

// What compiling has put by for the next time, which takes two milliseconds more then.
void releaseCompiler();

}
