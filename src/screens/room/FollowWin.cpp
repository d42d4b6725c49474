#include "screens/room/FollowWin.h"
#include "ui/pages/StandIn.h"

namespace Common::FollowWin {

FullscreenWindow::RootFrame* Body::show(TexClusterForImage::ManagerRoot*, int,
                                        std::function<void(int badges)> badgeRefresh) {
    return FullscreenWindow::StandIn::show("Friends", [badgeRefresh] {
        if (badgeRefresh) badgeRefresh(0);
    });
}

}
