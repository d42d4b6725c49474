#pragma once
#include "engine/machine/Input.h"
#include <string>

namespace engine {

// A text that somebody types, and what the keys do to it. Places count UTF-16 units; a surrogate pair is one step.
struct TextEdit {
    std::u16string text;
    int cursor = 0, mark = 0; // what lies between them is selected
    int limit = 0;            // 0: none
    bool severalLines = false;

    void press(Key key, bool shift, bool control, const std::string& typed);
    void replaceSelection(std::u16string_view by);
};

}
