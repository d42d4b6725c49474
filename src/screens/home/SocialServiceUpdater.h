#pragma once
#include "engine/Stream.h"

namespace Common {

// What screens do with the platform's game service. Nothing happens before somebody subscribes.
class SocialServiceUpdater {
public:
    using Done = engine::Stream<engine::Unit>;

    static Done login();            // fails where the platform refuses
    static Done logout();           // over two seconds later
    static Done update();           // unlocks what the player has achieved
    static Done showAchievements(); // signed in and up to date
    static Done restorePurchase();  // credits what was paid for and never came

    // Asks for a review in the store; with the flag only a player who may be asked, and only until she has answered.
    static Done launchReview(bool isFlagSet);

    static std::string getAchievementId(const std::string& missionId); // the platform's; empty: it has none
};

}
