#include "server/Command.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Outfit.h"
#include "server/rules/Tutorial.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

std::string nameOr(const Value& name, const char* otherwise) {
    const std::string text(name.isNull() ? "" : name.asText());
    return text.empty() ? otherwise : text;
}

// What a character wears. Nobody else has a piece any more that she takes.
Value modify(Call& call) {
    const Value& id = call.request["unit_id"];
    const Value block = call.block("units");
    std::vector<Value> units(block.asList().begin(), block.asList().end());
    const auto her = std::ranges::find_if(units, [&](const Value& unit) { return Value::alike(unit["unit_id"], id); });
    if (her == units.end()) throw std::runtime_error("the player has no such character");
    Goods goods(call);
    for (const Outfit::Place& place : Outfit::Places) {
        const Value& number = call.request[place.slot];
        const bool isWorn = number.asInt64() != 0 && Outfit::fits(place, call.block(place.block), number);
        for (Value& unit : units)
            if (isWorn && Value::alike(unit[place.slot], number)) unit = unit.with(place.slot, 0);
        *her = her->with(place.slot, isWorn ? number : Value(0));
    }
    const std::string before((*her)["costume_id"].asText());
    if (const Value* costume = call.request.find("costume_id")) {
        const std::string name = nameOr(*costume, "none");
        const Value* row = Tables::row("chara_base", id.asText());
        if (name == "none" || goods.owned(name) || (row && Tables::text(*row, "defaultCostume") == name))
            *her = her->with("costume_id", name);
    }
    if (const Value* accessories = call.request.find("accessory_ids"); accessories && accessories->isList()) {
        std::vector<Value> worn;
        for (const Value& accessory : accessories->asList()) {
            const std::string name = nameOr(accessory, "");
            worn.emplace_back(name.empty() || goods.owned(name) ? name : "");
        }
        *her = her->with("accessory_ids", worn);
    }
    if (const Value* skill = call.request.find("sp_skill_id")) *her = her->with("sp_skill_id", nameOr(*skill, "none"));
    const bool isDressed = (*her)["costume_id"].asText() != before;
    call.setBlock("units", units);
    if (!isDressed) return Value::map();
    Tutorial::finish(call, goods, "main_dressChg");
    return Value::map({{"inventory", goods.inventory()}});
}

// weapons 3000: the newest account has so many more, of all kinds and levels. Before there is any account, each has.
const Command weapons{
    "weapons", [](Accounts& accounts, const std::string& rest) {
        const Value newest = accounts.database().query("SELECT max(id) FROM account")[0][0];
        const Value block = newest.isNull() ? Tables::own("newcomer")["weapons"]
                                            : accounts.block(*accounts.byId(newest.asInt64()), "weapons");
        const Value& kinds = Tables::rows("weapon_base");
        std::vector<Value> all(block.asList().begin(), block.asList().end());
        constexpr int64_t firstNumber = 100000;
        for (int64_t i = 0, level = 1; i < std::stoi(rest); level = level % 20 + 1)
            for (const auto& [id, row] : kinds.asMap())
                if (i < std::stoi(rest))
                    all.push_back(Goods::newPiece(std::string(id.string()), true, firstNumber + i++, level));
        accounts.own("weapons", all);
    }};

const Endpoints endpoints{{"api/v2/unit/modify", modify}};

}
}
