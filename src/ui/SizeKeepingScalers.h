#pragma once
#include <string>

namespace engine {
class RectTransform;
}
namespace UI {
class UITextEx;
}

namespace Sub::UI {

// Draws what is in a rectangle larger or smaller, while the rectangle's outline on the screen stays.
struct UIKeepSizeScaler {
    static void scale(engine::RectTransform& target, float scale); // 0: nothing; below it mirrors
};

// Makes a label smaller when a text would be wider than it; never larger again.
struct UITextScaler {
    static void setText(::UI::UITextEx& text, const std::string& str);
};

}
