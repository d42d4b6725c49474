// The store, with play money. What was paid stays noted until it is credited, whatever breaks in between.
#include "base/DateTime.h"
#include "server/Clock.h"
#include "server/Command.h"
#include "server/Goods.h"
#include "server/ParentalLock.h"
#include "server/Tables.h"

namespace server {

using base::Value;

namespace {

constexpr int Done = 0, Refused = 1;
constexpr int Yes = 0, AgeNotSet = 1, PasswordMismatch = 3; // what can_purchase says

std::vector<Value> ordersOf(const Call& call) {
    const Value known = call.block("orders");
    if (known.isNull()) return {};
    return {known.asList().begin(), known.asList().end()};
}

const Value* productOf(const Call& call) {
    const Value* wanted = call.request.find("product_id");
    if (!wanted || !wanted->isText()) return nullptr;
    for (auto [id, product] : Tables::rows("payment_element").asMap())
        if (Tables::text(product, "android_productId") == wanted->asText()) return Tables::row("payment_element", id);
    return nullptr;
}

bool isOnSale(const Value& product) {
    constexpr int JapansLead = 540; // minutes
    const base::DateTime now = base::DateTime::fromUnix(Clock::now()).at(JapansLead);
    return base::DateTime::parse(Tables::text(product, "startAt"), now) <= now &&
           now < base::DateTime::parse(Tables::text(product, "endAt"), now);
}

Value canPurchase(Call& call) {
    const Value profile = call.block("profile"), *birthday = profile.find("birthday");
    const bool hasBirthday = birthday && birthday->isText() && !birthday->asText().empty();
    const bool isOpen = ParentalLock::isOpenedBy(call, call.request.find("password"));
    return Value::map({{"status", !isOpen ? PasswordMismatch : hasBirthday ? Yes : AgeNotSet}});
}

// Takes the price, but not twice for what isn't credited yet.
Value request(Call& call) {
    const Value* product = productOf(call);
    if (!product) return Value::map({{"status", Refused}});
    std::vector<Value> orders = ordersOf(call);
    const std::string id = Tables::text(*product, "android_productId");
    for (const Value& order : orders)
        if (order["product_id"].asText() == id && !order["is_credited"].asBool()) return Value::map({{"status", Done}});
    if (!isOnSale(*product)) return Value::map({{"status", Refused}});
    orders.push_back(
        Value::map({{"product_id", id}, {"yen", Tables::number(*product, "android_yen_tax")}, {"is_credited", false}}));
    call.setBlock("orders", orders);
    return Value::map({{"status", Done}});
}

Value deposit(Call& call) {
    std::vector<Value> orders = ordersOf(call), rewards;
    Goods goods(call);
    for (Value& order : orders) {
        if (order["is_credited"].asBool()) continue;
        order = order.with("is_credited", true);
        for (auto [id, product] : Tables::rows("payment_element").asMap()) {
            if (Tables::text(product, "android_productId") != order["product_id"].asText()) continue;
            rewards.push_back(goods.give({"gem", Tables::number(product, "pgem") + Tables::number(product, "fgem")}));
            if (const std::string bonus = Tables::text(product, "bonusId"); !bonus.empty())
                rewards.push_back(goods.give({bonus, Tables::number(product, "bonusAmount", 1)}));
        }
    }
    if (rewards.empty()) return Value::map({{"status", Refused}});
    call.setBlock("orders", orders);
    return Value::map(
        {{"status", Done}, {"inventory", goods.inventory()}, {"resource", goods.resource()}, {"rewards", rewards}});
}

const Endpoints endpoints{{"api/v2/payment/can_purchase", canPurchase},
                          {"api/v2/payment/inappbilling_request", request},
                          {"api/v2/payment/inappbilling_deposit", deposit}};

// paid 240: so many yen were taken from the newest account.
const Command paid{"paid", [](Accounts& accounts, const std::string& rest) {
                       const auto newest =
                           accounts.byId(accounts.database().query("SELECT max(id) FROM account")[0][0].asInt64());
                       int64_t yen = 0;
                       if (const Value orders = newest ? accounts.block(*newest, "orders") : Value(); !orders.isNull())
                           for (const Value& order : orders.asList()) yen += order["yen"].asInt64();
                       if (std::to_string(yen) != rest)
                           throw std::runtime_error(std::to_string(yen) + " yen were paid");
                   }};

}
}
