#pragma once
#include "platform/UserFromAttributeData.h"
#include <cstdint>
#include <functional>
#include <string>

// The app's helpers on the phone's side: store, notifications, wake lock, outside browser. No call fails: one that the
// platform can't carry out does nothing, or gives the value that stands beside it.
class Native {
public:
    static constexpr int PURCHASE_TYPE_GOOGLE = 0, PURCHASE_TYPE_AMAZON = 1, PURCHASE_TYPE_AU = 2;
    static constexpr const char* BundleIdentifier = "jp.trevok.mirel"; // the package of the helpers

    // The store. What comes of a purchase arrives at the NativeReceiver.
    static int GetPurchaseType(); // -1
    static void ShowIndicator() {}
    static void HideIndicator() {}
    static void initPurchase(const std::string&, const std::string&) {}
    static void setReprocceingPurchasing(bool) {}
    static bool checkCanPurchase() { return true; }
    static bool isExistDeffered() { return false; }
    static void reproccesingPurchase() {}
    static void deleteDeferredTransaction() {}
    static void RequestPurchase(const std::string& productId, const std::string& userIdHash);
    static void RestorePurchasedItem(bool showErrorDialog);
    static void launchMyselfMarket(); // this game's page in the store

    static void TrackPageView(const std::string& page);
    static void goGooglePlayGamesSignIn();
    static std::string getGameServicePlayerId();

    static bool getScreenLockMode(); // true
    static bool isLockScreen();
    static bool lockScreen();
    static bool unlockScreen();
    static bool IsAdsRemoved();
    static void SetShopMenuButton(bool flag);
    static bool IsNativeTimeReceived() { return false; }
    static void applicationQuit();
    static void applicationQuitForce();
    static void applicationQuitChange();
    static void ProcessKillCommit();

    // Nothing where the store can't tell; an empty record where it tells nothing of use.
    static std::optional<UserFromAttributeData> GetInstallReferrer();
    static bool CheckReferrerSendToAppBrowser();
    static void SendIdfaOrAdidWithUid(uint32_t userId);
    static void SendIdfaOrAdidWithUid(const std::string& userId, bool debugFlg);

    static void BootBrowser(const std::string& url);
    static void OpenURL(const std::string& url);
    static bool CheckInstallPackage(const std::string& pacakg_name);
    static void PostLine(const std::string& message, std::function<void()> action);
    static void CopyToClipboard(const std::string& copyText);

    static void SetupLocalNotification();
    static void RegisterLocalNotification(int notificationId, const std::string& title, const std::string& body,
                                          int afterSeconds); // nothing for 0 or less
    static bool CancelLocalNotification(int notificationId); // always true
    static void CancelAllLocalNotification();
    static void ClearLocalNotification(int notificationId);
    static bool CheckPermissionOfNotification(); // true

    static void getList(const std::string& a);
    static std::string GetDeviceModel() { return ""; }
    static std::optional<std::string> GetStartParam();
    static std::optional<std::string> GetNotificationStartParam();
    static void ResetStartParams();
    static void setEnableBackKey(bool isEnable);
    static void setOrientation(bool isPortrait);
};
