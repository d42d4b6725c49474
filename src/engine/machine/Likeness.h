#pragma once
#include "engine/drawing/Picture.h"
#include <string>

namespace engine {

// Walks compare what they see with small copies of it: a quarter of each side.
Picture quarter(const Picture& whole);

// What no longer looks as in its copy, in words; "" where both show the same. Of a whole picture a girl without her
// skirt is less than one who breathes: so each square of 20 x 20 texels counts by itself, and up to a tenth of it may
// differ.
std::string differenceOf(const Picture& now, const Picture& copy);

// The same for a copy that lies in a file. Where something differs, the new one is kept as `next`, and `shown` shows
// both, with what differs in red.
std::string compareWithCopy(const Picture& now, const std::string& copy, const std::string& next,
                            const std::string& shown);

}
