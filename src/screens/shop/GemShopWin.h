#pragma once
#include "ui/pages/StandIn.h"
#include <functional>

namespace Common::GemShopWin {

// The window that sells gems. Nobody has built it yet: a window with its name opens.
struct Body {
    using Action = std::function<void()>;
    static inline bool IsReprocceingPurchasing = false; // purchases of an earlier start are being finished
    static void setReprocceingPurchasing(bool on) { IsReprocceingPurchasing = on; }
    static void create(TexClusterForImage::ManagerRoot*, const Action& = {}) {
        FullscreenWindow::StandIn::show("Gems");
    }
    static void createForSeasonal(TexClusterForImage::ManagerRoot*, const Action& = {}) {
        FullscreenWindow::StandIn::show("Gems");
    }
};

}
