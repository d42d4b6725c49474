/*
 * Works out from the tables what a level costs, which skills are open at a level and how many card
 * places a piece has. A Kind names the tables and columns, so the same code serves characters,
 * weapons and equipment. costOf builds on plainCostOf and scaleOf; nothing here keeps state or
 * changes an account.
 */
#include "server/rules/Levels.h"
#include "server/Tables.h"
#include <cmath>

namespace server::Levels {

using base::Value;

const Kind unit{"units", "unit_id", "energy", "chara_base", "chara_exp_rarity_", "exp", "chara_skills"};
const Kind weapon{"weapons", "weapon_id", "gold", "weapon_base", "weapon_cost_rarity_", "cost", "weapon_skills"};
const Kind equipment{"equipments", "equipment_id",    "gold", "equipment_base", "equipment_cost_rarity_",
                     "cost",       "equipment_skills"};

float plainCostOf(const Kind& kind, int64_t rarity, int64_t level) {
    const Value* step = Tables::row(kind.costs + std::to_string(rarity), std::to_string(level));
    return step ? float(Tables::number(*step, kind.cost)) : 0;
}

float scaleOf(const Value& row) {
    const Value* scale = row.find("enhanceCostScale");
    return scale ? scale->asFloat() : 1;
}

// A plain cost of 25 with a scale of 1.5 makes 37.5 and costs 37. Where the table has no cost
// above 0 the result is 1, so ask plainCostOf whether there is a next level.
int64_t costOf(const Kind& kind, const Value& row, int64_t rarity, int64_t level) {
    const float cost = plainCostOf(kind, rarity, level);
    return cost > 0 ? int64_t(std::floor(scaleOf(row) * cost)) : 1;
}

Value placesOf(const Value& row, const Value& cards) {
    std::vector<Value> places(cards.asList().begin(), cards.asList().end());
    // This can only grow the list: three cards stay three where the row tells of two places.
    places.resize(std::max(places.size(), size_t(Tables::number(row, "memocaSlotCount"))), "none");
    return places;
}

Value skillsAt(const Kind& kind, const Value& row, int64_t level) {
    std::vector<Value> skills;
    const Value *names = row.find("passiveSkills"), *levels = row.find("passiveSkillsOpenLevel");
    for (size_t i = 0; names && i < names->size(); ++i) {
        // A name without a level beside it is open from level 1.
        const int64_t opens = levels && i < levels->size() ? (*levels)[i].asInt64() : 1;
        const Value* entry = level < opens ? nullptr : Tables::row(kind.skills, (*names)[i].asText());
        const Value* ids = entry ? entry->find("catalogIds") : nullptr;
        if (!ids) continue; // a row that says nothing brings nothing
        for (const Value& skill : ids->asList()) skills.push_back(skill);
    }
    return skills;
}

}
