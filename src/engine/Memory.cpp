/*
 * Releases the compiler before trimming, so that heap memory freed there can go back as well.
 */
#include "engine/Memory.h"
#include "engine/GpuRead.h"
#include <malloc.h>

namespace engine {

void giveBackMemory() {
    gpu::releaseCompiler();
    malloc_trim(0);
}

}
