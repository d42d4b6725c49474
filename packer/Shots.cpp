// Shots and blows that would be without effect: nothing tells that in a fight.
#include "battle/shots/AttackDefine.h"
#include "packer/Cells.h"
#include "packer/RowChecks.h"

namespace packer {

using base::Value;

namespace {

// Who fires has as many bullets as stand here.
void checkPools(const KnownRows& rows) {
    // Only whether poolSize is there is asked, not what it says. A row whose eventType is missing
    // or no number reads as 0 through numberOf and is passed over.
    constexpr double fires = 2;
    for (const char* table : {"playerShotEvent", "attackEvent"})
        for (auto [id, row] : rows.rowsOf(table).asMap())
            if (numberOf(row, "eventType") == fires && !row.contains("poolSize"))
                rows.refuse(table, id.string(), "effectId",
                            "needs \"poolSize\", how many of them fly at once: without it nothing leaves");
}

// "pshot_gun" of "pshot_gun_2_1": the event has its command behind it, and its own number.
std::string shotOf(std::string id) {
    // Each round cuts at the last '_': "pshot_gun_2_1" becomes "pshot_gun_2", then "pshot_gun".
    // Where no '_' is left, rfind gives npos, the largest size there is, so min keeps the id as it
    // stands.
    for (int number = 0; number < 2; ++number) id.resize(std::min(id.size(), id.rfind('_')));
    return id;
}

// Funnels of one look wait in one pool, to which each event of a shot adds its own.
void checkFunnels(const KnownRows& rows) {
    constexpr double launches = 3;
    // The key is the shot together with its effectId, so events of one shot with different looks
    // don't share a sum. Rows "a_1_1" and "a_2_1" of one effect with a poolSize of 3 each make a
    // pool of 6, and a count of 5 passes in either.
    std::map<std::pair<std::string, std::string>, double> pools;
    const Value& events = rows.rowsOf("playerShotEvent");
    const auto poolOf = [&](std::string_view id, const Value& row) -> double& {
        return pools[{shotOf(std::string(id)), textOf(row, "effectId")}];
    };
    // All sums must be complete before the first count is compared, hence two walks over the same
    // rows: a late row may still add to the pool of an early one.
    for (auto [id, row] : events.asMap())
        if (numberOf(row, "eventType") == launches) poolOf(id.string(), row) += numberOf(row, "poolSize");
    for (auto [id, row] : events.asMap())
        if (numberOf(row, "eventType") == launches && poolOf(id.string(), row) < numberOf(row, "count"))
            rows.refuse("playerShotEvent", id.string(), "count",
                        "is more than \"poolSize\" has room for: the others don't come");
}

// Taps, shots out of a dash and the charge are commands of their own.
void checkGuns(const KnownRows& rows) {
    constexpr double gun = 2;
    const KnownRows::Tables events{"playerShotEvent"};
    for (auto [id, row] : rows.rowsOf("weapon_base").asMap()) {
        const std::string shot = textOf(row, "shotId");
        // The lookup is made for the shotId alone first. A gun for which that already fails is
        // left out here, or it would be told of all eight commands.
        if (numberOf(row, "category") != gun || !rows.has(events, shot, true)) continue;
        // Gathers the commands without events, so that a gun which lacks 3 and 5 is refused once
        // with "3, 5" and not twice.
        std::string missing;
        for (int command = 1; command <= 8; ++command)
            if (const std::string number = std::to_string(command); !rows.has(events, shot + "_" + number, true))
                missing += (missing.empty() ? "" : ", ") + number;
        if (!missing.empty())
            rows.refuse("weapon_base", id.string(), "shotId",
                        "playerShotEvent has no \"" + shot + "_N_1\" for the commands " + missing +
                            ": nothing would leave");
    }
}

// Looks at the bullets of both sides, then at their ballistics. Since numberOf gives 0 for a
// missing number, the upper limits strike only what is written, while the tests for "0 or less"
// strike missing cells too.
void checkBullets(const KnownRows& rows) {
    // Both limits are still allowed themselves. A damageRatio of 100, meant as a percentage, is
    // refused; 1.5 passes, and so does 20.
    constexpr double mostDamage = 20, mostSpeed = 10;
    for (const char* table : {"playerBulletParameter", "enemyBulletParameter"})
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            // The columns are put together from these stems: "hitEffect" asks for "hitEffectId"
            // and then for "hitEffectScale". A row that names no effect needs no scale.
            for (const std::string effect : {"effect", "muzzleEffect", "hitEffect", "endLifeTimeEffect"})
                if (!textOf(row, effect + "Id").empty() && !row.contains(effect + "Scale"))
                    rows.refuse(table, id.string(), effect + "Id",
                                "needs \"" + effect + "Scale\": without it nobody sees it");
            if (numberOf(row, "damageRatio") > mostDamage)
                rows.refuse(table, id.string(), "damageRatio", "is a share, not a percentage: 1 is a plain hit");
        }
    // A row without a single cell is let through; as soon as it has one, usage must be among them.
    for (auto [id, row] : rows.rowsOf("enemyBulletParameter").asMap())
        if (!row.contains("usage") && !row.empty())
            rows.refuse("enemyBulletParameter", id.string(), "usage",
                        "needs \"usage\": 1, or it hits enemies and no player");
    for (const char* table : {"playerBallisticsParameter", "enemyBallisticsParameter"})
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            // A bullet with a speed of 0 or none needs no speedMax. A missing speedMax is refused
            // just like a written 0.
            if (numberOf(row, "speed") > 0 && numberOf(row, "speedMax") <= 0)
                rows.refuse(table, id.string(), "speed", "needs \"speedMax\": without it the bullet ends at once");
            // Both columns are tested on their own, so one row can be refused for each.
            for (const char* speed : {"speed", "speedMax"})
                if (numberOf(row, speed) > mostSpeed)
                    rows.refuse(table, id.string(), speed, "goes so far in each frame: 10 at most");
        }
}

