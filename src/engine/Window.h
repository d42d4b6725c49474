#pragma once
#include <string>

namespace engine {

struct Picture;

// The window on a desktop. It shows the screen's picture as large as fits, and feeds the input. Resizing and hiding it
// while the game runs is fine.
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
