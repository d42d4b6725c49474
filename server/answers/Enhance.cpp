// Levels for characters, who take energy, and for their gear, which takes gold.
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Levels.h"
#include "server/rules/Missions.h"
#include "server/rules/Tutorial.h"

namespace server {

using base::Value;
using namespace Levels;

namespace {

// before and after are equal when nothing was raised, and both callers tell success by comparing
// them. resourceBefore is read before anything is paid.
struct Raised {
    Value before, after, resourceBefore;
};

// As many levels as the amount pays for. What is left counts for the next one, and at the last one stays with her.
Raised raise(Goods& goods, const Kind& kind, const Value& thing, int64_t amount) {
    const std::string id(thing[kind.id].asText());
    const Value *row = Tables::row(kind.base, id), *line = Tables::row("catalog", id);
    Raised result{thing, thing, goods.resource()};
    // Every way out up to here leaves goods untouched: no row in either table, an amount of zero
    // or less, or more than she owns.
    if (!row || !line || amount <= 0 || goods.owned(kind.price) < amount) return result;
    const int64_t rarity = Tables::number(*line, "rare", 1);
    // The kind is recognised by its address, so callers have to pass the unit object itself. A
    // copy of it would lose the levels that gradeup_count adds.
    const int64_t last = Tables::number(*row, "maxLv", 1) + (&kind == &unit ? thing["gradeup_count"].asInt64() : 0);
    int64_t level = thing["level"].asInt64(), exp = thing["exp"].asInt64() + amount;
    // With 30 exp kept, an amount of 100 and costs of 50 and 60, the 130 pay for two levels and 20
    // stay as exp.
    for (; level < last && exp >= costOf(kind, *row, rarity, level); ++level) exp -= costOf(kind, *row, rarity, level);
    // At the last level only what this call brought can be unused, never more than the amount.
    // With 30 exp kept, an amount of 100 and a last step that costs 50, 80 are left over, so 20
    // are taken and exp becomes 0.
    const int64_t unused = level < last ? 0 : std::min(exp, amount);
    if (unused == amount) return result;
    goods.take(kind.price, amount - unused);
    // The skills depend on the level, so they are worked out again and stored together with it.
    result.after =
        thing.with("level", level).with("exp", exp - unused).with("passive_skills", skillsAt(kind, *row, level));
    goods.put(kind.block, result.after);
    return result;
}

// Gives the first match, and throws rather than answering null, so callers can use the result
// unchecked.
Value find(const Call& call, const char* block, const char* key, const Value& wanted) {
    const Value all = call.block(block);
    for (const Value& one : all.asList())
        if (Value::alike(one[key], wanted)) return one;
    throw std::runtime_error(std::string("the player has no such thing in ") + block);
}

Value enhanceUnit(Call& call) {
    Goods goods(call);
    const Raised raised =
        raise(goods, unit, find(call, "units", "unit_id", call.request["unit_id"]), call.request["energy"].asInt64());
    // A request that raised nothing still gets the full answer, but counts for no mission and
    // finishes no lesson.
    if (!(raised.after == raised.before)) {
        Missions::happened(call, Missions::Enhanced, 1, {"BINGO_MSG_KIND_CHARA"});
        Tutorial::finish(call, goods, "main_unitEnhance");
    }
    return Value::map({{"before", Value::map({{"unit", raised.before}, {"resource", raised.resourceBefore}})},
                       {"after", Value::map({{"unit", raised.after}, {"resource", goods.resource()}})},
                       {"inventory", goods.inventory()}});
}

Value enhanceArmament(Call& call) {
    Goods goods(call);
    const Value* number = call.request.find("weapon_number");
    // A weapon number that is absent, null or 0 means that the request is about an equipment.
    const bool isWeapon = number && !number->isNull() && number->asInt64() != 0;
    const char* name = isWeapon ? "weapon" : "equipment";
    const Value piece = isWeapon ? find(call, "weapons", "weapon_number", *number)
                                 : find(call, "equipments", "equipment_number", call.request["equipment_number"]);
    const Raised raised = raise(goods, isWeapon ? weapon : equipment, piece, call.request["gold"].asInt64());
    if (!(raised.after == raised.before)) {
        Missions::happened(call, Missions::Enhanced, 1, {"BINGO_MSG_KIND_GEAR"});
        Tutorial::finish(call, goods, "main_armamentEnhance");
    }
    return Value::map({{"before", Value::map({{name, raised.before}, {"resource", raised.resourceBefore}})},
                       {"after", Value::map({{name, raised.after}, {"resource", goods.resource()}})},
                       {"inventory", Value::map({{"achievements", Value::list({})}, {"offerboards", Value::list({})}})},
                       {"inventory2", goods.inventory()}});
}

const Endpoints endpoints{{"api/v2/unit/enhance", enhanceUnit}, {"api/v2/armament/enhance", enhanceArmament}};

}
}
