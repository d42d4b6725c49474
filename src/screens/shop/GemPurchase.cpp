/*
 * Carries a gem purchase from the tap to its result. onCheckAndPayment() leads to onPayment(),
 * which asks the server for permission, and purchase() then starts the native payment and credits
 * what comes back. The native side answers through the single slot
 * NativeReceiver::OnCompletePurchaseAction, shared by purchase() and the restoring of earlier
 * payments, so the order in which it is filled and cleared matters. The status namespaces turn
 * codes and expiry times into messages.
 */
#include "screens/shop/GemPurchase.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Shop.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/Shop.h"
#include "platform/Native.h"
#include "platform/NativeReceiver.h"
#include "platform/NetworkNative.h"
#include "platform/TrevokFoxPlugin.h"
#include "screens/options/BirthdayInputWin.h"
#include "screens/options/FamilySafetyWin.h"
#include "screens/shop/GemShopWin.h"
#include "sound/Player.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Common::GemShopWin {

using Sub::UI::SimpleWindow::SimpleDialog;
using WebApi::Decoder::CommonInventoryType;
using WebApi::Decoder::CommonMaxResourceType;
using WebApi::Decoder::CommonResourceType;

// Adapts an action, which may be empty, to the callback type that the yes/no dialog wants.
static SimpleDialog::Callback closing(const PurchaseAction& action) {
    return [action](SimpleDialog*) {
        if (action) action();
        return true;
    };
}

static engine::RectTransform* rootFor(engine::RectTransform* parent) {
    return parent ? parent : Pages::FramePageController::WindowRoot();
}

static void tell(const char* key, const PurchaseAction& onOk, bool mayGoBack, engine::RectTransform* parent) {
    SimpleDialog::tell(
        {Configs::getMessageStr(key), Configs::getMessageStr("GEM_SHOP_MSG_PAY_ERROR_TITLE"), parent, mayGoBack}, onOk);
}

// --- whether she may

namespace CanPurchaseStatus {

void check(int64_t status, const PurchaseAction& onThrough, const PurchaseAction& onBlock,
           engine::RectTransform* parent) {
    // One of the two actions follows, but not necessarily at once: after a refusal it waits for
    // the dialog, and even onThrough can still come from there.
    if (!isSucress(status)) return openErrorWin(status, onBlock, onThrough, parent);
    if (onThrough) onThrough();
}

void openErrorWin(int64_t status, const PurchaseAction& onBlock, const PurchaseAction& onThrough,
                  engine::RectTransform* parent) {
    // Success opens nothing and runs neither action; check() deals with that case itself.
    if (isSucress(status)) return;
    // This state is a warning, not a refusal: yes goes on with the purchase through onThrough, and
    // the other two callbacks block it.
    if (State(status) == State::ErrorOveruseStopper) {
        SimpleDialog::createYesNo(rootFor(parent), Configs::getMessageStr("GEM_SHOP_MSG_PAY_ERROR_TITLE"),
                                  Configs::getMessageStr("GEM_SHOP_MSG_OVER_STOPPER_ERROR"), closing(onThrough),
                                  closing(onBlock), closing(onBlock))
            ->wantClick();
        return;
    }
    // Ordered by status code, beginning with 1, so status 2 picks the second key. A new code needs
    // its key at the matching place.
    static constexpr const char* keys[] = {
        "GEM_SHOP_MSG_PAY_AGE_IS_NOT_SET_ERROR", "GEM_SHOP_MSG_PAY_AGE_IS_NOT_REACHED_ERROR",
        "GEM_SHOP_MSG_PAY_PASSWORD_MISMATCH_ERROR", "GEM_SHOP_MSG_PAY_REACHING_UPPER_LIMIT_ERROR"};
    // Tested before the index is used, so 0, negative codes and codes past the table get the
    // unknown error.
    const bool isKnown = status > 0 && status <= int64_t(std::size(keys));
    tell(isKnown ? keys[status - 1] : "GEM_SHOP_MSG_PAY_UNKNOWN_ERROR", onBlock, true, parent);
}

}