// An attack looks for its events by the motions that it can have.
void checkBlows(const KnownRows& rows) {
    // The motions of the four attack types go into one set, because the rows below aren't asked
    // for their type: a motionId passes if one of the types has it. An empty one passes as well.
    std::set<std::string> motions;
    for (const AttackType type : {AttackType::Normal, AttackType::Ex, AttackType::Sp, AttackType::SpCombo})
        for (const std::string& motion : AttackDefine::getAttackTypeMotionIdList(type)) motions.insert(motion);
    for (auto [id, row] : rows.rowsOf("attackEvent").asMap())
        if (const std::string motion = textOf(row, "motionId"); !motion.empty() && !motions.contains(motion))
            rows.refuse("attackEvent", id.string(), "motionId",
                        "no attack looks for \"" + motion +
                            "\": blows have d01 to d12, those of special attacks x01 to x14");
}

// Whoever fires needs somebody to aim at. A button that works all the same would use the skill up for nothing.
void checkSkills(const KnownRows& rows) {
    // Skills are reached by way of the equipment that names them, so one that no equipment has
    // isn't looked at.
    const Value& skills = rows.rowsOf("skillActive");
    for (auto [id, row] : rows.rowsOf("equipment_base").asMap()) {
        const std::string name = textOf(row, "activeSkill");
        const Value* skill = skills.find(name);
        // All four must hold before a skill is refused: it has a shot, gives no passives, puts up
        // no shield, and isNolockActivate is other than 0. A passive or a shield alone is enough
        // to pass, since it has an effect without a target.
        if (skill && !textOf(*skill, "shotId").empty() && listOf(*skill, "passiveList").empty() &&
            textOf(*skill, "shieldId").empty() && numberOf(*skill, "isNolockActivate") != 0)
            rows.refuse("skillActive", name, "isNolockActivate",
                        "only fires, and without a target nothing leaves: its use would be lost");
    }
}

// What a skill names and nobody has would be missing from it, and nobody would say so.
void checkParts(const KnownRows& rows) {
    // Each line says that the cells of this column in the first table name rows of the second. A
    // further column of that kind needs only a line here.
    constexpr struct {
        const char *table, *column, *named;
    } parts[] = {{"skillActive", "shieldId", "shieldParameter"},
                 {"skillActive", "passiveList", "skillPassive"},
                 {"skillPassive", "detailList", "skillDetail"},
                 {"skillPassive", "activateTriggerList", "skillTrigger"},
                 {"skillPassive", "deactivateTriggerList", "skillTrigger"},
                 {"battle_buff_object", "buffs", "skillPassive"},
                 {"badStatus", "skillId", "skillPassive"}};
    for (const auto& [table, column, named] : parts)
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            const Value* cell = row.find(column);
            // Where hasAny finds nothing for the named table, the whole column is passed over
            // instead of having each of its names refused.
            if (!cell || !rows.hasAny({named})) continue;
            // A cell holds one name or a list of them; a span of length 1 over the single cell
            // lets one loop serve both. Empty names and "none" stand for nothing and pass.
            for (const Value& each : cell->isList() ? cell->asList() : std::span(cell, 1))
                if (const std::string name(each.asText()); !name.empty() && name != "none" && !rows.has({named}, name))
                    rows.refuse(table, id.string(), column, rows.missing({named}, name));
        }
    for (auto [id, row] : rows.rowsOf("shieldParameter").asMap())
        if (textOf(row, "templateName").empty())
            rows.refuse("shieldParameter", id.string(), "templateName",
                        "is missing: bullets strike its collider, so nothing would be held off");
}

// The first row says how many there are.
void checkCombos(const KnownRows& rows) {
    const Value& all = rows.rowsOf("comboPattern");
    // Counts rows by what stands before their last number. "slash_0", "slash_1" and "slash_2" make
    // 3 for "slash", so "slash_0" must have a commandMax of 3.
    std::map<std::string, int> blows;
    for (auto [id, row] : all.asMap()) {
        const std::string name = id.string();
        // The last character that is no digit must be a '_'. In "abc12" it is the 'c', and an id
        // of digits alone has none, so neither counts as part of a combo.
        if (const size_t number = name.find_last_not_of("0123456789"); number != name.npos && name[number] == '_')
            ++blows[name.substr(0, number)];
    }
    // A refusal needs a row to point at: without "_0" that is "_1" if it exists, otherwise the
    // bare name. A missing commandMax reads as 0 and is refused too, since a combo in this map has
    // at least one row.
    for (const auto& [combo, count] : blows)
        if (const Value* first = all.find(combo + "_0"); !first)
            rows.refuse("comboPattern", all.find(combo + "_1") ? combo + "_1" : combo, "comboId",
                        "there is no \"" + combo + "_0\", with which it begins");
        else if (numberOf(*first, "commandMax") != count)
            rows.refuse("comboPattern", combo + "_0", "commandMax",
                        "it has " + std::to_string(count) + " rows: only so many as stand here are played");
}

}

// Runs each check over the same rows. None hands a result to another, so their order decides only
// which refusals come first.
void checkShots(const KnownRows& rows) {
    checkPools(rows);
    checkFunnels(rows);
    checkGuns(rows);
    checkSkills(rows);
    checkParts(rows);
    checkBullets(rows);
    checkBlows(rows);
    checkCombos(rows);
}

}
