/*
 * Refills a sender's account by the time since his last packet, then grants what it covers.
 */
#include "battle/sync/HitAllowance.h"
#include <algorithm>

float HitAllowance::take(const std::string& sender, float damage, double now) {
    Account& account = accounts_.try_emplace(sender, Account{.since = now}).first->second;
    // An empty account holds 12,000 after two seconds and 30,000 from five on.
    account.left = std::min(PerSecond * Seconds, account.left + PerSecond * float(now - account.since));
    account.since = now;
    const float taken = std::clamp(damage, 0.f, account.left);
    account.left -= taken;
    return taken;
}
