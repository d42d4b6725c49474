#pragma once
#include <functional>
#include <string>

namespace engine {
class RectTransform;
}

namespace Pages::Frame::HomeTop::CfgMenu::TextEntry {

// Where the player types her name or a comment. Nobody has built this window yet: it takes the text that it begins
// with, or else the name that the game proposes.
struct Body {
    enum class Mode { Name, Comment };
    using Submit = std::function<void(const std::string& text)>;
    static void createForTutorial(engine::RectTransform*, Mode, const std::string& text, const Submit& submit) {
        submit(text.empty() ? "Pilot" : text);
    }
};

}
