/*
 * Compares the player's points with the total accounted for so far and records a gain together
 * with its reason.
 */
#include "ui/GachaPtWin.h"
#include "core/Diagnostics.h"
#include "user/UserStatus.h"

namespace Common::GachaPtWin {

static int currentPoints() { return UserStatus::Instance()->resource.GachaPt(); }

void Manager::init() { lastGachaPt_ = currentPoints(); }

void Manager::record(const std::string& factorStr) {
    int points = currentPoints();
    if (points > lastGachaPt_) return record(factorStr, points - lastGachaPt_);
    if (points == lastGachaPt_) return;
    Diagnostics::Error::warn("invalid gacha pt: " + std::to_string(lastGachaPt_) + " -> " + std::to_string(points));
    // A loss is not recorded, but later gains count from the lower total.
    lastGachaPt_ = points;
}

void Manager::record(const std::string& factorStr, int amount) {
    records_.push_back({factorStr, amount});
    // Keeps explained points out of the next difference: from 100, a recorded 30 and a balance of
    // 150 leave 20.
    lastGachaPt_ += amount;
}

}
