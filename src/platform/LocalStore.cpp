/*
 * Buys in two server calls: the request for the price, then the deposit, whose core JSON goes to
 * the game as the completed purchase. Only status 0 leads on to the deposit.
 */
#include "platform/LocalStore.h"
#include "base/Json.h"
#include "net/webapi/caller/Shop.h"
#include "net/webapi/records/Shop.h"
#include "platform/Bridge.h"

namespace Platform {

using namespace WebApi::Decoder::Api;

constexpr const char* Receiver = "NativeReceiver";

void LocalStore::requestMarket(const std::string& productId) {
    // The product id is captured by copy, as the answer may outlive the caller's string.
    WebApi::Caller::api_payment_inappbilling_request(
        {{"product_id", productId}}, [productId](const Payment::InappbillingRequest& answer) {
            if (answer.Result().Status() == 0) return restorePurchasedItem();
            send(Receiver, "OnFailedPurchase", productId); // nothing was taken
        });
}

void LocalStore::restorePurchasedItem() {
    WebApi::Caller::api_payment_inappbilling_deposit({}, [](const Payment::InappbillingDeposit& answer) {
        send(Receiver, "OnCompletePurchase", base::writeJson(answer.CoreJson()));
    });
}

}
