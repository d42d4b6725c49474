#pragma once
#include <cstddef>

namespace base {

// Asks for pages of 2 MB below memory that is about to be filled as a whole. Each page costs its first touch, which can
// take longer than all that is written there. What is too small for them stays as it is.
void useLargePages(void* memory, size_t bytes);

}
