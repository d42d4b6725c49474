// A frontier away from its battles: those are stages.
#include "server/rules/Festas.h"
#include "server/rules/Frontiers.h"

namespace server {

using base::Value;

namespace {

// The one answer for everything that can't be done now. Success has status 0 and a detail.
const Value refused = Value::map({{"status", 1}});

Frontier frontierOf(const Call& call) { return {call, call.request["frontier_id"].asText()}; }

Value top(Call& call) {
    Frontier frontier = frontierOf(call);
    // These calls come before record() and hexes() are read, so the answer has the map as they
    // leave it.
    frontier.settle();
    frontier.leaveTheLast(); // now, since later the device still shows it
    const Value released = frontier.justReleased();
    return Value::map({{"accum_bonus", Frontier::bonus(call)},
                       {"festa_unread_count", Festa::unread(call)},
                       {"frontier", frontier.record()},
                       {"hexes", frontier.hexes()},
                       {"time_release_hexes", released}});
}

// Reads goods at the moment of the call, so whatever is given or taken has to be done before.
Value answer(const Call& call, const Goods& goods, Value::Map detail) {
    detail.set("inventory", goods.inventory().with("tutorial_progress", call.block("tutorial_progress")));
    detail.set("resource", goods.resource());
    return Value::map({{"status", 0}, {"detail", detail}});
}

// The map of an event that is over can be looked at, and no more.
template <Value (*change)(Call&, Frontier&)>
Value whileOn(Call& call) {
    // The change is a template argument, so each instance is a plain function that fits the table
    // of endpoints. The changes get a frontier that is on and needn't ask again.
    Frontier frontier = frontierOf(call);
    return frontier.isOn() ? change(call, frontier) : refused;
}

Value occupy(Call& call, Frontier& frontier) {
    const int64_t hex = call.request["hex_id"].asInt64();
    if (!frontier.canClear(hex, Frontier::By::Foot)) return refused;
    Goods goods(call);
    Value::Map detail = frontier.clear(goods, hex);
    return answer(call, goods, std::move(detail));
}

Value skip(Call& call, Frontier& frontier) {
    const int64_t hex = call.request["hex_id"].asInt64();
    if (!frontier.canClear(hex, Frontier::By::Skip)) return refused;
    // Any cost_case other than "gold" means the other price.
    const Frontier::Price price = frontier.priceOf(hex, call.request["cost_case"].asText() == "gold");
    Goods goods(call);
    // Paying is the last thing that can refuse. Were it done before canClear(), a refused hex
    // would cost her the price; were it done after clear(), the hex would be free for somebody who
    // can't pay.
    if (!goods.take(price.id, price.amount)) return refused;
    Value::Map detail = frontier.clear(goods, hex);
    return answer(call, goods, std::move(detail));
}

Value release(Call& call, Frontier& frontier) {
    const int64_t hex = call.request["hex_id"].asInt64();
    // No price is taken for this. The Goods below is there because answer() reads the inventory
    // and the resource from it.
    if (!frontier.canRelease(hex)) return refused;
    return answer(call, Goods(call), frontier.release(hex));
}

Value nextMap(Frontier& frontier, Value::Map detail) {
    if (!frontier.goOn()) return refused;
    // The frontier and its hexes are read after goOn(), so they belong to the map she has moved on
    // to.
    detail.set("frontier", frontier.record());
    detail.set("hexes", frontier.hexes());
    return Value::map({{"status", 0}, {"detail", detail}});
}

// Reaching the goal costs nothing, so there is no resource in this answer, unlike in the one of
// giveUp().
Value achieve(Call&, Frontier& frontier) { return frontier.hasReachedGoal() ? nextMap(frontier, {}) : refused; }

Value giveUp(Call& call, Frontier& frontier) {
    const Frontier::Price price = frontier.priceOfMap(call.request["cost_case"].asText() == "gold");
    Goods goods(call);
    // The order matters: take() runs only if she can give up, so a refusal on that ground costs
    // nothing.
    if (!frontier.canGiveUp() || !goods.take(price.id, price.amount)) return refused;
    Value::Map detail;
    detail.set("resource", goods.resource());
    return nextMap(frontier, std::move(detail));
}

Value getBonus(Call& call) {
    const Frontier::Gifts gifts = Frontier::gifts(call, call.request["party_number"].asInt64());
    std::vector<Value> cubes;
    // Units and ids go by the same index, and places without a unit are skipped. Of the units "a",
    // "" and "b" the first and third are listed, each with the id at its own place.
    for (size_t i = 0; i < gifts.units.size(); ++i)
        if (!gifts.units[i].empty())
            cubes.push_back(Value::map({{"unit_id", gifts.units[i]}, {"private_cube", gifts.ids[i]}}));
    return Value::map({{"status", 0},
                       {"detail", Value::map({{"accum_bonus", Frontier::bonus(call)},
                                              {"party_private_cubes", cubes},
                                              {"resolvable_unit_ids", Value::list({})}})}});
}

Value resolveBonus(Call& call) {
    const Frontier::Gifts gifts = Frontier::gifts(call, call.request["party_number"].asInt64());
    // A negative index becomes a huge number here, so the one comparison with the size below
    // catches it too.
    const auto index = size_t(call.request["reward_index"].asInt64());
    // The range is tested before the index is used, and empty() is called only once the index is
    // known to name a gift.
    if (index >= gifts.ids.size() || gifts.ids[index].empty() || !Frontier::empty(call)) return refused;
    Goods goods(call);
    const Value reward = goods.give(Goods::Good{gifts.ids[index]});
    return Value::map({{"status", 0},
                       {"detail", Value::map({{"accum_bonus", Frontier::bonus(call)},
                                              {"inventory", goods.inventory()},
                                              {"resource", goods.resource()},
                                              {"rewards", Value::list({reward})}})}});
}

// The changes to a map go through whileOn. The top page and the two requests about the bonus don't
// depend on isOn() here.
const Endpoints endpoints{{"api/v2/frontier/top", top},
                          {"api/v2/frontier/occupy_hex", whileOn<occupy>},
                          {"api/v2/frontier/subcontract_hex", whileOn<skip>},
                          {"api/v2/frontier/release_hex", whileOn<release>},
                          {"api/v2/frontier/achieve_map", whileOn<achieve>},
                          {"api/v2/frontier/give_up", whileOn<giveUp>},
                          {"api/v2/frontier/get_accum_bonus", getBonus},
                          {"api/v2/frontier/resolve_accum_bonus", resolveBonus}};

}
}
