#pragma once

namespace Common::GemShopWin {

// The window that sells gems. Nobody has built it yet.
struct Body {
    static inline bool IsReprocceingPurchasing = false; // purchases of an earlier start are being finished
    static void setReprocceingPurchasing(bool on) { IsReprocceingPurchasing = on; }
};

}
