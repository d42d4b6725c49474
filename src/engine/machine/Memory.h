#pragma once

namespace engine {

// Gives what is free back to the system, which the heap keeps otherwise. It takes some milliseconds: for phases in
// which nothing moves.
void giveBackMemory();

// What is kept in case that it is used again. `free` lets it go when memory is given back.
struct Spares {
    explicit Spares(void (*free)());
};

}