// --- what came of it

namespace InappbilingStatus {

void openErrorWin(int64_t status, const PurchaseAction& onClose, engine::RectTransform* parent) {
    if (isSucress(status)) return;
    // Indexed like the table above, from status 1: 3 picks the last key, and 4 already falls to
    // the unknown error.
    static constexpr const char* keys[] = {"GEM_SHOP_MSG_PAY_PURCHASE_ERROR", "GEM_SHOP_MSG_NEED_RESTORE",
                                           "GEM_SHOP_MSG_PAYMENT_CONFIRMED_WAIT"};
    const bool isKnown = status > 0 && status <= int64_t(std::size(keys));
    tell(isKnown ? keys[status - 1] : "GEM_SHOP_MSG_PAY_UNKNOWN_ERROR", onClose, false, parent);
}

}

// --- until when

namespace ExpireCheck {

bool isExpire(std::optional<int64_t> expireAt) {
    // A missing time and 0 both mean that there is no limit. The second named by expireAt still
    // counts as valid; one second later it has expired.
    return expireAt.value_or(0) != 0 && *expireAt < Timer::ServerClock::CurrentUTS();
}

void openErrorWin(const PurchaseAction& action, engine::RectTransform* parent) {
    tell("GEM_SHOP_MSG_PAY_EXPIREAT_ERROR", action, true, parent);
}

// Rounds down to whole units of the largest that fits: 7300 seconds left give 2 hours, 90000 give
// 1 day. Under a minute, and also after the time has passed, a text without a number is used.
std::string getDurationText(int64_t expireAt) {
    if (expireAt == 0) return "";
    const int64_t left = expireAt - Timer::ServerClock::CurrentUTS();
    if (left < 60) return Configs::getMessageStr("GEM_SHOP_MSG_REMAIN_TIME_N");
    if (left < 3600) return base::format(Configs::getMessageStr("GEM_SHOP_MSG_REMAIN_TIME_M"), left / 60);
    if (left < 86400) return base::format(Configs::getMessageStr("GEM_SHOP_MSG_REMAIN_TIME_H"), left / 3600);
    return base::format(Configs::getMessageStr("GEM_SHOP_MSG_REMAIN_TIME_D"), left / 86400);
}

}

// --- a purchase

static bool credit(const CommonResourceType& resource, const CommonInventoryType& inventory) {
    // Either record may be missing from an answer. If both are, nothing is credited and the result
    // is false, which purchase() shows as an error.
    if (resource) UserStatus::Instance()->resource.updateFromPurchase(resource.Gem());
    if (inventory) UserStatus::Instance()->updateUserParams(inventory, CommonResourceType(), CommonMaxResourceType());
    return resource || inventory;
}

// One for all, so that a shop's own action can be told from it.
static bool isReprocessing_g = false;

void Body::setReprocceingPurchasing(bool flag) {
    if (!flag) {
        // Clears the slot only if the restoring handler was put there and hasn't answered yet, so
        // the handler of a running purchase isn't lost.
        if (std::exchange(isReprocessing_g, false)) NativeReceiver::OnCompletePurchaseAction = nullptr;
        return;
    }
    isReprocessing_g = true;
    NativeReceiver::create();
    NativeReceiver::OnCompletePurchaseAction = [](const CommonResourceType& resource,
                                                  const CommonInventoryType& inventory) {
        // Lowered once the answer is in, so a later call with false no longer touches the slot.
        isReprocessing_g = false;
        credit(resource, inventory);
    };
    // What was paid before a crash is credited once after each login.
    static int askedFor_g = 0;
    const auto game = Game::Instance();
    const int scene = game ? game->instanceId() : 0;
    // The handler above has to be in place before this request, as the answer comes through it.
    // The id of the Game object marks what was already asked for: the same id asks no second time,
    // a new one does, and without a Game the 0 equals the initial value, so nothing is asked.
    if (std::exchange(askedFor_g, scene) != scene) Native::RestorePurchasedItem(false);
}

