/*
 * Hands the platform's answers to callbacks that game code has left in static slots or, for push
 * messages, in the component's own list. An answer normally empties its slot before the callback
 * runs, so one request gets one answer and the callback can start the next request. The exception
 * is an empty purchase result, which leaves the slots filled. Where no records can be given, a
 * purchase action still runs, with two default ones.
 */
#include "platform/NativeReceiver.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "avatar/AvatarAssetsCache.h"
#include "base/Json.h"
#include "base/Log.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Object.h"
#include "engine/files/Bundle.h"
#include "gfx/textures/TexClusterForImage.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"
#include "net/webapi/records/Shop.h"
#include "net/webapi/records/User.h"

using WebApi::Decoder::CommonInventoryType;
using WebApi::Decoder::CommonResourceType;

COMPONENT(NativeReceiver)

NativeReceiver::PurchaseAction NativeReceiver::OnCompletePurchaseAction;
NativeReceiver::PurchaseAction NativeReceiver::OnCompleteRestoredPurchaseAction;
std::vector<std::function<void(bool)>> NativeReceiver::OnCompleteSignInCallback;
// One slot, not a list as for sign-in: a second sign-out request replaces the callback of the
// first.
std::function<void(bool)> NativeReceiver::OnCompleteSignOutCallback;

void NativeReceiver::fields(engine::Fields& f) {
    // The platform calls by these strings, so they must stay as they are even if a method is
    // renamed.
    f.operation<&NativeReceiver::OnFcmMessageReceived>("OnFcmMessageReceived", this);
    f.operation<&NativeReceiver::OnCompletePurchase>("OnCompletePurchase", this);
    f.operation<&NativeReceiver::OnFailedPurchase>("OnFailedPurchase", this);
    f.operation<&NativeReceiver::OnRestoredPurchase>("OnRestoredPurchase", this);
    f.operation<&NativeReceiver::OnCompleteSignInGameService>("OnCompleteSignInGameService", this);
    f.operation<&NativeReceiver::OnCompleteSignOutGameService>("OnCompleteSignOutGameService", this);
    f.operation<&NativeReceiver::DidReceiveMemoryWarning>("DidReceiveMemoryWarning", this);
}

void NativeReceiver::create() {
    // Each sign-in request comes through here, so an object that is already there is kept and no
    // second one is made.
    if (engine::Object::find("NativeReceiver")) return;
    engine::Object* object = engine::Object::create("NativeReceiver");
    object->keepOverScenes();
    object->add<NativeReceiver>();
}

void NativeReceiver::OnFcmMessageReceived(const std::string& jsonStr) {
    base::log("OnFcmMessageReceived jsonStr =" + jsonStr);
    if (OnFcmReceive.empty()) return;
    base::Value message = base::readJson(jsonStr);
    // JSON that is a list or a bare number becomes the null value, so handlers have only two cases
    // to tell apart.
    if (!message.isMap()) message = {};
    // Walks a copy, since a handler may add or remove handlers and so invalidate iterators into
    // the member.
    for (auto& handler : std::vector(OnFcmReceive)) handler(message);
}

namespace {

// An action is taken out of its slot before it is called: it may start the next purchase.
NativeReceiver::PurchaseAction takeAction() {
    // Both slots are emptied though one action at most is called: with both set, the purchase
    // action wins and the restored one is dropped.
    auto bought = std::exchange(NativeReceiver::OnCompletePurchaseAction, nullptr);
    auto restored = std::exchange(NativeReceiver::OnCompleteRestoredPurchaseAction, nullptr);
    return bought ? bought : restored;
}

void credit(const NativeReceiver::PurchaseAction& action) {
    if (action) action(CommonResourceType(), CommonInventoryType());
}

}

void NativeReceiver::OnCompletePurchase(const std::string& result) {
    if (result.empty()) {
        // Copied, not taken: a later answer with content can still reach the same action.
        auto action = OnCompletePurchaseAction ? OnCompletePurchaseAction : OnCompleteRestoredPurchaseAction;
        return credit(action); // both slots stay
    }
    auto action = takeAction();
    try {
        WebApi::Decoder::Api::Payment::InappbillingDeposit deposit(base::readJson(result));
        auto credited = deposit.Result();
        if (action) action(credited.Resource(), credited.Inventory());
    } catch (const std::exception& e) {
        // If decoding throws, the action still gets its answer, with empty records, so its caller
        // does not wait for ever.
        Diagnostics::Error::warn(e.what());
        credit(action);
    }
}

void NativeReceiver::OnFailedPurchase(const std::string&) {
    // Empties one slot only. With both set, the first failure answers the purchase action and a
    // second one the restored action.
    if (OnCompletePurchaseAction)
        credit(std::exchange(OnCompletePurchaseAction, nullptr));
    else
        credit(std::exchange(OnCompleteRestoredPurchaseAction, nullptr));
}

void NativeReceiver::OnRestoredPurchase(const std::string&) {
    credit(std::exchange(OnCompleteRestoredPurchaseAction, nullptr));
}

void NativeReceiver::OnCompleteSignInGameService(const std::string& state) {
    // The list is swapped out first: a callback that signs in again joins a fresh list and waits
    // for the next answer. A state other than the two words drops the waiting callbacks uncalled.
    auto waiting = std::exchange(OnCompleteSignInCallback, {});
    if (state != "success" && state != "failure") return;
    for (auto& callback : waiting) callback(state == "success");
}

void NativeReceiver::OnCompleteSignOutGameService(const std::string& state) {
    auto callback = std::exchange(OnCompleteSignOutCallback, nullptr);
    if (callback && (state == "success" || state == "failure")) callback(state == "success");
}

void NativeReceiver::DidReceiveMemoryWarning(const std::string&) {
    using AssetsCache = Singleton<Common::Avatar::AvatarAssetsCache>;
    AppInfo::releseURLCache();
    if (AssetsCache::Valid()) AssetsCache::Instance()->release2ndCache();
    if (auto* textures = Game::TexManager()) textures->unloadUnused();
    engine::Bundle::unloadUnused();
}

void NativeReceiver::setGCMRegistrationId(const std::string& RegistrationId) {
    // Nothing is kept for later: a push token that comes before there is a player token is
    // dropped, and registration has to be asked for again.
    if (RegistrationId.empty() || Configs::PlayerToken().empty()) return;
    if (auto queue = ServiceLocator<RpcQueue>::Instance())
        queue->reliable(
            [RegistrationId](WebApi::Client& client) { client.registerDeviceToken(RegistrationId).subscribe(); });
}
