#include "engine/Component.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"

namespace Debug {

// For scenes that are laid out for a wide screen.
class WideScreen : public engine::Component {
public:
    void created() override { engine::Screen::setDeviceSize(1280, 720); }
    void destroyed() override { engine::Screen::setDeviceSize(width_, height_); }

private:
    const int width_ = engine::device().width, height_ = engine::device().height;
};

}

COMPONENT(Debug::WideScreen)
