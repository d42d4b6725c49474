/*
 * Saves a party the player has rearranged. modify has slotsOf bring the request into one form,
 * puts the result in place of the stored party with the same type and number, and finishes a
 * tutorial step if the party now has more units than before. A party that isn't stored yet is not
 * added.
 */
#include "server/rules/Goods.h"
#include "server/rules/Tutorial.h"
#include <charconv>
#include <map>

namespace server {

using base::Value;

namespace {

constexpr int MostSlots = 4;

bool owns(const Call& call, const Value& unit) {
    const Value units = call.block("units");
    return std::ranges::any_of(units.asList(), [&](const Value& one) { return Value::alike(one["unit_id"], unit); });
}

// {slot: {unit_id}}, or a list of them; kept as a list in which nobody is "none".
Value slotsOf(const Call& call) {
    // Sorted by slot, so the list below can be built from front to back whatever order the request
    // has.
    std::map<int, Value> slots;
    const auto take = [&](int slot, const Value& one) {
        const Value* unit = one.find("unit_id");
        // Slots outside 0 to 3 are dropped. A unit that is missing or not hers leaves the slot
        // empty.
        if (slot >= 0 && slot < MostSlots) slots[slot] = unit && owns(call, *unit) ? *unit : Value("none");
    };
    const Value& told = call.request["slots"];
    if (told.isList())
        for (int slot = 0; const Value& one : told.asList()) take(slot++, one);
    else
        for (const auto& [key, one] : told.asMap()) {
            // Stays -1 if the key doesn't begin with a number, and take then drops it.
            int slot = -1;
            const std::string number = key.string();
            std::from_chars(number.data(), number.data() + number.size(), slot);
            take(slot, one);
        }
    std::vector<Value> list;
    // Fills the gaps, since the place in the list is the slot: units in 0 and 2 give three entries
    // with "none" in the middle. Nothing is added behind the last slot told.
    for (const auto& [slot, unit] : slots) {
        while (int(list.size()) < slot) list.push_back(Value::map({{"unit_id", "none"}}));
        list.push_back(Value::map({{"unit_id", unit}}));
    }
    return list;
}

int64_t sizeOf(const Value& party) {
    return std::ranges::count_if(party["slots"].asList(),
                                 [](const Value& slot) { return slot["unit_id"].asText() != "none"; });
}

Value modify(Call& call) {
    const Value &type = call.request["party_type"], &number = call.request["party_number"];
    const Value party = Value::map({{"party_number", number}, {"party_type", type}, {"slots", slotsOf(call)}});
    const Value parties = call.block("parties");
    bool hasGrown = false;
    std::vector<Value::Entry> groups;
    for (const auto& [key, group] : parties.asMap()) {
        std::vector<Value> list(group.asList().begin(), group.asList().end());
        for (Value& one : list)
            if (Value::alike(one["party_type"], type) && Value::alike(one["party_number"], number)) {
                // Compared before the old party is overwritten; afterwards both sizes would be the
                // same.
                hasGrown = sizeOf(party) > sizeOf(one);
                one = party;
            }
        groups.push_back({key, list});
    }
    call.setBlock("parties", Value::map(groups));
    Goods goods(call);
    if (hasGrown) Tutorial::finish(call, goods, "main_1stPartyEdit");
    return Value::map({{"inventory", goods.inventory()}});
}

const Endpoints endpoints{{"api/v2/party/modify", modify}};

}
}
