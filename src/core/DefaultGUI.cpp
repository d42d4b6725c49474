/*
 * Prepares the immediate GUI for a pass, so that panels laid out in a fixed virtual size fill the
 * real screen.
 */
#include "core/DefaultGUI.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Gui.h"

namespace Diagnostics {

engine::Vector2 DefaultGUI::noticeUpdateVariableScreenByOnGUI() {
    using engine::Gui;
    // Static, so the orientation found at the first call stays. A screen of 1440 by 960 gives 720
    // by 480 and a scale of 2 on both axes.
    static const engine::Vector2 virtualScreenSize_g = engine::Screen::width() > engine::Screen::height()
                                                           ? engine::Vector2{WIDTH, HEIGHT}
                                                           : engine::Vector2{HEIGHT, WIDTH};
    Gui::setMatrix({});
    Gui::scaleAbout(engine::Screen::size() / virtualScreenSize_g, {});
    engine::GuiSkin& skin = Gui::skin(); // wide enough for a finger
    skin.verticalScrollbar.fixedWidth = skin.verticalScrollbarThumb.fixedWidth = 40;
    skin.horizontalSliderThumb.fixedWidth = 32;
    return virtualScreenSize_g;
}

}
