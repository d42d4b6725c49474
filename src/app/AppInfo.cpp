#include "app/AppInfo.h"
#include "app/Configs.h"
#include "base/Codec.h"
#include "base/Convert.h"
#include "base/Deployment.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include <cmath>
#include <fstream>
#include <unistd.h>

using engine::device;
namespace Preferences = engine::Preferences;

std::string AppInfo::getAppVersion() { return device().appVersion; }
std::string AppInfo::Version() { return getAppVersion(); }

std::string AppInfo::VersionNumber() {
    static const base::Regex numbers(R"(([0-9]+\.[0-9]+\.[0-9]+).*)");
    const std::string version = Version();
    auto match = numbers.search(version);
    return match ? std::string((*match)[1]) : version;
}

AppInfo::DevelopmentType AppInfo::DevType() {
    std::string version = Version();
    for (int part = 0; part < 3; part++) {
        size_t dot = version.find('.');
        if (dot == std::string::npos) return DevelopmentType::Pub;
        version.erase(0, dot + 1);
    }
    for (char& c : version) c = c >= 'A' && c <= 'Z' ? char(c + 32) : c;
    if (version.starts_with("dev")) return DevelopmentType::Dev;
    if (version.starts_with("qa")) return DevelopmentType::QA;
    if (version.starts_with("presentation")) return DevelopmentType::Presentation;
    if (version.starts_with("stg")) return DevelopmentType::Stg;
    return DevelopmentType::Pub;
}

std::string AppInfo::BundleIdentifier() { return base::Deployment::get().package; }

std::string AppInfo::OS() { return device().operatingSystem; }
float AppInfo::OSVersion() { return 28; } // the level of the phone's system that servers know
std::string AppInfo::DiskPath() { return Configs::PersistentDataPath(); }

int64_t AppInfo::FreeDiskSpace() {
    auto bytes = engine::Files::freeBytes(DiskPath());
    return bytes ? int64_t(*bytes) : INT64_MAX; // the system can't tell, which is no full disk
}

AppInfo::BatteryStat AppInfo::BatteryStatus() { return BatteryStat(device().battery()); }
int AppInfo::BatteryLevel() {
    float level = device().batteryLevel();
    return level < 0 ? 100 : int(std::lround(level * 100));
}

void AppInfo::releseURLCache() {}

int64_t AppInfo::UsedMemorySize() {
    int64_t pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * sysconf(_SC_PAGESIZE);
}
int64_t AppInfo::SystemMemorySize() { return device().memoryMegabytes; }

AppInfo::MemorySizeType AppInfo::SystemMemorySizeType() {
    const int64_t size = SystemMemorySize();
    if (size <= 1500) return MemorySizeType::VeryLow;
    if (size <= 2100) return MemorySizeType::Low;
    if (size <= 3100) return MemorySizeType::Middle;
    if (size <= 4100) return MemorySizeType::Hi;
    return MemorySizeType::Amazing;
}
bool AppInfo::IsLowCapacitySystemMemory() { return SystemMemorySizeType() < MemorySizeType::Middle; }

base::Value AppInfo::DeviceInfo() {
    return base::Value::map({{"model", device().model}, {"os", OS()}, {"memory", SystemMemorySize()}});
}
std::string AppInfo::DeviceInfoString() {
    return "model:" + device().model + ", os:" + OS() + ", memory:" + std::to_string(SystemMemorySize());
}
float AppInfo::DisplayRefreshRate() { return device().refreshRate; }
std::string AppInfo::Clipboard() { return device().clipboard(); }
void AppInfo::Clipboard(const std::string& text) { device().setClipboard(text); }
bool AppInfo::IsWifiConnection() { return device().reachability() == engine::Device::Reachability::LocalNetwork; }
void AppInfo::IsWifiConnection(bool) {}
bool AppInfo::IsPenDeviceSupported() { return false; }
bool AppInfo::IsPenDeviceActive() { return false; }

bool AppInfo::alart(const std::string&, const std::string&, const std::string&, std::function<void()>) { return false; }
void AppInfo::closeAlart() {}
bool AppInfo::datePicker(const std::string&, const std::string&, const std::string&,
                         std::function<void(bool, const std::string&)>) {
    return false;
}
void AppInfo::closeDatePicker() {}
void AppInfo::authorizeNotification(std::function<void(bool)> callback) {
    if (callback) callback(false);
}
void AppInfo::notify(const std::string&, int64_t, const std::string&, const std::string&) {}
void AppInfo::cancelNotifications() {}
void AppInfo::cancelAllNotifications() {}
bool AppInfo::openStoreApp(const std::string&) { return false; }
bool AppInfo::installApp(const std::string&, std::function<void(int64_t)>, std::function<void(bool)>) { return false; }

std::string AppInfo::getUID(const std::string& id) {
    auto digest = base::sha256(base::bytesOf(base::Deployment::get().uidSecret + id));
    return base::toHex(digest).substr(0, 32);
}

bool AppInfo::hasKey(std::string_view key) { return Preferences::has(key); }
bool AppInfo::saveString(std::string_view key, std::string_view val) {
    Preferences::setText(key, val);
    return true;
}
std::string AppInfo::loadString(std::string_view key) { return Preferences::getText(key); }
bool AppInfo::saveInteger(std::string_view key, int val) {
    Preferences::setInt(key, val);
    return true;
}
int AppInfo::loadInteger(std::string_view key, int defVal) { return Preferences::getInt(key, defVal); }
void AppInfo::clearAllPrefs() { Preferences::eraseAll(); }

std::string AppInfo::encryptString(std::string_view val) {
    auto& settings = base::Deployment::get();
    return base::toBase64(base::encryptAes(base::bytesOf(settings.preferenceKey), base::bytesOf(settings.preferenceIv),
                                           base::bytesOf(val)));
}

std::string AppInfo::decryptString(std::string_view val) {
    if (val.empty()) return "";
    auto& settings = base::Deployment::get();
    auto plain = base::decryptAes(base::bytesOf(settings.preferenceKey), base::bytesOf(settings.preferenceIv),
                                  base::fromBase64(val));
    std::string text(plain.begin(), plain.end());
    if (base::toUtf8(base::toUtf16(text)) != text) throw base::CodecError("this was no enciphered text");
    return text;
}
