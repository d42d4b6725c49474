#pragma once
#include <cstdint>

namespace Common {

// Reminds the player, also outside the game, that a slot of the laboratory is done. Nothing is scheduled until the
// platform's notifications are here.
class AnalyzeLocalNotification {
public:
    static void notify(int /*slotId*/, int64_t /*readyAt*/) {}
};

}
