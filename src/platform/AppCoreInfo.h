#pragma once
#include "base/Value.h"
#include "engine/Math.h"
#include <string>

// Facts of the device and what its system does for the game. A call that fails gives the fallback that stands beside
// it.
namespace Hvc {

class AppCoreInfo {
public:
    static std::string getAppVersion();
    static std::string getDiskPath();
    static int64_t getFreeDiskSpace(); // bytes; more than anyone needs when the system can't tell
    static int getBatteryStatus();     // level in the low 8 bits, state above; full when unknown
    static int getBatteryLevel() { return getBatteryStatus() & 0xFF; }
    static int getBatteryState() { return getBatteryStatus() >> 8 & 0xFF; }
    static int64_t getUsedMemorySize();   // bytes; 0
    static int64_t getSystemMemorySize(); // megabytes, read once
    static bool isLowCapacitySystemMemory() { return getSystemMemorySize() < 1000; }
    static float getDisplayRefreshRate(); // at least 1; 60
    static engine::Vector2 getRealScreenSize();
    static const base::Value& getDeviceInfo(); // a map, made once
    static std::string getDeviceInfoString();
    static void releaseURLCache() {}

    static std::string Clipboard();
    static void Clipboard(const std::string& text);
    static void notify(const std::string& msg, int64_t date, int category, const char* ticker);
    static void cancelNotifications();
    static void cancelAllNotifications();
    static bool openStoreApp(const std::string& appId); // always true
    static bool isSPenSupported();                      // asked once
    static bool isSPenActive();
    static void setWifiEnable(bool on);

    // An id of this device for a purpose: the same at each start, and nothing can be read from it.
    static std::string calcUID(int id);
};

}
