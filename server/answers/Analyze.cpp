// The analysis of cubes. What was in one is given at once; then its dealer is busy.
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Missions.h"
#include <random>
#include <set>

namespace server {

using base::Value;

namespace {

// These numbers are stored in the account's orders and sent to the device as they are, so changing
// one would change the meaning of orders already kept.
enum Status { Ready = 0, Busy = 1 };
constexpr int Dealers = 4;
constexpr const char* Ticket = "ticket_010_01";
constexpr const char* Bonus = "mat_ember"; // for several cubes at once

// Gives one order per dealer, at the position of its index, whatever the account holds: missing
// ones are filled in as ready, and any beyond the fourth are dropped. Nothing is saved here; who
// changes the list stores it.
std::vector<Value> ordersOf(const Call& call) {
    const Value known = call.block("analyze_orders");
    std::vector<Value> orders;
    for (int i = 0; i < Dealers; ++i) {
        Value order =
            !known.isNull() && size_t(i) < known.size()
                ? known[size_t(i)]
                : Value::map({{"order_index", i}, {"ready_at", 0}, {"remain_count", 1}, {"status", int(Ready)}});
        // No timer ends an analysis. A dealer becomes free when the orders are next read at or
        // after "ready_at".
        if (order["ready_at"].asInt64() <= Clock::now()) order = order.with("ready_at", 0).with("status", int(Ready));
        orders.push_back(order);
    }
    return orders;
}

// Looks at the status alone, so the order must come from ordersOf; one read straight from the
// block could still say busy after its time.
bool isBusy(const Value& order) { return order["status"].asInt64() == Busy; }

// Zero before the first sale, which lies in the past and so lets that sale through.
int64_t sellReadyAt(const Call& call) {
    const Value known = call.block("analyze_sale");
    return known.isNull() ? 0 : known.asInt64();
}

Value getOrders(Call& call) { return Value::map({{"orders", ordersOf(call)}, {"sell_ready_at", sellReadyAt(call)}}); }

// One of what can be in it.
Goods::Good contentOf(const Value& cube) {
    // Seeded once and then shared by all calls, so that each draw goes on from the last.
    static std::mt19937_64 engine{std::random_device{}()};
    const Value* ids = cube.find("catalogIds");
    if (!ids || ids->empty()) return {"gold", 300};
    // Each place in the list is about equally likely, so an id that stands there twice comes about
    // twice as often.
    return {std::string((*ids)[engine() % ids->size()].asText()), 1};
}

// Fractions count: 2.5 minutes make a dealer busy for 150 seconds.
double minutesOf(const Value& cube) {
    const Value* minutes = cube.find("analyzeMinute");
    return minutes ? minutes->asDouble() : 0;
}

Value requestOrder(Call& call) {
    std::vector<Value> orders = ordersOf(call);
    Goods goods(call);
    std::vector<Value> rewards;
    std::vector<std::string> cubes;
    // Read before the loop gives anything, so that the device can compare it with "after".
    const Value before = goods.resource();
    for (const Value& wanted : call.request["orders"].asList()) {
        const int64_t index = wanted["order_index"].asInt64();
        const std::string id(wanted["catalog_id"].asText());
        const Value* cube = Tables::row("analyze_cube", id);
        // The range is checked before the index is used. As the loop marks its dealers busy in
        // this same list, a request that names one twice fails at the second.
        if (index < 0 || index >= Dealers || isBusy(orders[size_t(index)]))
            throw std::runtime_error("the dealer is busy: " + std::to_string(index));
        if (!cube || !goods.take(id, 1)) throw std::runtime_error("the player has no " + id);
        const int64_t seconds = int64_t(minutesOf(*cube) * 60);
        orders[size_t(index)] =
            orders[size_t(index)].with("status", int(Busy)).with("ready_at", Clock::now() + seconds);
        rewards.push_back(goods.give(contentOf(*cube)));
        cubes.push_back(id);
    }
    if (cubes.empty()) throw std::runtime_error("there is no cube to analyse");
    // The table has a step for each number of cubes: three take the entry at index 2. Where the
    // list is shorter than that, there is no bonus at all.
    const Value* bonus = Tables::row("defines", "analyzeBulkBonus");
    const Value* steps = bonus ? bonus->find("value") : nullptr;
    // Not among the rewards, which stand for a cube each: the window tells of it by their number.
    if (steps && steps->size() >= cubes.size())
        goods.part("what several cubes bring",
                   [&] { return goods.give({Bonus, (*steps)[cubes.size() - 1].asInt64()}); });
    call.setBlock("analyze_orders", orders);
    for (const std::string& cube : cubes) Missions::happened(call, Missions::Analyzed, 1, {cube});
    std::vector<Value> items;
    // The set names each kind once, with what is left of it, even if several dealers got the same.
    for (const std::string& id : std::set<std::string>(cubes.begin(), cubes.end()))
        items.push_back(Value::map({{"item_id", id}, {"amount", goods.owned(id)}}));
    return Value::map({{"after", Value::map({{"items", items}, {"resource", goods.resource()}})},
                       {"before", Value::map({{"resource", before}})},
                       {"inventory", goods.inventory()},
                       {"lot_status", 0},
                       {"orders", orders},
                       {"rewards", rewards}});
}

// Each dealer is priced alone, as the window says.
Value forceReady(Call& call) {
    // A negative index means all dealers, another one only its own.
    const int64_t index = call.request["order_index"].asInt64();
    const bool isTicket = call.request["cost_case"].asText() == "ticket";
    const int64_t unit = Tables::constant(isTicket ? "analyzeMinutePerTicket" : "analyzeMinutePerPrice");
    std::vector<Value> orders = ordersOf(call);
    int64_t cost = 0;
    for (int i = 0; i < Dealers; ++i) {
        Value& order = orders[size_t(i)];
        if ((index >= 0 && index != i) || !isBusy(order)) continue;
        // Both roundings go up. With 61 seconds left and a unit of 30 it is 2 minutes, then (2 +
        // 29) / 30 = 1 to pay. Two dealers with 31 minutes each cost 2 + 2 = 4, while their sum of
        // 62 would cost 3.
        const int64_t minutes = (order["ready_at"].asInt64() - Clock::now() + 59) / 60;
        cost += unit > 0 ? (minutes + unit - 1) / unit : 0;
        order = order.with("status", int(Ready)).with("ready_at", 0);
    }
    Goods goods(call);
    // A missing constant reads as 0 and is refused here, or the wait would end for nothing. The
    // freed orders are stored only once the price is taken.
    if (unit <= 0 || !goods.take(isTicket ? Ticket : "gem", cost))
        throw std::runtime_error("the player can't pay " + std::to_string(cost));
    call.setBlock("analyze_orders", orders);
    return Value::map({{"inventory", goods.inventory()}, {"orders", orders}, {"resource", goods.resource()}});
}

Value sellAll(Call& call) {
    if (sellReadyAt(call) > Clock::now()) throw std::runtime_error("the cubes can't be sold yet");
    Goods goods(call);
    int64_t sold = 0;
    for (const auto& [id, row] : Tables::rows("analyze_cube").asMap()) {
        const int64_t count = goods.owned(id.string());
        // Only what could really be taken is paid for.
        if (count && goods.take(id.string(), count)) sold += count;
    }
    // Thrown before the new time is set, so an attempt without cubes starts no wait.
    if (!sold) throw std::runtime_error("there is no cube to sell");
    goods.give({"gold", sold * Tables::constant("analyzeSellPrice")});
    const int64_t readyAt = Clock::now() + 60 * Tables::constant("analyzeSellWaitMinute");
    call.setBlock("analyze_sale", readyAt);
    return Value::map({{"inventory", goods.inventory()}, {"resource", goods.resource()}, {"sell_ready_at", readyAt}});
}

const Endpoints endpoints{{"api/v2/analyze/get_orders", getOrders},
                          {"api/v2/analyze/request_order", requestOrder},
                          {"api/v2/analyze/force_ready", forceReady},
                          {"api/v2/analyze/sell_all", sellAll}};

}
}
