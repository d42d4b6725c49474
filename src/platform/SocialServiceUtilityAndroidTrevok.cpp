/*
 * Signs in to the platform's game service and stores one enciphered saved game there. Sign-in,
 * sign-out, save and load go through run, which raises isRunning_ until the platform's answer
 * lowers it, so they can't overlap. Saving and loading need an earlier successful login, because
 * that sets both flags canSave looks at. The answers hold a weak pointer to alive_ and do nothing
 * once this object is gone.
 */
#include "platform/SocialServiceUtilityAndroidTrevok.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "engine/Stream.h"
#include "platform/Bridge.h"
#include "platform/NativeDialog.h"
#include "platform/NetworkNative.h"

namespace Common {

std::string SocialServiceUtilityAndroidTrevok::getKey() { return Configs::BundleIdentifier() + ".s1"; }

bool SocialServiceUtilityAndroidTrevok::getApiClient() {
    return Platform::attempt(
        [] {
            const auto client = Platform::Bridge::Instance().call("jp.trevok.mirel.MainActivity", "getSnapshotsClient");
            return !client.isNull();
        },
        false);
}

// What can't begin is never answered by the platform: the next operation must not wait for it.
bool SocialServiceUtilityAndroidTrevok::run(const std::function<bool()>& start) {
    // Raised before the start, because an answer that came during the call would lower it, and
    // raising it afterwards would block the operations that follow.
    isRunning_ = true;
    const bool hasBegun = Platform::attempt(start, false, true);
    if (!hasBegun) isRunning_ = false;
    return hasBegun;
}

static bool isSignedIn() {
    return Platform::attempt([] { return NetworkNative::GoGooglePlayGamesIsSignedIn(); }, false);
}

bool SocialServiceUtilityAndroidTrevok::login(Callback callback) {
    if (isRunning_) return refuse(callback);
    // A player who is already signed in needs no request: the flags are set and the callback runs
    // before login returns.
    if (isSignedIn()) {
        isLogin_ = isCloudSaveAvailable_ = true;
        if (callback) callback(true);
        return true;
    }
    const auto answered = [this, alive = std::weak_ptr(alive_), callback](bool isIn) {
        if (alive.expired()) return;
        isRunning_ = false;
        isLogin_ = isCloudSaveAvailable_ = isIn;
        if (callback) callback(isIn);
    };
    if (run([&] { return NetworkNative::GoGooglePlayGamesSignIn(answered), true; })) return true;
    return refuse(callback);
}

void SocialServiceUtilityAndroidTrevok::logout() {
    // Without a session there is nothing to wait for, so the flags fall at once. Otherwise they
    // stay up until the sign-out is answered, and clear() then lowers isRunning_ too.
    if (!isSignedIn()) {
        isLogin_ = isCloudSaveAvailable_ = false;
        return;
    }
    if (isRunning_) return;
    run([this] {
        NetworkNative::GoGooglePlayGamesSignOut([this, alive = std::weak_ptr(alive_)](bool) {
            if (!alive.expired()) clear();
        });
        return true;
    });
}

// --- the saved game

bool SocialServiceUtilityAndroidTrevok::canSave() const {
    // The platform is asked last, so the call is spared when a flag already rules the operation
    // out.
    return isLogin_ && isCloudSaveAvailable_ && !isRunning_ && getApiClient();
}

bool SocialServiceUtilityAndroidTrevok::save(const std::string& text, Callback callback) {
    if (!canSave()) return refuse(callback);
    const auto answered = [this, alive = std::weak_ptr(alive_), callback](const std::string& result) {
        if (alive.expired()) return;
        isRunning_ = false;
        if (callback) callback(result == "ok");
    };
    // A false from saveSaveGame counts as not begun, just like a failed call: run lowers the flag
    // and the callback gets its no from refuse.
    const bool hasBegun = run([&] {
        NetworkNative::GoGoolgePlayGamesConnect();
        return AppCoreInfoSaveGames::saveSaveGame(getKey(), AppInfo::encryptString(text), answered);
    });
    return hasBegun || refuse(callback);
}

// What is no enciphered text stays as it is: whoever reads it finds out that it is damaged.
static std::string decipher(const std::string& text) {
    return Platform::attempt([&] { return AppInfo::decryptString(text); }, text);
}

bool SocialServiceUtilityAndroidTrevok::load(std::function<void(bool, const std::string&)> callback) {
    // True means that a text arrived, not that it is intact: one that can't be deciphered is
    // passed on unchanged.
    const auto answered = [this, alive = std::weak_ptr(alive_), callback](const std::string& text) {
        if (alive.expired()) return;
        isRunning_ = false;
        if (callback) callback(true, decipher(text));
    };
    if (canSave() && run([&] { return AppCoreInfoSaveGames::loadSaveGame(getKey(), answered); })) return true;
    if (callback) callback(false, "");
    return false;
}

// --- achievements

bool SocialServiceUtilityAndroidTrevok::updateAchievement(const std::string& id, double, Callback callback) {
    if (!isLogin_ || isRunning_) return false;
    Platform::attempt([&] { return NetworkNative::unlockAchievement(&id), 0; }, 0, true);
    if (!callback) return true;
    // Only a call with a callback occupies the service, and for one frame: the callback comes
    // after this method has returned.
    isRunning_ = true;
    engine::oneFrame().subscribe([this, alive = std::weak_ptr(alive_), callback](engine::Unit) {
        if (alive.expired()) return;
        callback(true);
        isRunning_ = false;
    });
    return true;
}

void SocialServiceUtilityAndroidTrevok::showAchievements() {
    if (isLogin_ && !isRunning_) Platform::attempt([] { return NetworkNative::showAchievementsList(), 0; }, 0, true);
}

}
