/*
 * Turns the outcome of a battle into goods, levels and the answer that reports them. give is the
 * way through: it notes the player's state, raises player and characters, hands out the stage's
 * treasures, lets quests and festas add theirs, and then notes the state again. All of them write
 * through the same Call and the one Goods that is passed along, so the order of these steps
 * decides what the answer shows. dropPlan reads the same stage rows without changing anything,
 * while giveForPoints and giveTitles pay out what an actress's points have reached.
 */
#include "server/rules/Rewards.h"
#include "server/Tables.h"
#include "server/rules/Festas.h"
#include "server/rules/Goods.h"
#include "server/rules/Levels.h"
#include "server/rules/Quests.h"
#include "server/rules/Upkeep.h"
#include <array>
#include <map>

namespace server::Rewards {

using base::Value;

namespace {

const Value none = Value::list({});

// What is no map counts as 0, so callers can add and compare amounts without asking first whether
// a block or a row is there.
int64_t amountOf(const Value& map, const char* name) { return map.isMap() ? Tables::number(map, name) : 0; }

// What the answers tell of a treasure; who has it is another matter.
Value told(const Value& treasure) {
    Value::Map all;
    for (const char* name : {"amount", "catalog_id", "treasure_type"}) all.set(name, treasure[name]);
    return all;
}

// The row of the stage, or the one for all others.
Value rowOf(const std::string& stage) {
    // This copy must live as long as the pointer that find returns into it; the row itself is
    // copied on return.
    const Value stages = Tables::own("rewards")["stages"];
    const Value* row = stages.find(stage);
    return row ? *row : stages["others"];
}

// give takes this twice, as "before" and "after". The names must be the same both times, or the
// two states can't be compared.
Value playerOf(const Call& call) {
    Value::Map player;
    for (const char* name : {"actresses", "capacities", "max_resource", "profile", "resource", "units"})
        player.set(name, blockOfToday(call, name));
    return player;
}

// Answers what goods.give has made of each entry, in the order of the list.
Value giveAll(Goods& goods, const Value& list) {
    std::vector<Value> given;
    for (const Value& one : list.asList())
        given.push_back(goods.give({std::string(one["catalog_id"].asText()), one["amount"].asInt64()}));
    return given;
}

// --- levels

// What is more than a level needs raises it. At the last one it is left over.
struct Level {
    int64_t level, exp, left = 0;
    // At level 3 with 50 points, 100 more make 150. If row 3 needs 120, she gets to level 4 with
    // 30, and the loop goes on with row 4. The parameters hide the members of the same name, so
    // the body has to write this-> to change the members.
    Level(int64_t level, int64_t exp, int64_t more, int64_t last, const std::string& table)
        : level(level), exp(exp + more) {
        for (; this->level < last; this->level++) {
            const Value* row = Tables::row(table, std::to_string(this->level));
            const int64_t needed = row ? Tables::number(*row, "exp") : 0;
            // A missing row, or one that needs nothing, ends the climb too: the points stay in exp
            // and left stays 0.
            if (!needed || this->exp < needed) return;
            this->exp -= needed;
        }
        // Reached when the level is at last or above it. All points then move to left, those she
        // had before included, and exp is 0.
        left = std::exchange(this->exp, 0);
    }
};

// Limits that grow with the player's level.
Value limitsOf(const Call& call) {
    // follow and follower stand in the table by level, the rest in the player's own blocks. give
    // subtracts an earlier result from a later one, so both must have the same names.
    const Value profile = call.block("profile"), most = call.block("max_resource"), space = call.block("capacities");
    const Value* row = Tables::row("user_level", std::to_string(profile["level"].asInt64()));
    return Value::map({{"cube", amountOf(space, "cube")},
                       {"energy", amountOf(most, "energy")},
                       {"follow", row ? Tables::number(*row, "follow") : 0},
                       {"follower", row ? Tables::number(*row, "follower") : 0},
                       {"gold", amountOf(most, "gold")},
                       {"level", profile["level"]}});
}

// The step counts once for each level gained: with 5 energy in it, two levels add 10. It raises
// what she can hold, not what she has.
void raiseLimits(const Call& call, int64_t levels) {
    const Value step = Tables::own("rewards")["level_up"];
    const Value most = call.block("max_resource"), space = call.block("capacities");
    call.setBlock("max_resource", most.with("gold", amountOf(most, "gold") + levels * amountOf(step, "gold"))
                                      .with("energy", amountOf(most, "energy") + levels * amountOf(step, "energy")));
    call.setBlock("capacities", space.with("cube", amountOf(space, "cube") + levels * amountOf(step, "cube")));
}

// Both kinds of level are worked out from one copy of the profile and written back together. The
// number of rows serves as the last level, so the tables must run from 1 without a gap. What is
// left over at the last level is dropped here, unlike a character's.
void raisePlayer(const Call& call, int64_t exp, int64_t multiExp) {
    const Value profile = call.block("profile");
    const auto raised = [&](const char* level, const char* points, int64_t more, const char* table) {
        return Level(profile[level].asInt64(), profile[points].asInt64(), more, int64_t(Tables::rows(table).size()),
                     table);
    };
    const Level own = raised("level", "exp", exp, "user_level");
    const Level multi = raised("multi_level", "multi_exp", multiExp, "user_multi_level");
    call.setBlock("profile", profile.with("level", own.level)
                                 .with("exp", own.exp)
                                 .with("multi_level", multi.level)
                                 .with("multi_exp", multi.exp));
    // profile is still the copy from before the write, so the difference is the levels gained. The
    // multi level doesn't touch the limits.
    if (own.level > profile["level"].asInt64()) raiseLimits(call, own.level - profile["level"].asInt64());
}

// Answers the experience that she had no use for; adds to the ids of what her points have brought.
int64_t raiseCharacter(const Call& call, Goods& goods, const std::string& id, int64_t exp, int64_t points,
                       std::vector<Value>& pointRewards) {
    // An id that either table lacks gets neither experience nor points, and nothing is left over
    // from it.
    const Value *base = Tables::row("chara_base", id), *catalog = Tables::row("catalog", id);
    if (!base || !catalog) return 0;
    const int64_t rarity = Tables::number(*catalog, "rare", 1);
    int64_t left = 0;
    for (const Value& unit : call.block("units").asList()) {
        if (unit["unit_id"].asText() != id) continue;
        // Grade-ups lift the highest level by one each: a maxLv of 60 with 2 of them ends at 62.
        // The rarity picks the table of what the levels need, so a 3 reads chara_exp_rarity_3.
        const Level raised(unit["level"].asInt64(), unit["exp"].asInt64(), exp,
                           Tables::number(*base, "maxLv", 1) + unit["gradeup_count"].asInt64(),
                           "chara_exp_rarity_" + std::to_string(rarity));
        left = raised.left;
        // The passive skills are derived from the level, so they have to be written together with
        // it.
        goods.put("units", unit.with("level", raised.level)
                               .with("exp", raised.exp)
                               .with("passive_skills", Levels::skillsAt(Levels::unit, *base, raised.level)));
        break;
    }
    const Value* scales = Tables::row("defines", "actressPointScalesByRarity");
    const Value values = scales ? (*scales)["value"] : none;
    // The list counts from 0 and rarities from 1. A rarity beyond its end, or a missing list,
    // scales by 1.
    const double scale = size_t(rarity) <= values.size() ? values[size_t(rarity - 1)].asDouble() : 1;
    const std::string actressId = Tables::text(*base, "actressId");
    for (const Value& actress : call.block("actresses").asList()) {
        if (actress["actress_id"].asText() != actressId) continue;
        // The product is cut, not rounded: 15 points at a scale of 1.5 add 22. Both had and now go
        // on to giveForPoints, which pays for the targets between them.
        const int64_t had = actress["actress_point"].asInt64(), now = had + int64_t(float(points) * float(scale));
        goods.put("actresses", actress.with("actress_point", now));
        for (const Value& reward : giveForPoints(goods, actressId, Points::Battle, had, now))
            pointRewards.push_back(reward);
    }
    return left;
}

// What stands in the way isn't an enemy.
bool isScenery(const std::string& enemy) {
    // A row without a category takes that of its base, over as many steps as it needs, so baseId
    // must not lead in a circle. An enemy that the table doesn't know counts as one.
    const Value* row = Tables::row("enemyParameter", enemy);
    if (!row) return false;
    return row->contains("category") ? Tables::number(*row, "category") == 1 : isScenery(Tables::text(*row, "baseId"));
}

// Counts the fallen, not their kinds: 4 of one enemy and 2 barrels that are scenery make 4.
int64_t fallenIn(const Value& logs) {
    int64_t count = 0;
    for (const Value& kind : Tables::in(logs, "defeat_enemy").asList())
        if (!isScenery(std::string(kind["enemyId"].asText()))) count += kind["value"].asInt64();
    return count;
}

// What the battle's own log says of a mission's rule. Without one it only counts that it was won.
bool isFulfilled(const Value& mission, const Value& logs) {
    // all_of is true for an empty list, so a log that is missing or empty has to be turned down
    // first.
    const auto each = [&](const char* name, auto test) {
        const Value* list = logs.find(name);
        return list && !list->empty() && std::ranges::all_of(list->asList(), test);
    };
    const Value* times = logs.find("area_clear_time");
    // The first rule found here decides, and others in the same mission aren't looked at. Someone
    // with hp left at the end can still have a down_count, so both lists must agree.
    if (mission.contains("nobody_falls"))
        return each("remained_hp", [](const Value& one) { return one["value"].asInt64() > 0; }) &&
               each("down_count", [](const Value& one) { return one["value"].asInt64() == 0; });
    if (const int64_t least = amountOf(mission, "fallen")) return fallenIn(logs) >= least;
    if (mission.contains("special_finish"))
        return std::ranges::any_of(Tables::in(logs, "sp_skill_finish").asList(),
                                   [](const Value& one) { return one["value"].asBool(); });
    // Asked with find and not with amountOf, because 0 is a real limit here: no hits at all.
    if (const Value* most = mission.find("hits")) {
        constexpr int64_t supporter = 3; // her place in the log; nobody steps aside for her
        const Value* all = logs.find("hit_number");
        int64_t hits = 0;
        for (size_t i = 0; all && i < all->size(); i++)
            if ((*all)[i]["slot"].asInt64() != supporter) hits += (*all)[i]["value"].asInt64();
        return all && !all->empty() && hits <= most->asInt64();
    }
    const int64_t most = amountOf(mission, "seconds");
    // A mission with none of the rules above is fulfilled by the win itself.
    if (!most) return true;
    int64_t seconds = 0;
    // The times of all areas add up: 40 and 50 seconds still keep a limit of 90.
    for (size_t i = 0; times && i < times->size(); i++) seconds += (*times)[i].asInt64();
    return times && !times->empty() && seconds <= most;
}

// What this win has fulfilled.
Value missions(const Call& call, Goods& goods, const std::string& stage, const Value& row) {
    // The block keeps the indexes already fulfilled for each stage, so that a mission pays once.
    // With 1 and 3 stored, a win that fulfils 1 and 2 answers and pays 2 alone, and stores 1, 3,
    // 2. After a lost battle the row is empty and nothing is checked.
    const Value known = call.block("stage_missions");
    const Value done = known.isMap() ? known : Value::map();
    const Value& before = Tables::in(done, stage.c_str());
    std::vector<Value> all(before.asList().begin(), before.asList().end()), now;
    for (const Value& mission : Tables::in(row, "stage_missions").asList()) {
        const Value& index = mission["index"];
        if (std::any_of(all.begin(), all.end(), [&](const Value& one) { return one.asInt64() == index.asInt64(); }))
            continue;
        if (!isFulfilled(mission, Tables::in(call.request, "logs"))) continue;
        // Added inside the loop, so an index that stands twice in the row is also paid once.
        all.push_back(index);
        now.push_back(Value::map({{"index", index}, {"rewards", giveAll(goods, Tables::in(mission, "rewards"))}}));
    }
    if (!now.empty()) call.setBlock("stage_missions", done.with(stage, all));
    return now;
}

}

// Treasures with a target hang on that enemy; those without one fall when the whole wave is
// beaten. If area 1, wave 2 has one of each, it gets a single entry with one in "defeats" and one
// in "wipeout_treasures". The maps keep the entries sorted by area, wave and target.
Value dropPlan(const std::string& stage) {
    struct Group {
        std::map<int64_t, std::vector<Value>> members;
        std::vector<Value> all;
    };
    std::map<std::pair<int64_t, int64_t>, Group> groups; // by area and wave: each may be told once
    const Value row = rowOf(stage);
    for (const Value& treasure : Tables::in(row, "treasures").asList()) {
        const int64_t target = amountOf(treasure, "target");
        // A treasure without an area has no place in the plan, yet give hands it out like the
        // others.
        if (!treasure.find("area")) continue;
        Group& group = groups[{treasure["area"].asInt64(), treasure["wave_id"].asInt64()}];
        (target ? group.members[target] : group.all).push_back(told(treasure));
    }
    std::vector<Value> plan;
    for (auto& [place, group] : groups) {
        std::vector<Value> defeats;
        for (auto& [target, treasures] : group.members)
            defeats.push_back(Value::map({{"target", target}, {"treasures", Value(treasures)}}));
        plan.push_back(Value::map({{"area", place.first},
                                   {"wave_id", place.second},
                                   {"defeats", Value(defeats)},
                                   {"wipeout_treasures", Value(group.all)}}));
    }
    return plan;
}

Value::Map give(const Call& call, const std::string& stage, const std::vector<std::string>& units, Kind kind) {
    const bool isMulti = kind == Kind::Multi;
    // No units means that the battle wasn't won. The row is then an empty map, so the amounts and
    // treasures below come to nothing without further checks.
    const bool isWon = !units.empty();
    const Value row = isWon ? rowOf(stage) : Value::map();
    const Value& basic = Tables::in(row, "basic_rewards");
    // This and the limits must be read before raisePlayer writes, or the answer would show no
    // change.
    const auto before = playerOf(call);
    const Value limits = limitsOf(call);
    Goods goods(call);

    const int64_t userExp = isMulti ? 0 : amountOf(basic, "user_exp");
    const int64_t multiExp = isMulti ? amountOf(basic, "user_multi_exp") : 0;
    if (isWon) raisePlayer(call, userExp, multiExp);
    int64_t left = 0;
    std::vector<Value> pointRewards;
    // Each unit gets the full experience and points of the stage, not a share of them.
    for (const std::string& unit : units)
        left += raiseCharacter(call, goods, unit, amountOf(basic, "unit_exp"), amountOf(basic, "actress_point"),
                               pointRewards);
    // The leftovers are summed before the division, which cuts the rest. At 10 percent, three
    // units with 15 each make 45 and bring 4; one by one they would bring 3.
    const int64_t converted = left * Tables::constant("surplusExpConvertPercentage") / 100;
    const int64_t gold = amountOf(basic, "gold"), energy = amountOf(basic, "energy");
    if (gold) goods.give({"gold", gold});
    if (energy + converted) goods.give({"energy", energy + converted});

    std::vector<Value> treasures;
    for (const Value& treasure : Tables::in(row, "treasures").asList()) {
        const Value given = goods.give({std::string(treasure["catalog_id"].asText()), treasure["amount"].asInt64()});
        // Where the goods answer a "number", the treasure carries it along.
        const Value* number = given.find("number");
        treasures.push_back(number ? told(treasure).with("number", *number) : told(treasure));
    }

    Value::Map detail;
    // This must come before Quests::won, which needs to know which missions this battle has
    // fulfilled.
    const Value fulfilled = kind == Kind::Single ? missions(call, goods, stage, row) : none;
    Quests::Progress progress = isWon ? Quests::won(call, goods, fulfilled) : Quests::Progress();
    treasures.insert(treasures.end(), progress.treasures.begin(), progress.treasures.end());
    if (isWon) {
        const Festa::Won more = Festa::won(call, goods, units);
        progress.rewards.insert(progress.rewards.end(), more.rewards.begin(), more.rewards.end());
        treasures.insert(treasures.end(), more.treasures.begin(), more.treasures.end());
    }
    if (kind == Kind::Single) {
        detail.set("stage_missions", fulfilled);
        detail.set("complete_rewards", progress.completeRewards);
        detail.set("open_chapter_ids", progress.chapters);
        if (!progress.missions.isNull()) detail.set("stage_mission_progresses", progress.missions);
    }
    detail.set("before", before);
    // Has to follow the last gift, those of quests and festas included; the same goes for the
    // inventory below.
    detail.set("after", playerOf(call));
    detail.set("basic_rewards", Value::map({{"actress_point", amountOf(basic, "actress_point")},
                                            {"converted_energy", converted},
                                            {"energy", energy},
                                            {"gold", gold},
                                            {"unit_exp", amountOf(basic, "unit_exp")},
                                            {"user_exp", userExp},
                                            {"user_multi_exp", multiExp}}));
    detail.set("inventory", goods.inventory());
    detail.set("treasures", treasures);
    detail.set("clear_rewards", progress.rewards);
    if (kind != Kind::Frontier) detail.set("modified_sections", progress.sections);
    detail.set("actress_point_reward_ids", pointRewards);
    // A multi battle brings no user_exp, so raisePlayer can't have raised the player's own level.
    if (isMulti) return detail;

    const Value now = limitsOf(call);
    Value::Map more;
    // Differences for all limits, the level among them: from level 10 with 50 energy to 11 with 52
    // gives 1 and 2. A level difference of 0 leaves the whole entry out.
    for (const auto& [name, value] : now.asMap()) {
        const std::string limit = name.string();
        more.set(limit, value.asInt64() - limits[limit.c_str()].asInt64());
    }
    if (amountOf(more, "level"))
        detail.set("user_level_fluctuation", Value::map({{"additional", more}, {"after", now}, {"prev", limits}}));
    return detail;
}

// Pays the targets above from, up to and including to. Going from 90 to 110 pays one at 100;
// starting from exactly 100 doesn't pay it again. So each call must start where the last one
// ended.
std::vector<Value> giveForPoints(Goods& goods, const std::string& actress, Points points, int64_t from, int64_t to) {
    std::vector<Value> ids;
    for (const auto& [id, row] : Tables::rows("actress_point_reward").asMap()) {
        const int64_t target = Tables::number(row, "targetValue");
        if (Tables::text(row, "actressId") != actress || Tables::number(row, "pointType") != int64_t(points)) continue;
        if (target <= from || target > to) continue;
        const Value *things = row.find("catalogIds"), *amounts = row.find("amounts");
        // Things and amounts belong together by place; where one list is longer, its rest is
        // ignored.
        for (size_t i = 0; things && amounts && i < std::min(things->size(), amounts->size()); ++i)
            goods.give({std::string((*things)[i].asText()), (*amounts)[i].asInt64()});
        ids.push_back(Value::map({{"id", id.string()}}));
    }
    return ids;
}

// Goes by the points she has now, not by a step from one value to another, and so also finds
// targets passed long ago. An account without a list of actresses is left as it is.
void giveTitles(const Call& call, Goods& goods) {
    const Value actresses = call.block("actresses");
    if (!actresses.isList()) return;
    for (const auto& [id, row] : Tables::rows("actress_point_reward").asMap())
        for (const Value& actress : actresses.asList()) {
            if (actress["actress_id"].asText() != Tables::text(row, "actressId")) continue;
            const char* points =
                Tables::number(row, "pointType") == int64_t(Points::Love) ? "love_point" : "actress_point";
            if (Tables::number(actress, points) < Tables::number(row, "targetValue")) continue;
            // Of a reached row this gives the titles she doesn't own yet, so a second call doesn't
            // repeat them. Other things in the row are passed over.
            for (const Value& thing : Tables::in(row, "catalogIds").asList())
                if (const std::string title(thing.asText()); Tables::thing("title_base", title) && !goods.owned(title))
                    goods.give({title});
        }
}

}
