#pragma once
#include "engine/Math.h"
#include <string>
#include <vector>

namespace Common::Avatar {

// Where the heads of all figures are that can be seen: pixels of the screen, from the bottom left.
std::vector<engine::Rect> headsOnScreen();

// What is wrong with them: a head that the screen's edge cuts, one below a word or a button, or fewer than that many.
// Nothing when each of them is free.
std::string troubleWithHeads(size_t least);

}
