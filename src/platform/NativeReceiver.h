#pragma once
#include "base/Value.h"
#include "engine/Component.h"
#include <functional>

namespace WebApi::Decoder {
class CommonInventoryType;
class CommonResourceType;
}

// Takes the platform's answers, each a method's name with one text. It lives on the persistent object "NativeReceiver".
class NativeReceiver : public engine::Component {
public:
    // What a purchase has credited. Two records that test false: nothing.
    using PurchaseAction = std::function<void(const WebApi::Decoder::CommonResourceType& resource,
                                              const WebApi::Decoder::CommonInventoryType& inventory)>;
    static PurchaseAction OnCompletePurchaseAction, OnCompleteRestoredPurchaseAction;
    static std::vector<std::function<void(bool)>> OnCompleteSignInCallback; // all that wait for the next answer
    static std::function<void(bool)> OnCompleteSignOutCallback;

    std::vector<std::function<void(const base::Value& message)>> OnFcmReceive; // a map, or null

    static void create(); // unless it is there

    void OnFcmMessageReceived(const std::string& jsonStr);
    void OnCompletePurchase(const std::string& result);
    void OnFailedPurchase(const std::string& productId);
    void OnRestoredPurchase(const std::string& result);
    void OnCompleteSignInGameService(const std::string& state);
    void OnCompleteSignOutGameService(const std::string& state);
    void DidReceiveMemoryWarning(const std::string&);

    static void setGCMRegistrationId(const std::string& RegistrationId);

    void fields(engine::Fields& f) override;
};
