#pragma once
#include <cstddef>

// The sanitizers' own, whose header only comes with them. Without them Allocations.cpp has both.
extern "C" {
size_t __sanitizer_get_current_allocated_bytes();
int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                              void (*freed)(const volatile void*));
}
