#pragma once
#include "engine/Math.h"
#include <string>
#include <vector>

namespace engine {

// A word or a button that can be seen, and where it lies: pixels of the screen, from the bottom left.
struct Written {
    std::string name;
    Rect box;
};
std::vector<Written> writtenOnScreen();

// Where graphics of that name lie, be they transparent or not.
std::vector<Rect> boxesOnScreen(std::string_view name);

}
