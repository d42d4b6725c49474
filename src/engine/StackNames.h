#pragma once
#include <span>
#include <string>

namespace engine {

// The functions that these return addresses lie in, one a line. Knows those too that no other file can call.
std::string namesOf(std::span<void* const> stack);

// Who called. Keeping it costs microseconds, naming it milliseconds: only who prints it asks for the names.
struct CallStack {
    void* places[32];
    int depth = 0;

    static CallStack here();
    std::string names() const { return namesOf(std::span(places, size_t(depth))); }
};

}
