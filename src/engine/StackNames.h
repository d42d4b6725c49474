#pragma once
#include <span>
#include <string>

namespace engine {

// The functions that these return addresses lie in, one a line. Knows those too that no other file can call.
std::string namesOf(std::span<void* const> stack);

}
