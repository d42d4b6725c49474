#pragma once
#include <functional>
#include <optional>
#include <string>

namespace engine {
class RectTransform;
}

// What the server and the store answer to somebody who wants to buy gems, and what she is told.
namespace Common::GemShopWin {

using PurchaseAction = std::function<void()>;

namespace CanPurchaseStatus {

enum class State {
    Success,
    ErrorAgeNotSet,
    ErrorAgeIsNotReached,
    ErrorPasswordMismatch,
    ErrorReachingUpperLimit,
    ErrorOveruseStopper, // she may go on
};
inline bool isSucress(int64_t status) { return status == 0; }
void check(int64_t status, const PurchaseAction& onThrough, const PurchaseAction& onBlock,
           engine::RectTransform* parent = nullptr);
void openErrorWin(int64_t status, const PurchaseAction& onBlock, const PurchaseAction& onThrough,
                  engine::RectTransform* parent = nullptr);

}

namespace InappbilingStatus {

enum class State { Success, Error, Restore, PaymentConfirmed };
inline bool isSucress(int64_t status) { return status == 0; }
void openErrorWin(int64_t status, const PurchaseAction& onClose, engine::RectTransform* parent = nullptr);

}

namespace ExpireCheck {

bool isExpire(std::optional<int64_t> expireAt); // seconds since 1970
void openErrorWin(const PurchaseAction& action, engine::RectTransform* parent = nullptr);
std::string getDurationText(int64_t expireAt); // how long it is still sold; nothing for 0

}

}
