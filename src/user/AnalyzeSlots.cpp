/*
 * Keeps the end time of each laboratory slot, as server orders report it, and answers from the
 * server's clock whether a slot is open. A slot is open once its end has passed, and 0 counts as
 * long past.
 */
#include "user/AnalyzeSlots.h"
#include "app/AnalyzeLocalNotification.h"
#include "core/Diagnostics.h"
#include "core/time/ServerClock.h"
#include "net/webapi/records/CommonEvent.h"
#include <algorithm>

namespace UserData {

constexpr int64_t slotLimit = 64; // far above what any laboratory has

bool AnalyzeSlots::CanAnalyze() const {
    if (endAt_.empty()) return false;
    int64_t now = Timer::ServerClock::CurrentUTS();
    // A slot that ends this very second is still busy.
    return std::ranges::any_of(endAt_, [now](int64_t endAt) { return endAt < now; });
}

bool AnalyzeSlots::isSlot(int index) const {
    if (index >= 0 && static_cast<size_t>(index) < endAt_.size()) return true;
    Diagnostics::Error::warn("invalid index:" + std::to_string(index));
    return false;
}

bool AnalyzeSlots::isOpen(int index) const {
    return isSlot(index) && endAt_[static_cast<size_t>(index)] < Timer::ServerClock::CurrentUTS();
}

int64_t AnalyzeSlots::endAt(int index) const {
    if (!isSlot(index)) return -1;
    int64_t endAt = endAt_[static_cast<size_t>(index)];
    // Past ends are reported as 0, the same as a slot with nothing in it.
    return endAt < Timer::ServerClock::CurrentUTS() ? 0 : endAt;
}

void AnalyzeSlots::refresh(const WebApi::Records<WebApi::Decoder::CommonAnalyzeOrderType>& orders) {
    for (WebApi::Decoder::CommonAnalyzeOrderType order : orders) refresh(order);
}

void AnalyzeSlots::refresh(const WebApi::Decoder::CommonAnalyzeOrderType& order) {
    int64_t index = order.OrderIndex();
    // Bounds the resize below against a wild index.
    if (index < 0 || index >= slotLimit) return Diagnostics::Error::warn("invalid index:" + std::to_string(index));
    // Index 4 in a list of 2 makes 5 slots; 2 and 3 start open.
    if (static_cast<size_t>(index) >= endAt_.size()) endAt_.resize(static_cast<size_t>(index) + 1);
    int64_t endAt = order.Status() != 0 ? order.ReadyAt() : 0;
    endAt_[static_cast<size_t>(index)] = endAt;
    Common::AnalyzeLocalNotification::notify(static_cast<int>(index), endAt);
}

}
