#include "engine/Component.h"
#include "engine/Screen.h"

namespace Debug {

// For scenes that are laid out for a wide screen.
class WideScreen : public engine::Component {
public:
    void created() override {
        before_ = engine::Screen::size();
        engine::Screen::setResolution(1280, 720);
    }
    void destroyed() override { engine::Screen::setResolution(int(before_.x), int(before_.y)); }

private:
    engine::Vector2 before_;
};

}

COMPONENT(Debug::WideScreen)
