#pragma once
#include <functional>
#include <string>

// The network's helpers on the phone's side: device id, push token, what they need for calls of their own, and the game
// service. The calls of the game service throw where there is none; the others give what stands beside them.
class NetworkNative {
public:
    static std::string getUniqueDeviceId(); // "TestDevice", which then stays for the process
    static bool createRegistrationId();     // whether there is a push token; false
    static void registerNotificationToken();
    static void unsubscribeNotification();
    static int getNativeVersionCode();               // 1
    static std::string getNativeVersionName();       // "0.1.1"
    static int getNativeAsset(const std::string& a); // 1
    static void getNativeBonus() {}
    static void setSidToken(const std::string& token);
    static void setHost(const std::string& host);
    static void setCookieToken(const std::string& token);
    static std::string getDefaultUserAgent(); // empty

    static void GoGooglePlayGamesSignIn(std::function<void(bool)> callback);
    static void GoGooglePlayGamesSignInAndShowAchievement();
    static std::string LocalPlayerId(); // of who is signed in
    static bool IsLocalPlayerUnderAge();
    static void GoGooglePlayGamesSignOut(std::function<void(bool)> callback);
    static void GoGoolgePlayGamesConnect();
    static bool GoGooglePlayGamesIsSignedIn();
    static bool IsGooglePlayServicesConnected();
    static bool IsAchievementServicesConnected() { return IsGooglePlayServicesConnected(); }
    static void showAchievementsList();
    static void unlockAchievement(const std::string* achievement_key);
    static void resetAchievement() {}
    static bool IsGooglePlayServicesAvailable();
    static bool IsAchievementServiceAvailable() { return IsGooglePlayServicesAvailable(); }
    static bool isNetworkConnected();
};
