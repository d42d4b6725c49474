/*
 * Gives the game one static front for its version, the device, system dialogs, preferences and the
 * enciphering of credentials. Most calls go straight on to the platform classes or the engine.
 * What is worked out here is the reading of the version string, the memory classes and the check
 * on deciphered text. Nothing is kept between calls but the compiled version pattern.
 */
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "platform/AppCoreInfo.h"
#include "platform/DevicePreferences.h"
#include "platform/NativeDialog.h"

using engine::device;
using Hvc::AppCoreInfo;
namespace Preferences = engine::Preferences;

std::string AppInfo::getAppVersion() { return AppCoreInfo::getAppVersion(); }
std::string AppInfo::Version() { return getAppVersion(); }

std::string AppInfo::VersionNumber() {
    // Only the first group is returned, so "1.20.3.qa4" gives "1.20.3". A version without three
    // dotted numbers comes back whole.
    static const base::Regex numbers(R"(([0-9]+\.[0-9]+\.[0-9]+).*)");
    const std::string version = Version();
    auto match = numbers.search(version);
    return match ? std::string((*match)[1]) : version;
}

// Cuts off the first three dotted parts and looks at how the rest begins, in any case: "1.2.3.QA5"
// leaves "qa5" and gives QA. With fewer than four parts, as in "1.2.3", or an unknown beginning,
// the build counts as Pub. Invalid is never returned.
AppInfo::DevelopmentType AppInfo::DevType() {
    std::string version = Version();
    for (int part = 0; part < 3; part++) {
        size_t dot = version.find('.');
        if (dot == std::string::npos) return DevelopmentType::Pub;
        version.erase(0, dot + 1);
    }
    version = base::toLower(version);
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

int64_t AppInfo::FreeDiskSpace() { return AppCoreInfo::getFreeDiskSpace(); }
// The number is cast unchecked, so the platform's battery states must keep the order of
// BatteryStat, from 0 for Unknown to 3 for Full.
AppInfo::BatteryStat AppInfo::BatteryStatus() { return BatteryStat(AppCoreInfo::getBatteryState()); }
int AppInfo::BatteryLevel() { return AppCoreInfo::getBatteryLevel(); }
void AppInfo::releseURLCache() { AppCoreInfo::releaseURLCache(); }
int64_t AppInfo::UsedMemorySize() { return AppCoreInfo::getUsedMemorySize(); }
int64_t AppInfo::SystemMemorySize() { return AppCoreInfo::getSystemMemorySize(); }

// Sorts the megabytes into classes whose upper bounds belong to them: 2100 is still Low, 2101 is
// Middle. The checks run upwards, so each one relies on those before it having failed.
AppInfo::MemorySizeType AppInfo::SystemMemorySizeType() {
    const int64_t size = SystemMemorySize();
    if (size <= 1500) return MemorySizeType::VeryLow;
    if (size <= 2100) return MemorySizeType::Low;
    if (size <= 3100) return MemorySizeType::Middle;
    if (size <= 4100) return MemorySizeType::Hi;
    return MemorySizeType::Amazing;
}
// Asks the platform and doesn't use the classes above, so a change to their bounds has no effect
// here.
bool AppInfo::IsLowCapacitySystemMemory() { return AppCoreInfo::isLowCapacitySystemMemory(); }
base::Value AppInfo::DeviceInfo() { return AppCoreInfo::getDeviceInfo(); }
std::string AppInfo::DeviceInfoString() { return AppCoreInfo::getDeviceInfoString(); }
float AppInfo::DisplayRefreshRate() { return AppCoreInfo::getDisplayRefreshRate(); }
std::string AppInfo::Clipboard() { return AppCoreInfo::Clipboard(); }
void AppInfo::Clipboard(const std::string& text) { AppCoreInfo::Clipboard(text); }
// The getter reads the engine's reachability, while the setter below goes to the platform. A value
// that was just set needn't show here at once.
bool AppInfo::IsWifiConnection() { return device().reachability() == engine::Device::Reachability::LocalNetwork; }
void AppInfo::IsWifiConnection(bool on) { AppCoreInfo::setWifiEnable(on); }
bool AppInfo::IsPenDeviceSupported() { return AppCoreInfo::isSPenSupported(); }
bool AppInfo::IsPenDeviceActive() { return AppCoreInfo::isSPenActive(); }

bool AppInfo::alart(const std::string& title, const std::string& msg, const std::string& button,
                    std::function<void()> callback) {
    return AppCoreInfoAlert::show(title, msg, button, std::move(callback));
}
void AppInfo::closeAlart() { AppCoreInfoAlert::close(); }
bool AppInfo::datePicker(const std::string& title, const std::string& decide, const std::string& cancel,
                         std::function<void(bool, const std::string&)> callback) {
    return AppCoreInfoDatePicker::show(title, decide, cancel, std::move(callback));
}
// Closes with false and an empty text, the same pair of values that the picker's callback takes.
void AppInfo::closeDatePicker() { AppCoreInfoDatePicker::close(false, ""); }
void AppInfo::authorizeNotification(std::function<void(bool)> callback) {
    AppCoreInfolLocalNotificationAuthorize::authorize(std::move(callback));
}
void AppInfo::notify(const std::string& msg, int64_t date, int category, const char* ticker) {
    AppCoreInfo::notify(msg, date, category, ticker);
}
void AppInfo::cancelNotifications() { AppCoreInfo::cancelNotifications(); }
void AppInfo::cancelAllNotifications() { AppCoreInfo::cancelAllNotifications(); }
bool AppInfo::openStoreApp(const std::string& appId) { return AppCoreInfo::openStoreApp(appId); }
bool AppInfo::installApp(const std::string& url, std::function<void(int64_t)> progress,
                         std::function<void(bool)> complete) {
    return Hvc::AppCoreInfoAutoAppInstaller::run(url, std::move(progress), std::move(complete));
}

std::string AppInfo::getUID(int id) { return AppCoreInfo::calcUID(id); }

bool AppInfo::hasKey(std::string_view key) { return Preferences::has(key); }
// The true says only that the value was handed to the preferences; whoever needs it on the disk
// must still call Preferences::save().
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
// Two stores are emptied, the engine's preferences and those of the device. Clearing only one
// would leave values behind in the other.
void AppInfo::clearAllPrefs() {
    Preferences::eraseAll();
    Hvc::DevicePreferences::clearAllPrefs();
}

// Enciphers with the key and IV of the deployment, then turns the bytes into Base64 so that they
// can be stored as text. decryptString() undoes both steps in reverse order and needs the same key
// and IV: if either changes, credentials that are already stored can't be read any more.
std::string AppInfo::encryptString(std::string_view val) {
    auto& settings = base::Deployment::get();
    return base::toBase64(base::encryptAes(base::bytesOf(settings.preferenceKey), base::bytesOf(settings.preferenceIv),
                                           base::bytesOf(val)));
}

std::string AppInfo::decryptString(std::string_view val) {
    // An empty text means that nothing is stored. It comes back empty and doesn't count as a
    // failure.
    if (val.empty()) return "";
    auto& settings = base::Deployment::get();
    auto plain = base::decryptAes(base::bytesOf(settings.preferenceKey), base::bytesOf(settings.preferenceIv),
                                  base::fromBase64(val));
    std::string text(plain.begin(), plain.end());
    // Deciphering with a wrong key can by chance end without an error and give random bytes. Those
    // are hardly ever valid UTF-8, and invalid bytes don't survive the way to UTF-16 and back
    // unchanged, so the comparison finds them. Enciphered values must therefore be UTF-8 text, not
    // arbitrary bytes.
    if (base::toUtf8(base::toUtf16(text)) != text) throw base::CodecError("this was no enciphered text");
    return text;
}
