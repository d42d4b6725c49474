/*
 * Holds the difference between server and device time, which `update` learns and the `Current`
 * methods add to the device's time. The state is shared by the whole process, and
 * `isInitialized_g` decides whether the difference may be used.
 */
#include "core/time/ServerClock.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/machine/Device.h"
#include <vector>

namespace Timer {
namespace {

bool isInitialized_g = false;
int64_t lastUpdateDiffTimestamp_g = 0; // server minus device, in seconds
base::DateTime lastClientTime_g = base::DateTime::min();
std::vector<std::function<void(const std::string&)>> errorNotifer_g;

}

base::DateTime ServerClock::refreshAndGetLastClientTime() {
    // Never goes backwards by itself: if the device is set from 10:00 to 9:00, this stays at 10:00
    // until the device has passed it.
    lastClientTime_g = std::max(lastClientTime_g, engine::device().now());
    return lastClientTime_g;
}

void ServerClock::update(int64_t serverSeconds) {
    int64_t difference = serverSeconds - Statics::getUTS(refreshAndGetLastClientTime());
    int64_t change = difference - lastUpdateDiffTimestamp_g;
    // Negated as unsigned, because the lowest int64_t has no positive counterpart.
    uint64_t size = change < 0 ? 0 - static_cast<uint64_t>(change) : static_cast<uint64_t>(change);
    if (isInitialized_g && size > TIMESTAMP_ERROR_LIMIT) {
        // Everything learnt is forgotten before the handlers run, so the next update is accepted
        // whatever its difference.
        isInitialized_g = false;
        lastUpdateDiffTimestamp_g = 0;
        lastClientTime_g = base::DateTime::min();
        std::string message = "error of timestamp is too large : \n" + std::to_string(size);
        // Goes through a copy, so that a handler may add another without breaking the loop.
        for (auto& handler : std::vector(errorNotifer_g)) handler(message);
        return;
    }
    isInitialized_g = true;
    lastUpdateDiffTimestamp_g = difference;
}

void ServerClock::reset() { isInitialized_g = false; }

base::DateTime ServerClock::CurrentLocal() {
    if (!isInitialized_g) throw Diagnostics::SystemError();
    constexpr int64_t whole = base::DateTime::lastTick / base::TimeSpan::perSecond + 1;
    // Bounds the offset to about the whole range of `DateTime` before it is turned into a time
    // span.
    auto ahead = base::TimeSpan::ofSeconds(std::clamp(lastUpdateDiffTimestamp_g, -whole, whole));
    return Statics::getLocalTime(refreshAndGetLastClientTime() + ahead);
}

base::DateTime ServerClock::CurrentJP() { return Statics::getJPTime(CurrentLocal()); }
int64_t ServerClock::CurrentUTS() { return Statics::getUTS(CurrentLocal()); }

void ServerClock::addErrorNotifer(std::function<void(const std::string&)> handler) {
    errorNotifer_g.push_back(std::move(handler));
}

}
