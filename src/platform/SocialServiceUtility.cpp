/*
 * Signs the player in with the platform's game service and guards the other operations with the
 * resulting flags. A sign-in holds isRunning_ until its answer arrives, and achievements are
 * refused or skipped meanwhile.
 */
#include "platform/SocialServiceUtility.h"
#include "platform/Bridge.h"
#include "platform/LinkOpener.h"
#include "platform/NetworkNative.h"

namespace SocialService {

bool SocialServiceUtility::login(Callback callback) {
    if (isRunning_) return refuse(callback);
    if (isLogin_) {
        if (callback) callback(true);
        return true;
    }
    isRunning_ = true;
    // The weak pointer is tested before any member is touched, since this object may be gone by
    // then. isRunning_ falls before the callback, so the callback can start another operation.
    auto answered = [this, alive = std::weak_ptr(alive_), callback](bool ok) {
        if (alive.expired()) return;
        isRunning_ = false;
        isLogin_ = ok;
        if (ok) {
            socialId_ = NetworkNative::LocalPlayerId();
            isUnderAge_ = NetworkNative::IsLocalPlayerUnderAge();
        }
        if (callback) callback(ok);
    };
    // If the request can't be made, the same handler answers with false; login still returns true,
    // because the callback has been served.
    if (!Platform::attempt([&] { return NetworkNative::GoGooglePlayGamesSignIn(answered), true; }, false, true))
        answered(false);
    return true;
}

void SocialServiceUtility::logout() { isLogin_ = isCloudSaveAvailable_ = false; }

bool SocialServiceUtility::updateAchievement(const std::string& id, double percent, Callback callback) {
    if (!isLogin_ || isRunning_) return refuse(callback);
    // Partial progress isn't sent but counts as done: 40 reports true without a call, 100 unlocks.
    bool done =
        percent < 100 || Platform::attempt([&] { return NetworkNative::unlockAchievement(&id), true; }, false, true);
    if (callback) callback(done);
    return true;
}

void SocialServiceUtility::showAchievements() {
    if (isLogin_ && !isRunning_) Platform::attempt([] { return NetworkNative::showAchievementsList(), 0; }, 0, true);
}

bool SocialServiceUtility::load(std::function<void(bool, const std::string&)> callback) {
    if (callback) callback(false, "");
    return false;
}

void SocialServiceUtility::reviewRequest(const std::string& appId) {
    if (!appId.empty()) LinkOpener::open("market://details?id=" + appId);
}

}
