#pragma once
#include "engine/Math.h"
#include <string>
#include <vector>

namespace Common::Avatar {

// Where the heads of figures are, and in portraits what is called "PaintedHead", as far as more than half of them is on
// the screen: pixels, from the bottom left.
std::vector<engine::Rect> headsOnScreen();

// What is wrong with them: a head that the screen's edge cuts, one below a word or a button, or fewer than that many.
// Nothing when each of them is free.
std::string troubleWithHeads(size_t least);

}
