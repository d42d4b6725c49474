#pragma once
#include "base/DateTime.h"
#include <string>

namespace TrevokFox {

// Measures installations, sessions and purchases. Here that is a line in the log; no service hears of it.
class TrevokFoxPlugin {
public:
    static constexpr int AndroidAppId = 6542, AndroidEventIdUserCreate = 10735, AndroidEventIdPurchase = 10736;
    static constexpr int MinIntervalToSendSession = 600; // seconds

    static void Init();
    static void TrackInstall(); // once in a process
    static void TrackSession();
    static void TrackSession(base::DateTime current); // every ten minutes at most
    static void SendEventUserCreate(const std::string& userId);
    static void SendEventPurchase(const std::string& userId, int yen, int quantity, const std::string& productId);
};

}
