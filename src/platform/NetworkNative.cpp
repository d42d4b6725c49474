/*
 * Calls helper classes on the phone's side through the bridge and turns their answers into C++
 * values. Calls made through Platform::attempt end in a fallback, while those that use ask()
 * directly let an exception through to the caller. The device id, the versions and the user agent
 * are asked for once and then kept in globals. The results of signing in and out do not come back
 * here: they arrive at NativeReceiver, which calls the callbacks stored there.
 */
#include "platform/NetworkNative.h"
#include "base/Deployment.h"
#include "base/Value.h"
#include "platform/Bridge.h"
#include "platform/NativeReceiver.h"
#include <optional>

namespace {

using Arguments = Platform::Bridge::Arguments;

constexpr const char* network = "jp.trevok.mirel.NetworkHelper";
constexpr const char* push = "jp.trevok.libs.fcm.TrevokFCMHelper";
constexpr const char* games = "jp.trevok.mirel.GooglePlayGamesPlugin";

base::Value ask(const char* type, const char* method, Arguments arguments = {}) {
    return Platform::Bridge::Instance().call(type, method, std::move(arguments));
}
void tell(const char* type, const char* method, Arguments arguments = {}) {
    // attempt() needs a value to return, so the comma expression gives 0, of the fallback's type,
    // and the result is ignored.
    Platform::attempt([&] { return ask(type, method, std::move(arguments)), 0; }, 0);
}
std::string text(const char* type, const char* method, const char* fallback, Arguments arguments = {}) {
    // The conversion to text sits inside the attempt, so the fallback also covers what it throws.
    return Platform::attempt([&] { return std::string(ask(type, method, std::move(arguments)).asText()); },
                             std::string(fallback));
}
const std::string& cached(std::string& cache, const char* method, const char* fallback, Arguments arguments = {}) {
    // A fallback is kept like a real answer: after one failure the version name stays "0.1.1".
    // Only an empty text is asked for again, so the user agent, whose fallback is empty, is
    // retried at the next call.
    if (cache.empty()) cache = text(network, method, fallback, std::move(arguments));
    return cache;
}

std::string uniqueDeviceIdCache_g, nativeVersionName_g, defaultUserAgentCache_g;
// Optional, since any int could be a real version code and none is free to mean "not asked yet".
std::optional<int> nativeVersionCodeCache_g;

}

std::string NetworkNative::getUniqueDeviceId() {
    return cached(uniqueDeviceIdCache_g, "getUniqueId", "TestDevice", {base::Deployment::get().package});
}
// Only tests whether a token comes back. Sending it on is left to registerNotificationToken().
bool NetworkNative::createRegistrationId() { return !text(push, "getToken", "", {false}).empty(); }
void NetworkNative::registerNotificationToken() {
    if (std::string token = text(push, "getToken", "", {false}); !token.empty())
        NativeReceiver::setGCMRegistrationId(token);
}
void NetworkNative::unsubscribeNotification() { tell(push, "unsubscribeOshirase"); }

int NetworkNative::getNativeVersionCode() {
    // A failure stores 1, and the platform is not asked again in this process.
    if (!nativeVersionCodeCache_g)
        nativeVersionCodeCache_g = Platform::attempt([] { return ask(network, "getVersionCode").asInt(); }, 1);
    return *nativeVersionCodeCache_g;
}
std::string NetworkNative::getNativeVersionName() { return cached(nativeVersionName_g, "getVersionName", "0.1.1"); }
int NetworkNative::getNativeAsset(const std::string& a) {
    return Platform::attempt([&] { return ask(network, "getAsset", {a}).asInt(); }, 1);
}
void NetworkNative::setSidToken(const std::string& token) { tell(network, "setSidToken", {token}); }
void NetworkNative::setHost(const std::string& host) { tell(network, "setHost", {host}); }
void NetworkNative::setCookieToken(const std::string& token) {
    tell("jp.trevok.libs.Cookie", "setCookieToken", {token});
}
std::string NetworkNative::getDefaultUserAgent() { return cached(defaultUserAgentCache_g, "getDefaultUserAgent", ""); }

void NetworkNative::GoGooglePlayGamesSignIn(std::function<void(bool)> callback) {
    NativeReceiver::create(); // hears what comes of it
    // Comes before the callback is stored: if the call throws, no callback stays behind in the
    // list.
    ask(games, "signin");
    if (callback) NativeReceiver::OnCompleteSignInCallback.push_back(std::move(callback));
}
void NetworkNative::GoGooglePlayGamesSignInAndShowAchievement() { ask(games, "signinAndShowAchievementsList"); }
void NetworkNative::GoGooglePlayGamesSignOut(std::function<void(bool)> callback) {
    // Stored before the call, so that an answer arriving during it finds the slot filled. A null
    // callback clears an earlier one.
    NativeReceiver::OnCompleteSignOutCallback = std::move(callback);
    ask(games, "signout");
}
void NetworkNative::GoGoolgePlayGamesConnect() { ask(games, "connect"); }
// This call and the next have fallbacks, unlike the other calls to the game service: an empty id,
// and false for the age.
std::string NetworkNative::LocalPlayerId() { return text(games, "getPlayerId", ""); }
bool NetworkNative::IsLocalPlayerUnderAge() {
    return Platform::attempt([] { return ask(games, "isUnderAge").asBool(); }, false);
}
bool NetworkNative::GoGooglePlayGamesIsSignedIn() { return ask(games, "isSignedIn").asBool(); }
bool NetworkNative::IsGooglePlayServicesConnected() { return ask(games, "isConnected").asBool(); }
void NetworkNative::showAchievementsList() {
    // The check goes over the bridge too, so it can throw just as the call behind it can.
    if (IsAchievementServicesConnected()) ask(games, "showAchievementsList");
}
void NetworkNative::unlockAchievement(const std::string* achievement_key) {
    // A null key ends here, before the bridge is asked anything.
    if (achievement_key && IsAchievementServicesConnected()) ask(games, "unlockAchievement", {*achievement_key});
}
bool NetworkNative::IsGooglePlayServicesAvailable() { return ask(games, "isGooglePlayServicesAvailable").asBool(); }
bool NetworkNative::isNetworkConnected() { return ask(network, "IsNetworkConnected").asBool(); }
