#pragma once
#include <string>

namespace engine {

struct Picture;

// The window on a desktop. It gives the screen its own pixels, shows the screen's picture, and feeds the input.
// Resizing and hiding it while the game runs is fine, and F11 and Alt+Enter switch to the whole display and back. The
// next one opens as the last was left.
class Window {
public:
    // Null when there is no display. Throws where there is one, but its driver can't show the game.
    static Window* open(const std::string& title);
    ~Window();

    bool update(); // events; false when the player has closed it
    void show();   // the frame's picture
    bool isHidden() const;
    bool isAway() const; // the player looks at something else, and nobody plays with her
    void setIcon(const Picture& picture);

private:
    Window() = default;
    struct Parts;
    Parts* parts_ = nullptr;
};

}
