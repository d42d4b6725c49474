/*
 * Schedules one device notification for each of four slots, under the ids 4000 to 4003. notify()
 * replaces what its slot had or cancels it, and the methods for all slots go through the same ids.
 * The end times come from UserStatus.
 */
#include "app/AnalyzeLocalNotification.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "platform/Native.h"
#include "user/UserStatus.h"

namespace Common {

static constexpr int firstId = 4000;
static constexpr int slots = 4;

void AnalyzeLocalNotification::notify(int slotId, int64_t readyAt) {
    if (readyAt <= 0) return cancel(slotId);
    auto options = Singleton<Config::OptionParameters>::Instance();
    // Both settings must be on, the one for these notifications and the one for notifications at
    // large.
    if (!options->IsAnalyzeNotification.value() || !options->IsPushNotification.value()) return;
    const base::TimeSpan left = base::DateTime::fromUnix(readyAt) - Timer::ServerClock::CurrentLocal();
    if (left.ticks <= 15 * base::TimeSpan::perSecond) return cancel(slotId); // that is no time to leave the game
    // Rounds up, so that the message never comes before the slot is done: 15.2 seconds left become
    // 16.
    const int seconds = int((left.ticks + base::TimeSpan::perSecond - 1) / base::TimeSpan::perSecond);
    // The slot's earlier notification goes first, so that a new end time doesn't leave two.
    Native::CancelLocalNotification(firstId + slotId);
    Native::RegisterLocalNotification(
        firstId + slotId, Configs::getMessageStr("SYSTEM_MSG_GAME_TITLE"),
        base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_ORDER_REMAIN_NOTIFICATION"), slotId + 1), seconds);
}

void AnalyzeLocalNotification::cancel(int slotId) { Native::CancelLocalNotification(firstId + slotId); }

void AnalyzeLocalNotification::notifyAll() {
    for (int slot = 0; slot < slots; slot++) notify(slot, UserStatus::Instance()->analyzeSlots.endAt(slot));
}

void AnalyzeLocalNotification::cancelAll() {
    for (int slot = 0; slot < slots; slot++) cancel(slot);
}

void AnalyzeLocalNotification::clearAll() {
    for (int slot = 0; slot < slots; slot++) Native::ClearLocalNotification(firstId + slot);
}

}
