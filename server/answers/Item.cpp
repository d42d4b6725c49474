// Trading one thing for another. content/server/exchange.json has the groups with their offers.
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Missions.h"
#include "server/rules/Round.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

constexpr int Done = 0, Gone = 1, PeriodReset = 2; // what "status" says
constexpr const char* Ticket = "ticket_001_01";
constexpr int64_t MostAtOnce = 1'000'000; // of one offer

// --- gacha points turn into tickets

Value exchangePoints(Call& call) {
    const int64_t price = Tables::constant("gachaTicketPrice", 100);
    Goods goods(call);
    const int64_t tickets = price > 0 ? goods.owned("gacha_point") / price : 0;
    if (tickets > 0 && goods.take("gacha_point", tickets * price)) goods.give({Ticket, tickets});
    return Value::map({{"inventory", goods.inventory()}, {"resource", goods.resource()}});
}

// --- the shop

// How often she has taken an offer, when, and in which round of its shelf: all are counted anew when that comes back,
// and those of a day on the next one.
Value takenOf(const Call& call, const Value& group, const Value& offer) {
    const std::string id(offer["exchange_id"].asText());
    const Value all = call.block("exchanges", Value::map()), *own = all.find(id);
    const Round now = Round::of(group);
    const Value none = now.notedIn(Value::map({{"day", Clock::today()}, {"count", 0}}));
    if (!own) return none;
    const int64_t lastDay = (*own)["day"].asInt64(), day = Clock::todayAfter(lastDay);
    // Older counts know only their day.
    const Value known = Round::in(*own) ? *own : own->with("since", Clock::midnight(lastDay + 1) - 1);
    if (now.isAfter(Round::in(known))) return none;
    const bool isOver = offer.contains("daily") && lastDay != day;
    const Value taken = now.notedIn(known).with("day", day).with("count", isOver ? 0 : (*own)["count"].asInt64());
    if (!Value::alike(taken, *own)) call.setBlock("exchanges", all.with(id, taken));
    return taken;
}

Value shown(const Call& call, const Value& group, const Value& offer) {
    const int64_t most = Tables::number(offer, "remain_count", -1);
    const int64_t left = most < 0 ? most : std::max<int64_t>(0, most - takenOf(call, group, offer)["count"].asInt64());
    const Value* isOpen = offer.find("is_unlock");
    const bool canBeHad = left != 0 && (!isOpen || isOpen->asBool());
    const Value seen = call.block("exchange_olders", Value::list({}));
    Value record = offer.with("remain_count", left).with("is_new", canBeHad && !contains(seen, offer["exchange_id"]));
    if (!offer.contains("daily")) return record.with("limit_type", 1); // what is gone is gone for good
    return record.without("daily").with("reset_scheduled_at", Clock::midnight(Clock::today() + 1));
}

Value groupOf(const Call& call, const Value& group) {
    std::vector<Value> items;
    for (const Value& offer : group["items"].asList()) items.push_back(shown(call, group, offer));
    return group.with("items", items).without("start_at");
}

Value getExchangeList(Call& call) {
    std::vector<Value> groups;
    for (const Value& group : Tables::own("exchange")["groups"].asList()) {
        if (!Tables::isOn(group)) continue;
        const std::string name = "the shelf \"" + Tables::text(group, "group_id") + "\"";
        if (const Value shelf = call.part(name, [&] { return groupOf(call, group); }); !shelf.isNull())
            groups.push_back(shelf);
    }
    return Value::map({{"groups", groups}});
}

Value setOlder(Call& call) {
    const Value known = call.block("exchange_olders", Value::list({}));
    std::vector<Value> all(known.asList().begin(), known.asList().end());
    for (const Value& id : call.request["exchange_ids"].asList())
        if (!contains(all, id)) all.push_back(id);
    call.setBlock("exchange_olders", all);
    return Value::map();
}

Value exchange(Call& call) {
    Goods goods(call);
    auto answer = [&](int status, const Value& group, const Value& rewards = Value::list({})) {
        Value result = Value::map({{"status", status},
                                   {"inventory", goods.inventory()},
                                   {"resource", goods.resource()},
                                   {"rewards", rewards}});
        return group.isNull() ? result : result.with("group", groupOf(call, group));
    };
    for (const Value& group : Tables::own("exchange")["groups"].asList()) {
        if (!Value::alike(group["group_id"], call.request["group_id"]) || !Tables::isOn(group)) continue;
        for (const Value& offer : group["items"].asList()) {
            if (!Value::alike(offer["exchange_id"], call.request["exchange_id"])) continue;
            // She chose from yesterday's list: without a group the device loads all of them anew.
            if (offer.contains("daily") &&
                Clock::day(call.request["prev_exchange_called_at"].asInt64()) != Clock::today())
                return answer(PeriodReset, {});
            const Value now = shown(call, group, offer), *unlocked = now.find("is_unlock");
            const int64_t count = call.request["amount"].asInt64(), left = now["remain_count"].asInt64();
            const int64_t price = now["cost_amount"].asInt64();
            if (count < 1 || count > MostAtOnce || (left >= 0 && count > left) || (unlocked && !unlocked->asBool()) ||
                !goods.take(std::string(now["material_id"].asText()), price * count))
                return answer(Gone, group);
            const Goods::Good good{std::string(now["catalog_id"].asText()), now["amount"].asInt64() * count};
            const Value rewards = goods.give(std::vector{good});
            const Value taken = takenOf(call, group, offer);
            call.setBlock("exchanges", call.block("exchanges", Value::map())
                                           .with(std::string(offer["exchange_id"].asText()),
                                                 taken.with("count", taken["count"].asInt64() + count)));
            Missions::happened(call, Missions::Exchanged, count);
            return answer(Done, group, rewards);
        }
    }
    return answer(Gone, {});
}

const Endpoints endpoints{{"api/v2/item/gacha_point_exchange", exchangePoints},
                          {"api/v2/item/get_exchange_list", getExchangeList},
                          {"api/v2/item/set_older_exchange_list", setOlder},
                          {"api/v2/item/exchange", exchange}};

}
}
