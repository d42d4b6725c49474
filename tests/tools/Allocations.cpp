// The sanitizers count allocations. A test program without them counts for itself.
#include "tests/tools/Allocations.h"
#if !__has_feature(address_sanitizer)
#include <cstdlib>
#include <malloc.h>
#include <new>

namespace {

void (*allocated_g)(const volatile void*, size_t) = nullptr;

}

void* operator new(size_t size) {
    void* memory = std::malloc(size);
    if (!memory) throw std::bad_alloc();
    if (allocated_g) allocated_g(memory, size);
    return memory;
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

extern "C" {

size_t __sanitizer_get_current_allocated_bytes() { return mallinfo2().uordblks; }

int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                              void (*)(const volatile void*)) {
    allocated_g = allocated;
    return 1;
}
}
#endif