void Body::onCheckAndPayment(const ProductPtr& product) {
    ::Sound::Player::playSE("button_positive");
    // The parent of the shop's own window, which makes the input dialogs its siblings and not its
    // children.
    engine::RectTransform* dialogRoot = Parent()->transform()->parent()->object()->rect();
    // Without a birthday this tap ends at the input window; nothing resumes the purchase, so the
    // player has to choose the product again.
    if (UserStatus::Instance()->userData.Birthday().value_or("").empty()) {
        BirthdayInputWin::Body::create(nullptr, dialogRoot);
        return;
    }
    if (Singleton<Config::OptionParameters>::Instance()->IsFamilySafetyLock) {
        // The shop may be closed while the password is being typed, so the callback is tied to its
        // life.
        FamilySafetyWin::Body::createInput(
            engine::whileAlive(*this, [this, product](const std::string& password) { onPayment(product, password); }),
            dialogRoot);
        return;
    }
    if (ExpireCheck::isExpire(product->expireAt))
        return ExpireCheck::openErrorWin([this] { close(); }, rectTransform());
    onPayment(product, {});
}

void Body::onPayment(const ProductPtr& product, const std::optional<std::string>& password) {
    WebApi::Caller::Map question{{"product_id", product->productId}};
    // Sent only when one was typed; without it the question carries just the product.
    if (password) question.set("password", *password);
    using Answer = WebApi::Decoder::Api::Payment::CanPurchase;
    apiDisp_ = WebApi::Caller::api_payment_can_purchase(question).bindTo(*this).subscribe(
        connecting([this, product](const Answer& answer) {
            // When permission is given, apiDisp_ is kept until the native answer arrives in
            // purchase(); a refusal drops it at once.
            CanPurchaseStatus::check(
                answer.Result().Status(), [this, product] { purchase(product); }, [this] { apiDisp_ = nullptr; },
                rectTransform());
        }));
}

void Body::purchase(const ProductPtr& product) {
    // Has to come before the new handler is set. Were the restoring flag still up, a later call
    // with false would take the purchase's handler for the restoring one and clear it.
    setReprocceingPurchasing(false);
    NetworkNative::setHost(Configs::WebApiHostName());
    NetworkNative::setSidToken(Configs::PlayerToken());
    auto mark = showLoading(LoadingEffect::Type::Connecting);
    // Shared, because copies of the callback must see the same flag.
    auto isFinished = std::make_shared<bool>(false);
    NativeReceiver::OnCompletePurchaseAction =
        [=, self = engine::Ref<Body>(this)](const CommonResourceType& resource, const CommonInventoryType& inventory) {
            mark->end();
            if (self) self->apiDisp_ = nullptr;
            // A repeated answer stops here, so the same purchase is neither credited nor announced
            // twice.
            if (std::exchange(*isFinished, true)) return;
            // Credited before the window is tested: what was paid for reaches the player even if
            // the shop was closed meanwhile. Only the result or error window needs the shop.
            const bool isBought = credit(resource, inventory);
            if (resource)
                TrevokFox::TrevokFoxPlugin::SendEventPurchase(std::to_string(Configs::UserId()), product->price,
                                                              product->pgem + product->fgem, product->productId);
            auto leave = [self] {
                if (self) self->close();
            };
            if (!self) return;
            if (isBought)
                Result::create([leave](SimpleWindow*) { leave(); }, self->parent_.get());
            else
                InappbilingStatus::openErrorWin(int64_t(InappbilingStatus::State::Error), leave, self->rectTransform());
        };
    // Comes last, when host, token and handler are set, since the answer may arrive at any time
    // from here on.
    Native::RequestPurchase(product->productId, Configs::UserHashCode());
}

}
