/*
 * Rounds the start up and the end down to 2 MB, so memory outside the range is never touched: 3 to
 * 9 MB gives 4 to 8.
 */
#include "base/LargePages.h"
#include <cstdint>
#include <sys/mman.h>

namespace base {

void useLargePages(void* memory, size_t bytes) {
    constexpr uintptr_t page = 2 << 20;
    const uintptr_t from = (reinterpret_cast<uintptr_t>(memory) + page - 1) & ~(page - 1);
    const uintptr_t to = (reinterpret_cast<uintptr_t>(memory) + bytes) & ~(page - 1);
    if (from < to) madvise(reinterpret_cast<void*>(from), to - from, MADV_HUGEPAGE); // a system without them goes on
}

}
