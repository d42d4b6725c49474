#pragma once
#include "ui/pages/StandIn.h"

namespace Pages::Frame::HomeTop::AnalyzeWin {

// The window in which cubes are analysed. Nobody has built it yet: a window with its name opens.
struct AnalyzeWindow {
    static void create(TexClusterForImage::ManagerRoot*, std::function<void()> onClose, bool /*isTutorial*/) {
        Common::FullscreenWindow::StandIn::show("Analysis", std::move(onClose));
    }
};

}
