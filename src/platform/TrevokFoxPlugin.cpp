/*
 * Writes installs, sessions, registrations and purchases to the log. Two function-level statics
 * hold back repeats for as long as the process lives.
 */
#include "platform/TrevokFoxPlugin.h"
#include "base/Log.h"
#include <optional>
#include <utility>

namespace TrevokFox {

void TrevokFoxPlugin::Init() { base::log("attribution: ready"); }

void TrevokFoxPlugin::TrackInstall() {
    static bool IsTrackInstallSent = false;
    // exchange returns the old value: false on the first call, which logs, and true from then on.
    if (!std::exchange(IsTrackInstallSent, true)) base::log("attribution: installed");
}

void TrevokFoxPlugin::TrackSession() { base::log("attribution: session"); }

void TrevokFoxPlugin::TrackSession(base::DateTime current) {
    static std::optional<base::DateTime> NextSessionTime;
    // After a session at 12:00:00, one at exactly 12:10:00 is still dropped; the next must be
    // later.
    if (NextSessionTime && !(*NextSessionTime < current)) return;
    NextSessionTime = current + base::TimeSpan{MinIntervalToSendSession * base::TimeSpan::perSecond};
    TrackSession();
}

void TrevokFoxPlugin::SendEventUserCreate(const std::string&) { base::log("attribution: userreg"); }

// The quantity isn't sent.
void TrevokFoxPlugin::SendEventPurchase(const std::string&, int yen, int, const std::string& productId) {
    base::log("attribution: purchase of " + productId + " for " + std::to_string(yen) + " JPY");
}

}
