#pragma once
#include <cstdint>

namespace Common {

// Reminds the player, also outside the game, that a slot of the laboratory is done.
class AnalyzeLocalNotification {
public:
    static void notify(int slotId, int64_t readyAt); // seconds since 1970; 0: the slot is empty
    static void cancel(int slotId);
    static void notifyAll();
    static void cancelAll();
    static void clearAll(); // those that the device still shows
};

}
