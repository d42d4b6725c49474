#include "engine/machine/Memory.h"
#include "engine/drawing/GpuRead.h"
#include <malloc.h>
#include <vector>

namespace engine {

static std::vector<void (*)()>& spares() {
    static auto* all = new std::vector<void (*)()>;
    return *all;
}

Spares::Spares(void (*free)()) { spares().push_back(free); }

void giveBackMemory() {
    for (auto* free : spares()) free();
    gpu::releaseCompiler();
    malloc_trim(0);
}

}
