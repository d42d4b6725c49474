// Skills that never work, or are used up for nothing.
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"

namespace packer {

using base::Value;

namespace {

constexpr int64_t details[] = {
#define DETAIL(name, number, what) number,
#include "battle/skills/SkillDetailTypes.def"
#undef DETAIL
};
constexpr int64_t triggers[] = {
#define TRIGGER(name, number, what) number,
#include "battle/skills/SkillTriggerTypes.def"
#undef TRIGGER
};
constexpr int64_t ofAllScreens[] = {1401, 1402}; // her whole life is counted before the battle

// What a skill does, when, and to whom.
void checkParts(const KnownRows& rows) {
    const auto isOneOf = [](const auto& known, const Value& row) {
        return std::ranges::count(known, wholeOf(row, "type")) > 0;
    };
    const auto unknown = [](const Value& row) {
        return std::to_string(wholeOf(row, "type")) + " stands for nothing: docs/numbers.md has all of them";
    };
    for (auto [id, row] : rows.rowsOf("skillDetail").asMap()) {
        if (!isOneOf(details, row)) rows.refuse("skillDetail", id.string(), "type", unknown(row));
        const auto reached = listOf(row, "target");
        if (!isOneOf(ofAllScreens, row) &&
            std::ranges::none_of(reached, [](const Value& each) { return each.asDouble() != 0; }))
            rows.refuse("skillDetail", id.string(), "target",
                        "needs somebody whom it reaches: [1] is herself, [1, 1] also the reserve");
    }
    for (auto [id, row] : rows.rowsOf("skillTrigger").asMap())
        if (!isOneOf(triggers, row)) rows.refuse("skillTrigger", id.string(), "type", unknown(row));
}

// Who carries a skill has it by a row of her table, which names it. It counts how often it has come on.
void checkPassives(const KnownRows& rows) {
    for (auto [table, skills] : {std::pair{"weapon_base", "weapon_skills"},
                                 {"equipment_base", "equipment_skills"},
                                 {"chara_base", "chara_skills"}})
        for (auto [id, row] : rows.rowsOf(table).asMap())
            for (const Value& skill : listOf(row, "passiveSkills"))
                if (const std::string name(skill.asText()); !name.empty() && !rows.has({skills}, name))
                    rows.refuse(table, id.string(), "passiveSkills", rows.missing({skills}, name));
    for (auto [id, row] : rows.rowsOf("skillPassive").asMap())
        if (!row.empty() && numberOf(row, "activateLimit") == 0)
            rows.refuse("skillPassive", id.string(), "activateLimit",
                        "says how often it can come on, -1 for ever: with 0 it never does");
}

// An active skill switches them on in the midst of a battle.
void checkTimings(const KnownRows& rows) {
    constexpr int64_t first = 2, last = 4;
    const Value& passives = rows.rowsOf("skillPassive");
    for (auto [id, row] : rows.rowsOf("skillActive").asMap())
        for (const Value& passive : listOf(row, "passiveList"))
            if (const Value* skill = passives.find(passive.asText()))
                if (const int64_t timing = wholeOf(*skill, "checkTiming"); timing < first || timing > last)
                    rows.refuse("skillPassive", std::string(passive.asText()), "checkTiming",
                                "\"" + id.string() +
                                    "\" switches it on, which needs 2 (in any frame), 3 (as she attacks) or 4 (as she "
                                    "is hit)");
}

// Whoever fires needs somebody to aim at. A button that works all the same would use the skill up for nothing.
void checkUses(const KnownRows& rows) {
    const Value& skills = rows.rowsOf("skillActive");
    for (auto [id, row] : rows.rowsOf("equipment_base").asMap()) {
        const std::string name = textOf(row, "activeSkill");
        const Value* skill = skills.find(name);
        if (skill && !textOf(*skill, "shotId").empty() && listOf(*skill, "passiveList").empty() &&
            textOf(*skill, "shieldId").empty() && numberOf(*skill, "isNolockActivate") != 0)
            rows.refuse("skillActive", name, "isNolockActivate",
                        "only fires, and without a target nothing leaves: its use would be lost");
    }
}

}

void checkSkills(const KnownRows& rows) {
    checkParts(rows);
    checkPassives(rows);
    checkTimings(rows);
    checkUses(rows);
}

}
