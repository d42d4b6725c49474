/*
 * Carries the game's requests to the phone's side by handing the Bridge a helper's type name, a
 * method name and arguments. A request that needs no answer goes through tell(), while flag() and
 * text() read one from AppHelper, and the few that expect a number call ask() themselves. ask()
 * can fail, so it is called only inside Platform::attempt, which puts a fallback in the place of a
 * failed call. Apart from the purchase type, nothing is remembered between calls.
 */
#include "platform/Native.h"
#include "base/Text.h"
#include "base/Value.h"
#include "platform/Bridge.h"

namespace {

using Arguments = Platform::Bridge::Arguments;

// Puts the package before the helper's name, so callers pass the bare class name. A failure passes
// through to the caller.
base::Value ask(const std::string& type, const char* method, Arguments arguments = {}) {
    return Platform::Bridge::Instance().call(std::string(Native::BundleIdentifier) + "." + type, method,
                                             std::move(arguments));
}
// The 0 after the comma only gives attempt() a value to return; the helper's answer is dropped,
// and so is the news that the call failed.
void tell(const std::string& type, const char* method, Arguments arguments = {}) {
    Platform::attempt([&] { return ask(type, method, std::move(arguments)), 0; }, 0);
}
bool flag(const char* method, bool fallback) {
    return Platform::attempt([&] { return ask("AppHelper", method).asBool(); }, fallback);
}
// Empty both where the call fails and where the helper answers null, so callers can't tell these
// apart.
std::optional<std::string> text(const char* method) {
    return Platform::attempt<std::optional<std::string>>(
        [&]() -> std::optional<std::string> {
            base::Value answer = ask("AppHelper", method);
            if (answer.isNull()) return {};
            return std::string(answer.asText());
        },
        {});
}

}

int Native::GetPurchaseType() {
    // Asked until an answer other than -1 comes, then kept for the process. Since -1 also stands
    // for a failed call, a failure is not remembered and the next call tries again.
    static int m_purchaseType = -1;
    if (m_purchaseType == -1)
        m_purchaseType = Platform::attempt([] { return ask("AppHelper", "getPurchaseType").asInt(); }, -1);
    return m_purchaseType;
}

void Native::RequestPurchase(const std::string& productId, const std::string& userIdHash) {
    tell("InAppBillingHelper", "requestMarket", {productId, userIdHash});
}
void Native::RestorePurchasedItem(bool showErrorDialog) {
    tell("InAppBillingHelper", "restorePurchasedItem", {showErrorDialog});
}
void Native::launchMyselfMarket() { tell("TobuApiHelper", "GoGooglePlayMyself"); }
void Native::TrackPageView(const std::string& page) { tell("AnalyticsHelper", "trackPageView", {page}); }
void Native::goGooglePlayGamesSignIn() { tell("GooglePlayGamesPlugin", "signin"); }
std::string Native::getGameServicePlayerId() { return text("getGameServicePlayerId").value_or(""); }

bool Native::getScreenLockMode() {
    auto mode = text("getScreenLockMode");
    // No answer counts as on. An answer must be exactly "true"; "True" or "1" gives false.
    return !mode || *mode == "true";
}
bool Native::isLockScreen() { return flag("isWakeLock", false); }
bool Native::lockScreen() { return flag("AcquireWakeLock", false); }
bool Native::unlockScreen() { return flag("ReleaseWakeLock", false); }
bool Native::IsAdsRemoved() {
    // The helper answers with a number here, not a bool, and only 1 counts as removed.
    return Platform::attempt([] { return ask("AppHelper", "isAdsRemoved").asInt() == 1; }, false);
}
void Native::SetShopMenuButton(bool flag) { tell("AppHelper", "setShopMode", {flag}); }
void Native::applicationQuit() { tell("AppHelper", "quit"); }
void Native::applicationQuitForce() { tell("AppHelper", "quitForce"); }
void Native::applicationQuitChange() { tell("AppHelper", "quitChange"); }
void Native::ProcessKillCommit() { tell("AppHelper", "ProcessKillCommit"); }

