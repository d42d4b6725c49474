#pragma once
#include <string_view>

namespace Sound {

// Plays sounds by their ids. There is no core player yet, so nothing is heard and the handle is 0.
class Player {
public:
    static int playSE(std::string_view) { return 0; }
};

}
