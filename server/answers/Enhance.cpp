// Levels for characters, who take energy, and for their gear, which takes gold.
#include "server/Goods.h"
#include "server/Missions.h"
#include "server/Tables.h"
#include <cmath>

namespace server {

using base::Value;

namespace {

// One kind of thing that has levels.
struct Kind {
    const char *block, *id, *price;  // where it lies, which column names its row, and what pays
    const char *base, *costs, *cost; // tables, and the column of what a level costs
    const char* skills;              // what the names in the column "passiveSkills" stand for
};
const Kind unit{"units", "unit_id", "energy", "chara_base", "chara_exp_rarity_", "exp", "chara_skills"};
const Kind weapon{"weapons", "weapon_id", "gold", "weapon_base", "weapon_cost_rarity_", "cost", "weapon_skills"};
const Kind equipment{"equipments", "equipment_id",    "gold", "equipment_base", "equipment_cost_rarity_",
                     "cost",       "equipment_skills"};

// The device reckons the same, in float.
int64_t costOf(const Kind& kind, const Value& row, int64_t rarity, int64_t level) {
    const Value* step = Tables::row(kind.costs + std::to_string(rarity), std::to_string(level));
    if (!step) return 1;
    const Value* scale = row.find("enhanceCostScale");
    return int64_t(std::floor((scale ? scale->asFloat() : 1.f) * float(Tables::number(*step, kind.cost))));
}

Value skillsAt(const Kind& kind, const Value& row, int64_t level) {
    std::vector<Value> skills;
    const Value *names = row.find("passiveSkills"), *levels = row.find("passiveSkillsOpenLevel");
    for (size_t i = 0; names && i < names->size(); ++i) {
        const int64_t opens = levels && i < levels->size() ? (*levels)[i].asInt64() : 1;
        const Value* entry = level < opens ? nullptr : Tables::row(kind.skills, (*names)[i].asText());
        if (!entry) continue;
        for (const Value& skill : (*entry)["catalogIds"].asList()) skills.push_back(skill);
    }
    return skills;
}

struct Raised {
    Value before, after, resourceBefore;
};

// As many levels as the amount pays for. What is left counts for the next one, and at the last one stays with her.
Raised raise(Goods& goods, const Kind& kind, const Value& thing, int64_t amount) {
    const std::string id(thing[kind.id].asText());
    const Value *row = Tables::row(kind.base, id), *line = Tables::row("catalog", id);
    Raised result{thing, thing, goods.resource()};
    if (!row || !line || amount <= 0 || goods.owned(kind.price) < amount) return result;
    const int64_t rarity = Tables::number(*line, "rare", 1);
    const int64_t last = Tables::number(*row, "maxLv", 1) + (&kind == &unit ? thing["gradeup_count"].asInt64() : 0);
    int64_t level = thing["level"].asInt64(), exp = thing["exp"].asInt64() + amount;
    for (; level < last && exp >= costOf(kind, *row, rarity, level); ++level) exp -= costOf(kind, *row, rarity, level);
    const int64_t unused = level < last ? 0 : std::min(exp, amount);
    if (unused == amount) return result;
    goods.take(kind.price, amount - unused);
    result.after =
        thing.with("level", level).with("exp", exp - unused).with("passive_skills", skillsAt(kind, *row, level));
    goods.put(kind.block, result.after);
    return result;
}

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
    Missions::happened(call, Missions::Enhanced);
    return Value::map({{"before", Value::map({{"unit", raised.before}, {"resource", raised.resourceBefore}})},
                       {"after", Value::map({{"unit", raised.after}, {"resource", goods.resource()}})},
                       {"inventory", goods.inventory()}});
}

Value enhanceArmament(Call& call) {
    Goods goods(call);
    const Value* number = call.request.find("weapon_number");
    const bool isWeapon = number && !number->isNull() && number->asInt64() != 0;
    const char* name = isWeapon ? "weapon" : "equipment";
    const Value piece = isWeapon ? find(call, "weapons", "weapon_number", *number)
                                 : find(call, "equipments", "equipment_number", call.request["equipment_number"]);
    const Raised raised = raise(goods, isWeapon ? weapon : equipment, piece, call.request["gold"].asInt64());
    Missions::happened(call, Missions::Enhanced);
    return Value::map({{"before", Value::map({{name, raised.before}, {"resource", raised.resourceBefore}})},
                       {"after", Value::map({{name, raised.after}, {"resource", goods.resource()}})},
                       {"inventory", Value::map({{"achievements", Value::list({})}, {"offerboards", Value::list({})}})},
                       {"inventory2", goods.inventory()}});
}

const Endpoints endpoints{{"api/v2/unit/enhance", enhanceUnit}, {"api/v2/armament/enhance", enhanceArmament}};

}
}
