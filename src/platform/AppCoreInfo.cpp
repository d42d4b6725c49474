/*
 * Answers questions about the device and passes orders to the platform. Some answers come straight
 * from engine::device(); the others go over the bridge, where ask() fetches a value and tell()
 * sends an order and drops its result. Both run setup() first and give Platform::attempt a
 * fallback. Three values are cached at file scope without a lock.
 */
#include "platform/AppCoreInfo.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include "platform/AndroidPath.h"
#include "platform/AppPlugin.h"
#include "platform/Bridge.h"
#include "platform/DevicePreferences.h"
#include <limits>
#include <optional>

namespace Hvc {
namespace {

// Ends in a dot because the type's name is appended as it is.
const std::string package = "net.inc.halvec.appinfo.";

// Before the first operation of each run.
void setup() { [[maybe_unused]] static const bool isMarked = DevicePreferences::saveString("exists", "0"); }

// Picks the accessor by T at compile time. Types other than bool, string and float are read as a
// 64-bit integer and converted, so a double would lose its fraction without a branch of its own.
template <class T>
T ask(const char* type, const char* method, T fallback) {
    // Cheap to repeat: the static inside it lets the write happen once per run.
    setup();
    return Platform::attempt<T>(
        [&]() -> T {
            base::Value answer = Platform::Bridge::Instance().call(package + type, method);
            if constexpr (std::is_same_v<T, bool>)
                return answer.asBool();
            else if constexpr (std::is_same_v<T, std::string>)
                return std::string(answer.asText());
            else if constexpr (std::is_same_v<T, float>)
                return answer.asFloat();
            else
                return T(answer.asInt64());
        },
        fallback, true);
}

// The comma expression discards the answer and returns 0, since attempt<int> needs a value. The
// arguments are moved out, so the call can be made with them only once.
void tell(const char* type, const char* method, Platform::Bridge::Arguments arguments = {}) {
    setup();
    Platform::attempt<int>(
        [&] { return Platform::Bridge::Instance().call(package + type, method, std::move(arguments)), 0; }, 0, true);
}

// Empty means not asked yet, as null does for the next one. The optional keeps "not asked" apart
// from "not supported".
std::string diskPathCache_g;
base::Value devInfoCache_g;
std::optional<bool> isSPenSupported_g;

}

std::string AppCoreInfo::getAppVersion() { return engine::device().appVersion; }

std::string AppCoreInfo::getDiskPath() {
    setup();
    if (diskPathCache_g.empty()) diskPathCache_g = AndroidPath::getDir(AndroidPath::Dir::ActivityExternalFiles);
    return diskPathCache_g;
}

int64_t AppCoreInfo::getFreeDiskSpace() {
    auto bytes = engine::Files::freeBytes(getDiskPath());
    // An unknown amount counts as unlimited, so a comparison with a needed size doesn't fail for
    // lack of an answer.
    return bytes ? int64_t(*bytes) : std::numeric_limits<int64_t>::max();
}

int AppCoreInfo::getBatteryStatus() { return ask<int>("DeviceInformation", "getBatteryStatus", 0x364); }
int64_t AppCoreInfo::getUsedMemorySize() { return ask<int64_t>("DeviceInformation", "getUsedMemorySize", 0) * 1024; }
int64_t AppCoreInfo::getSystemMemorySize() { return engine::device().memoryMegabytes; }
float AppCoreInfo::getDisplayRefreshRate() {
    // Never below 1, so a caller can divide by it: a reported 0 becomes 1.
    return std::max(ask<float>("DeviceInformation", "getDisplayRefreshRate", 60), 1.f);
}
engine::Vector2 AppCoreInfo::getRealScreenSize() {
    return {float(engine::device().width), float(engine::device().height)};
}

const base::Value& AppCoreInfo::getDeviceInfo() {
    setup();
    auto& d = engine::device();
    // Filled once and then kept, so later changes of the device's data don't show. Callers get a
    // reference to this cache.
    if (devInfoCache_g.isNull())
        devInfoCache_g = base::Value::map({{"operatingSystem", d.operatingSystem},
                                           {"deviceModel", d.model},
                                           {"deviceName", d.name},
                                           {"graphicsDeviceName", d.graphics},
                                           {"graphicsDeviceVendor", ""},
                                           {"processorType", d.processor},
                                           {"graphicsMemorySize", d.graphicsMegabytes},
                                           {"systemMemorySize", getSystemMemorySize()}});
    return devInfoCache_g;
}

std::string AppCoreInfo::getDeviceInfoString() {
    std::string all;
    // What isn't text is read as an integer, so new entries must be one or the other. A line looks
    // like "systemMemorySize = 4096".
    for (auto [key, value] : getDeviceInfo().asMap())
        all += key.string() + " = " + (value.isText() ? std::string(value.asText()) : std::to_string(value.asInt64())) +
               "\n";
    return all;
}

std::string AppCoreInfo::Clipboard() { return ask<std::string>("Clipboard", "get", ""); }
void AppCoreInfo::Clipboard(const std::string& text) { tell("Clipboard", "set", {text}); }
void AppCoreInfo::notify(const std::string& msg, int64_t date, int category, const char* ticker) {
    // Without a ticker the message itself takes its place.
    tell("LocalNotification", "notify", {msg, date, category, ticker ? ticker : msg.c_str()});
}
void AppCoreInfo::cancelNotifications() { tell("LocalNotification", "cancel"); }
void AppCoreInfo::cancelAllNotifications() { tell("LocalNotification", "cancelAll"); }
bool AppCoreInfo::openStoreApp(const std::string& appId) {
    tell("OpenStore", "openApp", {appId});
    // Says only that the order was given, since tell() drops the outcome.
    return true;
}

bool AppCoreInfo::isSPenSupported() {
    // Asked once per run; a fallback of false is kept like a real answer.
    if (!isSPenSupported_g) isSPenSupported_g = ask("SPenSupport", "isSupported", false);
    return *isSPenSupported_g;
}
bool AppCoreInfo::isSPenActive() {
    // Doesn't ask for support itself: until isSPenSupported() has been called, this is false.
    return isSPenSupported_g && *isSPenSupported_g && ask("SPenSupport", "isActive", false);
}
void AppCoreInfo::setWifiEnable(bool on) { tell("WifiSwitch", "enable", {on}); }

std::string AppCoreInfo::calcUID(int id) {
    // Four numbers of 8 hexadecimal digits and the closing zero: 4 * 8 + 1 = 33. Padding keeps the
    // length fixed: 1, 2, 3 and 255 give "000000010000000200000003000000ff".
    char text[33];
    snprintf(text, sizeof text, "%08x%08x%08x%08x", AppPlugin::uidCalc1(id), AppPlugin::uidCalc2(id),
             AppPlugin::uidCalc3(id), AppPlugin::uidCalc4(id));
    return text;
}

}
