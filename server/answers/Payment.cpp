// The store, with play money: a purse that is full again each month. What was paid stays noted until it is credited,
// whatever breaks in between.
#include "base/DateTime.h"
#include "server/Clock.h"
#include "server/Command.h"
#include "server/Tables.h"
#include "server/rules/AgeLimit.h"
#include "server/rules/Goods.h"
#include "server/rules/Inbox.h"
#include "server/rules/ParentalLock.h"

namespace server {

using base::Value;

namespace {

constexpr int Done = 0, Refused = 1;
enum Permission { Yes, AgeNotSet, TooYoung, PasswordMismatch, PurseIsEmpty, AsksFirst }; // what can_purchase says

std::vector<Value> ordersOf(const Call& call) {
    const Value known = call.block("orders");
    if (known.isNull()) return {};
    return {known.asList().begin(), known.asList().end()};
}

const Value* productOf(const Value& order) {
    const Value* wanted = order.find("product_id");
    if (!wanted || !wanted->isText()) return nullptr;
    for (auto [id, product] : Tables::rows("payment_element").asMap())
        if (Tables::text(product, "android_productId") == wanted->asText()) return Tables::row("payment_element", id);
    return nullptr;
}

base::DateTime inJapan(int64_t at) { return base::DateTime::fromUnix(at).at(9 * 60); }

// What a product brings, as the order notes it: it may be gone from the shop before it has come.
std::vector<Value> goodsOf(const Value& product) {
    const auto good = [](const std::string& id, int64_t amount) {
        return Value::map({{"catalog_id", id}, {"amount", amount}});
    };
    std::vector<Value> goods{good("gem", Tables::number(product, "pgem") + Tables::number(product, "fgem"))};
    if (const std::string bonus = Tables::text(product, "bonusId"); !bonus.empty())
        goods.push_back(good(bonus, Tables::number(product, "bonusAmount", 1)));
    return goods;
}

bool isOnSale(const Value& product) {
    const base::DateTime now = inJapan(Clock::now());
    return base::DateTime::parse(Tables::text(product, "startAt"), now) <= now &&
           now < base::DateTime::parse(Tables::text(product, "endAt"), now);
}

// What she has paid since the month began; a clock that is turned back fills no purse. Orders from before there was one
// don't know their day.
int64_t spentThisMonth(const Call& call) {
    const int64_t begin = Clock::midnight(Clock::today() + 1 - inJapan(Clock::now()).day());
    int64_t spent = 0;
    for (const Value& order : ordersOf(call))
        if (!Tables::isNextRound(Tables::number(order, "at"), begin)) spent += order["yen"].asInt64();
    return spent;
}

Permission permissionFor(const Call& call, const Value* product) {
    const Value* limit = ageLimitOf(call);
    if (!limit) return AgeNotSet;
    if (!(*limit)["charge"].asBool()) return TooYoung;
    const int64_t purse = Tables::number(*limit, "chargeLimit"), spent = spentThisMonth(call);
    if (spent + (product ? Tables::number(*product, "android_yen_tax") : 0) > purse) return PurseIsEmpty;
    const bool hasStopper = Tables::number(call.block("setting"), "stopper") == 1;
    return hasStopper && spent * 2 >= purse ? AsksFirst : Yes;
}

Value canPurchase(Call& call) {
    const bool isOpen = ParentalLock::isOpenedBy(call, call.request.find("password"));
    return Value::map({{"status", int64_t(isOpen ? permissionFor(call, productOf(call.request)) : PasswordMismatch)}});
}

// Takes the price, but not twice for what isn't credited yet.
Value request(Call& call) {
    const Value* product = productOf(call.request);
    if (!product) return Value::map({{"status", Refused}});
    std::vector<Value> orders = ordersOf(call);
    const std::string id = Tables::text(*product, "android_productId");
    for (const Value& order : orders)
        if (order["product_id"].asText() == id && !order["is_credited"].asBool()) return Value::map({{"status", Done}});
    const Permission permission = permissionFor(call, product);
    if (!isOnSale(*product) || (permission != Yes && permission != AsksFirst)) return Value::map({{"status", Refused}});
    orders.push_back(Value::map({{"product_id", id},
                                 {"yen", Tables::number(*product, "android_yen_tax")},
                                 {"at", Clock::now()},
                                 {"goods", goodsOf(*product)},
                                 {"is_credited", false}}));
    call.setBlock("orders", orders);
    return Value::map({{"status", Done}});
}

// Older orders go by the shop, and wait as long as it lacks their product.
Value goodsOfOrder(const Value& order) {
    if (const Value* goods = order.find("goods")) return *goods;
    const Value* product = productOf(order);
    return product ? goodsOf(*product) : Value::list({});
}

Value deposit(Call& call) {
    std::vector<Value> orders = ordersOf(call), rewards;
    Goods goods(call);
    for (Value& order : orders) {
        if (order["is_credited"].asBool()) continue;
        for (const Value& good : goodsOfOrder(order).asList()) {
            order = order.with("is_credited", true);
            const std::string id(good["catalog_id"].asText());
            if (Tables::row("catalog", id))
                rewards.push_back(goods.give({id, good["amount"].asInt64()}));
            else // a bonus that the world doesn't have any more
                Inbox::put(call, id, good["amount"].asInt64(), "お買い上げのおまけです");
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
