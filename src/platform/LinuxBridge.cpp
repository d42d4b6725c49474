/*
 * Plays the phone's side on Linux. A call joins class and method to one name, finds it in a table
 * of plain functions and returns what that function gives. Facts come from the engine's device,
 * actions go to the clipboard, the link opener, the local store or the world, and services that
 * don't exist here are ignored or get a fixed answer. Sign-in and sign-out return nothing at once
 * and report through send afterwards. A name outside the table throws Missing, which
 * Platform::attempt turns into its caller's fallback.
 */
#include "platform/LinuxBridge.h"
#include "app/Configs.h"
#include "base/Log.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include "platform/LinkOpener.h"
#include "platform/LocalStore.h"
#include "tables/PregameMessageTableAccessor.h"
#include "ui/windows/Toast.h"
#include <cmath>
#include <fstream>
#include <unistd.h>

namespace Platform {
namespace {

using base::Value;
using Arguments = Bridge::Arguments;

// The object in the game that takes the answers sent later; while none has this name, deliver logs
// a warning instead.
constexpr const char* receiver = "NativeReceiver";

// For methods whose result the game awaits as a message: the call itself returns an empty value,
// and the text arrives through the main thread's queue. Even a plain "failure" must be sent, or
// the game would get no answer to its request.
Value later(const char* method, const char* text) {
    send(receiver, method, text);
    return {};
}

// Packs level and state into one number, as AppCoreInfo takes it apart: half full with state 2 is
// 50 | 2 << 8 = 562, of which 562 & 0xFF is 50 and 562 >> 8 is 2.
int batteryWord() {
    float level = engine::device().batteryLevel();
    // A negative level stands for no battery and is caught before the packing, where its sign bits
    // would spill into the state.
    if (level < 0) return 100 | int(engine::Device::Battery::Full) << 8; // a machine without one
    return int(std::lround(level * 100)) | int(engine::device().battery()) << 8;
}

// Linux lists sizes in this file in pages, the whole address space first and the part held in
// memory second; the first is read only to get past it. With pages of 4096 bytes, 25600 of them
// give 102400. If the file can't be read, the result is 0.
int64_t usedKilobytes() {
    int64_t pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * sysconf(_SC_PAGESIZE) / 1024;
}

// For calls that have no effect here. They still need their line in the table: without it the call
// would throw Missing instead of returning an empty value.
Value ignored(const Arguments&) { return {}; }

// Windows close with the same key, and one press too many would end the game.
void quitIfAskedTwice() {
    constexpr double Haste = 0.6, Patience = 2; // s; who hastens out of windows hasn't read it yet
    // Starting at minus Patience makes even a press at time 0 count as a first one: 0 - (-2) is 2,
    // which is no longer below Patience.
    static double last = -Patience;
    // Each press replaces the last one, whatever comes of it. Presses at 10.0, 10.3 and 11.3 s
    // show the message, show it again after 0.3 s, and quit after 1.0 s. The time is unscaled, so
    // a slowed or paused game doesn't stretch the limits.
    const double now = engine::Time::unscaledTime(), since = now - std::exchange(last, now);
    // Without a toast root the message couldn't be shown and the player would wait for nothing, so
    // the first press quits.
    if ((since >= Haste && since < Patience) || !Common::Toast::Root::Inst()) return engine::World::quit();
    Common::Toast::Root::show(Common::Toast::Mode::Normal,
                              Singleton<PregameMessageTableAccessor>::Instance()->getMessage("QUIT_AGAIN"), false);
}

using Answer = Value (*)(const Arguments&);
// Built once, at the first call. The keys are views of literals, which live as long as the
// program, and the answers are plain function pointers, so their lambdas can't capture anything.
// Where an action has no result, the comma runs it first and then yields an empty Value. Answers
// that use a[0] expect the caller to pass a text as the first argument.
const std::unordered_map<std::string_view, Answer>& answers() {
    // clang-format off
    static const std::unordered_map<std::string_view, Answer> all = {
        {"net.inc.halvec.appinfo.DeviceInformation.getBatteryStatus", [](const Arguments&) -> Value { return batteryWord(); }},
        {"net.inc.halvec.appinfo.DeviceInformation.getUsedMemorySize", [](const Arguments&) -> Value { return usedKilobytes(); }},
        {"net.inc.halvec.appinfo.DeviceInformation.getDisplayRefreshRate", [](const Arguments&) -> Value { return engine::device().refreshRate; }},
        {"net.inc.halvec.appinfo.DeviceInformation.getSafeAreaPlugin", [](const Arguments&) -> Value {
            // A bare list without names, so the order x, y, width, height is all that tells the
            // numbers apart.
            auto& a = engine::device().safeArea;
            return Value::list({a.x, a.y, a.width, a.height});
        }},
        {"net.inc.halvec.appinfo.Clipboard.get", [](const Arguments&) -> Value { return engine::device().clipboard(); }},
        {"net.inc.halvec.appinfo.Clipboard.set", [](const Arguments& a) -> Value { return engine::device().setClipboard(std::string(a[0].asText())), Value(); }},
        {"net.inc.halvec.appinfo.LocalNotification.notify", ignored},
        {"net.inc.halvec.appinfo.LocalNotification.cancel", ignored},
        {"net.inc.halvec.appinfo.LocalNotification.cancelAll", ignored},
        {"net.inc.halvec.appinfo.SPenSupport.isSupported", [](const Arguments&) -> Value { return false; }},
        {"net.inc.halvec.appinfo.GooglePlayServiceCheck.check", [](const Arguments&) -> Value { return 1; }}, // none here

        {"jp.trevok.mirel.AppHelper.getPurchaseType", [](const Arguments&) -> Value { return 0; }},
        {"jp.trevok.mirel.AppHelper.getScreenLockMode", [](const Arguments&) -> Value { return "true"; }},
        {"jp.trevok.mirel.AppHelper.isWakeLock", [](const Arguments&) -> Value { return engine::device().sleepTimeout < 0; }},
        {"jp.trevok.mirel.AppHelper.AcquireWakeLock", [](const Arguments&) -> Value { return engine::device().sleepTimeout = -1, true; }},
        {"jp.trevok.mirel.AppHelper.ReleaseWakeLock", [](const Arguments&) -> Value { return engine::device().sleepTimeout = -2, true; }},
        {"jp.trevok.mirel.AppHelper.quit", [](const Arguments&) -> Value { return quitIfAskedTwice(), Value(); }},
        {"jp.trevok.mirel.AppHelper.quitForce", [](const Arguments&) -> Value { return engine::World::quit(), Value(); }},
        {"jp.trevok.mirel.AppHelper.quitChange", [](const Arguments&) -> Value { return engine::World::quit(), Value(); }},
        {"jp.trevok.mirel.AppHelper.GetInstallReferrerAtInstall", ignored}, // nobody has sent the player here
        {"jp.trevok.mirel.AppHelper.CheckReferrerSendToAppBrowser", [](const Arguments&) -> Value { return false; }},
        {"jp.trevok.mirel.AppHelper.BootBrowserIntent", [](const Arguments& a) -> Value { return LinkOpener::open(std::string(a[0].asText())), Value(); }},
        {"jp.trevok.mirel.TobuApiHelper.GoGooglePlayMyself", [](const Arguments&) -> Value { return LinkOpener::open(Configs::WebApiHostName() + "/update.html"), Value(); }},
        {"jp.trevok.mirel.TobuApiHelper.OpenURL", [](const Arguments& a) -> Value { return LinkOpener::open(std::string(a[0].asText())), Value(); }},
        {"jp.trevok.mirel.AppHelper.checkInstallPackage", [](const Arguments&) -> Value { return 0; }},
        {"jp.trevok.mirel.AppHelper.checkPermissionOfNotification", [](const Arguments&) -> Value { return true; }},
        {"jp.trevok.mirel.AppHelper.sendAdidWithUid", [](const Arguments&) -> Value { return base::log("attribution: the account is known"), Value(); }},
        {"jp.trevok.mirel.AppHelper.copyToClipboard", [](const Arguments& a) -> Value { return engine::device().setClipboard(std::string(a[0].asText())), Value(); }},
        {"jp.trevok.mirel.AppHelper.setEnableBackKey", ignored},
        {"jp.trevok.mirel.AppHelper.setOrientation", ignored},
        {"jp.trevok.mirel.AppHelper.ResetStartParams", ignored},
        {"jp.trevok.mirel.AnalyticsHelper.trackPageView", ignored},
        {"jp.trevok.mirel.LocalNotificationAlarmReceiver.setup", ignored},
        {"jp.trevok.mirel.LocalNotificationPlugin.Register", ignored},
        {"jp.trevok.mirel.LocalNotificationPlugin.Cancel", ignored},
        {"jp.trevok.mirel.LocalNotificationPlugin.CancelAll", ignored},
        {"jp.trevok.mirel.LocalNotificationPlugin.clearLocalNotification", ignored},
        {"jp.trevok.mirel.InAppBillingHelper.requestMarket", [](const Arguments& a) -> Value { return LocalStore::requestMarket(std::string(a[0].asText())), Value(); }},
        {"jp.trevok.mirel.InAppBillingHelper.restorePurchasedItem", [](const Arguments&) -> Value { return LocalStore::restorePurchasedItem(), Value(); }},

        {"jp.trevok.mirel.NetworkHelper.getUniqueId", [](const Arguments&) -> Value { return engine::device().id; }},
        {"jp.trevok.mirel.NetworkHelper.getVersionCode", [](const Arguments&) -> Value { return 1; }},
        {"jp.trevok.mirel.NetworkHelper.getVersionName", [](const Arguments&) -> Value { return engine::device().appVersion; }},
        {"jp.trevok.mirel.NetworkHelper.setSidToken", ignored},
        {"jp.trevok.mirel.NetworkHelper.setHost", ignored},
        {"jp.trevok.mirel.NetworkHelper.getDefaultUserAgent", [](const Arguments&) -> Value { return "Corvanthe/" + engine::device().appVersion + " (Linux)"; }},
        {"jp.trevok.mirel.NetworkHelper.IsNetworkConnected", [](const Arguments&) -> Value { return engine::device().reachability() != engine::Device::Reachability::None; }},
        {"jp.trevok.libs.Cookie.setCookieToken", ignored},
        {"jp.trevok.libs.fcm.TrevokFCMHelper.getToken", [](const Arguments&) -> Value { return ""; }}, // no push service
        {"jp.trevok.libs.fcm.TrevokFCMHelper.unsubscribeOshirase", ignored},
        {"jp.trevok.mirel.GooglePlayGamesPlugin.signin", [](const Arguments&) { return later("OnCompleteSignInGameService", "failure"); }},
        {"jp.trevok.mirel.GooglePlayGamesPlugin.signout", [](const Arguments&) { return later("OnCompleteSignOutGameService", "failure"); }},
        {"jp.trevok.mirel.GooglePlayGamesPlugin.isSignedIn", [](const Arguments&) -> Value { return false; }},
        {"jp.trevok.mirel.GooglePlayGamesPlugin.isConnected", [](const Arguments&) -> Value { return false; }},
        {"jp.trevok.mirel.GooglePlayGamesPlugin.isGooglePlayServicesAvailable", [](const Arguments&) -> Value { return false; }},
    };
    // clang-format on
    return all;
}

}

Value LinuxBridge::call(std::string_view type, std::string_view method, Arguments arguments) {
    // The key has the form of the table's, such as "net.inc.halvec.appinfo.Clipboard.get"; upper
    // and lower case count.
    std::string name = std::string(type) + "." + std::string(method);
    auto it = answers().find(name);
    // Thrown rather than answered with an empty value, so that callers can tell an unknown method
    // from one that returns nothing.
    if (it == answers().end()) throw Missing("this system has no " + name);
    return it->second(arguments);
}

Value LinuxBridge::field(std::string_view type, std::string_view name) {
    // No field is known on this system, so every read needs a fallback at the caller.
    throw Missing("this system has no " + std::string(type) + "." + std::string(name));
}

}