std::optional<UserFromAttributeData> Native::GetInstallReferrer() {
    auto referrer = text("GetInstallReferrerAtInstall");
    if (!referrer) return {};
    UserFromAttributeData data;
    // "a=x&p=y&c=z" fills all three fields, while "a=x" alone returns the empty record, which
    // differs from the empty optional above.
    if (referrer->find('&') == std::string::npos) return data; // a single pair isn't read
    for (auto& piece : base::split(*referrer, "&")) {
        auto pair = base::split(piece, "=");
        // A piece with a second "=" is skipped whole: "p=1=2" splits into three parts. Of repeated
        // keys the last one wins, and unknown keys are ignored.
        if (pair.size() != 2) continue;
        if (pair[0] == "a") data.fromAffiliate = pair[1];
        if (pair[0] == "p") data.fromParam = pair[1];
        if (pair[0] == "c") data.fromCode = pair[1];
    }
    return data;
}

bool Native::CheckReferrerSendToAppBrowser() { return flag("CheckReferrerSendToAppBrowser", false); }
// The number becomes a string, which selects the overload below, with debugFlg set.
void Native::SendIdfaOrAdidWithUid(uint32_t userId) { SendIdfaOrAdidWithUid(std::to_string(userId), true); }
void Native::SendIdfaOrAdidWithUid(const std::string& userId, bool debugFlg) {
    tell("AppHelper", "sendAdidWithUid", {userId, debugFlg});
}

void Native::BootBrowser(const std::string& url) { tell("AppHelper", "BootBrowserIntent", {url}); }
void Native::OpenURL(const std::string& url) { tell("TobuApiHelper", "OpenURL", {url}); }
bool Native::CheckInstallPackage(const std::string& name) {
    return Platform::attempt([&] { return ask("AppHelper", "checkInstallPackage", {name}).asInt() == 1; }, false);
}
void Native::PostLine(const std::string& message, std::function<void()> action) {
    // The message becomes part of the link's path, so it has to be encoded first. The action runs
    // even where the package isn't installed and nothing was opened.
    if (CheckInstallPackage("jp.naver.line.android")) OpenURL("line://msg/text/" + base::toUrlPart(message));
    if (action) action();
}
void Native::CopyToClipboard(const std::string& copyText) { tell("AppHelper", "copyToClipboard", {copyText}); }

void Native::SetupLocalNotification() { tell("LocalNotificationAlarmReceiver", "setup"); }
void Native::RegisterLocalNotification(int id, const std::string& title, const std::string& body, int afterSeconds) {
    if (afterSeconds > 0) tell("LocalNotificationPlugin", "Register", {id, title, body, afterSeconds});
}
bool Native::CancelLocalNotification(int id) {
    tell("LocalNotificationPlugin", "Cancel", {id});
    // tell() reports no failure, so this doesn't show that anything was cancelled.
    return true;
}
void Native::CancelAllLocalNotification() { tell("LocalNotificationPlugin", "CancelAll"); }
void Native::ClearLocalNotification(int id) { tell("LocalNotificationPlugin", "clearLocalNotification", {id}); }
// Unlike the wake lock calls, a platform that can't answer counts as a yes here.
bool Native::CheckPermissionOfNotification() { return flag("checkPermissionOfNotification", true); }

void Native::getList(const std::string& a) { tell("AppHelper", "showList", {a}); }
std::optional<std::string> Native::GetStartParam() { return text("GetStartParam"); }
std::optional<std::string> Native::GetNotificationStartParam() { return text("GetNotificationStartParam"); }
void Native::ResetStartParams() { tell("AppHelper", "ResetStartParams"); }
void Native::setEnableBackKey(bool isEnable) { tell("AppHelper", "setEnableBackKey", {isEnable}); }
void Native::setOrientation(bool isPortrait) { tell("AppHelper", "setOrientation", {isPortrait}); }
