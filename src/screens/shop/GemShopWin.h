#pragma once
#include "ui/pages/StandIn.h"

namespace Common::GemShopWin {

// The window that sells gems. Nobody has built it yet: a window with its name opens.
struct Body {
    static inline bool IsReprocceingPurchasing = false; // purchases of an earlier start are being finished
    static void setReprocceingPurchasing(bool on) { IsReprocceingPurchasing = on; }
    static void create(TexClusterForImage::ManagerRoot*) { FullscreenWindow::StandIn::show("Gems"); }
};

}
