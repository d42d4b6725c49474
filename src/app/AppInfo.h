#pragma once
#include "base/Value.h"
#include <functional>
#include <string>
#include <string_view>

// What the game knows of the device and of its own build, and the small values that it keeps between two starts.
class AppInfo {
public:
    enum class DevelopmentType { Invalid, Pub, Dev, QA, Presentation, Stg };
    enum class BatteryStat { Unknown, Unplugged, Charging, Full };
    enum class MemorySizeType { VeryLow, Low, Middle, Hi, Amazing };

    static std::string getAppVersion();
    static std::string Version();
    static std::string VersionNumber(); // its first three numbers
    static DevelopmentType DevType();   // from its fourth part
    static constexpr bool IsRelease() {
#ifdef CORVANTHE_DEVELOPER_PANEL
        return false;
#else
        return true;
#endif
    }
    static std::string BundleIdentifier();

    static std::string OS();
    static float OSVersion();
    static std::string DiskPath();
    static int64_t FreeDiskSpace(); // bytes
    static BatteryStat BatteryStatus();
    static int BatteryLevel(); // percent
    static void releseURLCache();
    static int64_t UsedMemorySize();
    static int64_t SystemMemorySize(); // megabytes
    static MemorySizeType SystemMemorySizeType();
    static bool IsLowCapacitySystemMemory();
    static base::Value DeviceInfo();
    static std::string DeviceInfoString();
    static float DisplayRefreshRate();
    static std::string Clipboard();
    static void Clipboard(const std::string& text);
    static bool IsWifiConnection();
    static void IsWifiConnection(bool on);
    static bool IsPenDeviceSupported();
    static bool IsPenDeviceActive();

    // Dialogs of the system. False: one is open already, or this system has none.
    static bool alart(const std::string& title, const std::string& msg, const std::string& button,
                      std::function<void()> callback);
    static void closeAlart();
    static bool datePicker(const std::string& title, const std::string& decide, const std::string& cancel,
                           std::function<void(bool, const std::string&)> callback);
    static void closeDatePicker();
    static void authorizeNotification(std::function<void(bool)> callback);
    static void notify(const std::string& msg, int64_t date, int category, const char* ticker);
    static void cancelNotifications();
    static void cancelAllNotifications();

    static std::string getUID(int id);
    static bool openStoreApp(const std::string& appId);
    static bool installApp(const std::string& url, std::function<void(int64_t)> progress,
                           std::function<void(bool)> complete);

    // The preferences. Nothing reaches the disk before they are saved.
    static bool hasKey(std::string_view key);
    static bool saveString(std::string_view key, std::string_view val);
    static std::string loadString(std::string_view key);
    static bool saveInteger(std::string_view key, int val);
    static int loadInteger(std::string_view key, int defVal);
    static void clearAllPrefs();

    // Credentials are kept enciphered. Deciphering throws where the text isn't one that was enciphered here.
    static std::string encryptString(std::string_view val);
    static std::string decryptString(std::string_view val);
};
