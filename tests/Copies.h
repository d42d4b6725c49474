#pragma once
#include <cstdlib>

// How many damaged copies of a file or an answer a test tries. CORVANTHE_COPIES=100000 takes a minute or two.
inline int damagedCopies() {
    const char* wish = std::getenv("CORVANTHE_COPIES");
    return wish ? std::atoi(wish) : 3000;
}
