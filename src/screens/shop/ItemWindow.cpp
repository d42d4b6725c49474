#include "screens/shop/ItemWindow.h"
#include "app/Configs.h"
#include "ui/pages/StandIn.h"

namespace Common::ItemWin {

FullscreenWindow::RootFrame* ItemWindow::create(TexClusterForImage::ManagerRoot*,
                                                std::function<void(ItemWindow*)> onClose) {
    return FullscreenWindow::StandIn::show(Configs::getMessageStr("ITEM_WINDOW_MSG_TITLE"), [onClose] {
        if (onClose) onClose(nullptr);
    });
}

}
