#include "screens/options/OptionWin.h"
#include "app/Configs.h"
#include "ui/pages/StandIn.h"

namespace Common::OptionWin {

FullscreenWindow::RootFrame* Body::show(TexMngr*, Action onClose, Mode) {
    return FullscreenWindow::StandIn::show("Options", std::move(onClose));
}

}
