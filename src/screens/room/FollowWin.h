#pragma once
#include "ui/FullscreenWindow.h"

namespace TexClusterForImage {
class ManagerRoot;
}

// Whom the player follows and who follows her.
namespace Common::FollowWin {

// Nobody has built this window yet: one with its name opens.
struct Body {
    // `badgeRefresh` gets what is new when the window closes: messages in the lower 16 bits, followers above.
    static FullscreenWindow::RootFrame* show(TexClusterForImage::ManagerRoot* texMngr, int badgeCount,
                                             std::function<void(int badges)> badgeRefresh);
};

}
