#pragma once

namespace engine {

// Gives what is free back to the system, which the heap keeps otherwise. It takes some milliseconds: for phases in
// which nothing moves.
void giveBackMemory();

}
