// Whether stages name what is there. A battle would begin all the same, and stand still or never end.
#include "base/Folder.h"
#include "base/Json.h"
#include "base/Nearest.h"
#include "battle/enemies/EnemyTypeHelper.h"
#include "core/Attribute.h"
#include "packer/Assets.h"
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/EnemyRows.h"
#include "packer/checks/RowChecks.h"
#include <algorithm>
#include <map>
#include <set>

namespace packer {

namespace fs = std::filesystem;
using base::Value;
using engine::TextForm;

namespace {

using Names = std::set<std::string, std::less<>>;

// These sets are compared letter by letter, so a table has to spell a name just as it stands here,
// as with destrotLegionFix or manualVcolony.
const Names conditions{"waitStartSignal",  "waitScriptSignal",        "destroyAll",  "destroyGroup",  "destroyLegion",
                       "destrotLegionFix", "destroyLegionRandomBoss", "startCreate", "setRandomBoss", "setStartParam",
                       "setStartMapFx"};
const Names decisions{"randomBoss", "enableAuraSky", "defeatAddRateBoss", "manualVcolony", "autoVColony"};
const Names waitForGroups{"waitStartSignal", "destroyAll", "destroyGroup", "startCreate"}; // in their "triggerGroup"
const Names alarms{"bossWarning", "bossAppear", "bossDefeat"};
const Names ends{"setVColonyRate", "addVColonyRate", "disableAuraSky"};

// The order counts in groupOf, which takes the first table that has the stage, the area and the
// group.
constexpr const char* stageTables[] = {"stage_data_story", "stage_data_update", "stage_data_update_ev_sgl",
                                       "stage_data_update_ev_mlt", "stage_data_frontier"};

constexpr const char* roomTables[] = {"stage_data_update", "stage_data_update_ev_mlt"};

// Gathers the names of scripts, templates, waves, maps, music and enemies, then follows the
// references between tables: from a stage to its waves, from a wave to its groups, from a group to
// its enemy and whomever that one calls. Simple names go through need, and what depends on several
// cells or rows has a method of its own. Findings in tables are reported through tell. Treasures
// come last and are reported by their file, since they stand in no table.
class Stages {
public:
    Stages(const fs::path& content, const KnownRows& rows) : rows_(rows), rewards_(content / "server/rewards.json") {
        for (const fs::path& file : base::filesBelow(content / "bundles/scriptAssets"))
            if (file.extension() == ".txt") scripts_.insert(file.stem());
        for (const fs::path& file : base::filesBelow(content / "bundles/battleAssets"))
            if (file.extension() == ".template") {
                // Each template is known by its bare name, but only a formation has its places
                // counted: they are the direct children of its root.
                templates_.insert(file.stem());
                if (const auto node = TextForm::read(textIn(file), theme); isFormation(node))
                    places_[file.stem()] = node.children.size();
            }
        // A wave is a whole table, and what makes it one is the folder of its file. The name of
        // the table is what stages write in "wave".
        for (const KnownRows::File& file : rows.files())
            if (file.path.parent_path().filename() == "Wave_Data") waves_.insert(file.table);
        for (auto [list, table] :
             {std::pair{&maps_, "map"}, std::pair{&music_, "music"}, std::pair{&enemies_, "enemyParameter"}})
            for (auto [id, row] : rows_.rowsOf(table).asMap()) list->insert(id.string());
        enemyRows_ = rows_.rowsOf("enemyParameter");
    }

    void check() const {
        for (const char* table : stageTables)
            for (auto [id, row] : rows_.rowsOf(table).asMap()) checkStage(table, id.string(), row);
        for (const std::string& wave : waves_) checkWave(wave);
        for (const char* table : roomTables)
            for (auto [id, row] : rows_.rowsOf(table).asMap()) checkGuests(row);
        for (const KnownRows::File& file : rows_.files())
            if (file.path.parent_path().filename() == "Frontier_Hex")
                for (auto [id, row] : file.rows.asMap()) checkElements(file.table, id.string(), row);
        checkTreasures();
    }

private:
    void checkStage(const std::string& table, const std::string& id, const Value& row) const {
        const Value* areas = row.find("areaNum");
        // A missing or negative number counts as 0, and then no list is too short and no column is
        // missed. With 3 areas a list of 2 entries is told of, while one of 4 passes. Cells that
        // aren't lists have no length to compare.
        const size_t count = areas ? size_t(std::max<int64_t>(areas->asInt64(), 0)) : 0;
        for (auto [name, cell] : row.asMap())
            if (cell.isList() && name.string() != "additional" && cell.asList().size() < count)
                tell(table, id, name.string(),
                     "has " + std::to_string(cell.asList().size()) + " entries for " + std::to_string(count) +
                         " areas");
        // This has to be asked apart, because need says nothing about a column that isn't there.
        for (const char* column :
             {"map", "wave", "scriptFiles", "stageTimeScore", "mode", "zakoLevel", "bossLevel", "zakoRound",
              "bossRound", "weakAttr", "conditionArgNum1", "conditionArgNum2", "conditionArgStr1"})
            if (!row.find(column) && count > 0)
                tell(table, id, "areaNum", std::string("there is no \"") + column + "\"");
        need(table, id, row, "map", maps_, "map");
        need(table, id, row, "wave", waves_, "wave");
        need(table, id, row, "scriptFiles", scripts_, "script");
        need(table, id, row, "bgm", music_, "music");
        need(table, id, row, "resultBgm", music_, "music");
        checkHunts(table, id, row);
    }

    // Their script counts those whom the stage names.
    void checkHunts(const std::string& table, const std::string& id, const Value& row) const {
        // Both lists run in step, one entry for each area. Where the second is shorter the name
        // stays empty, which is no enemy, so the hunt is told of as well.
        const auto scripts = listOf(row, "scriptFiles"), hunted = listOf(row, "conditionArgStr1");
        for (size_t area = 0; area < scripts.size(); ++area) {
            if (scripts[area].asText() != "battle_hunt") continue;
            const std::string name(area < hunted.size() ? hunted[area].asText() : "");
            // The finding goes to "scriptFiles" if there are no names at all, as there would be no
            // cell to point at otherwise.
            if (!enemies_.contains(name))
                tell(table, id, hunted.empty() ? "scriptFiles" : "conditionArgStr1",
                     "area " + std::to_string(area + 1) + " is a hunt, and \"" + name +
                         "\" is no enemy: write whom one has to fell" + base::nearestNames(name, enemies_));
        }
    }

    // Looks at each row by itself first. Who waits for whom and who draws a boss only shows in the
    // wave as a whole, so checkOrder and checkDraws get all rows at the end.
    void checkWave(const std::string& wave) const {
        const Value rows = rows_.rowsOf(wave);
        for (auto [id, row] : rows.asMap()) {
            const std::string key = id.string();
            need(wave, key, row, "condition", conditions, "condition");
            need(wave, key, row, "decideFunc", decisions, "function");
            need(wave, key, row, "defeatFunc", ends, "function");
            need(wave, key, row, "warning", alarms, "alarm");
            need(wave, key, row, "enemy", enemies_, "enemy");
            need(wave, key, row, "bgmName", music_, "music");
            need(wave, key, row, "formation", templates_, "formation");
            need(wave, key, row, "spline", templates_, "path");
            const Value *cell = row.find("condition"), *triggers = row.find("triggerGroup");
            const std::string condition(cell ? cell->asText() : "");
            // An empty or missing name passes in need, so a group without a condition has to be
            // caught here.
            if (condition.empty()) tell(wave, key, "condition", "without a condition it never comes");
            bool hasZero = false;
            for (const Value& trigger : triggers ? triggers->asList() : std::span<const Value>()) {
                const auto group = int64_t(trigger.asDouble());
                hasZero |= group == 0;
                const bool isAfter = condition == "destroyAll" || condition == "destroyGroup";
                // A trigger is the id of another row in the same wave: 3.0 becomes "3". With
                // destroyAll and destroyGroup any number has to be a group, 0 too. With
                // waitStartSignal and startCreate only those above 0 are looked up, so 0 passes
                // there.
                if ((group > 0 || isAfter) && waitForGroups.contains(condition) &&
                    !rows.contains(std::to_string(group)))
                    tell(wave, key, "triggerGroup", "there is no group " + std::to_string(group));
            }
            if (condition == "setStartParam" && !hasZero) tell(wave, key, "condition", "a start needs the trigger 0");
            checkGroup(wave, key, row, condition);
        }
        checkOrder(wave, rows);
        checkDraws(wave, rows);
    }

    // An area draws its boss once, and would wait for a second one for ever.
    void checkDraws(const std::string& wave, const Value& rows) const {
        // Filled in the first pass with all rows that draw, legions too, since they use up the one
        // draw of the area. The second pass then asks whether the groups to be drawn have somebody
        // who draws them and a weight each.
        std::vector<std::pair<std::string, Value>> drawn;
        size_t weights = 1; // without any the first one comes
        for (auto [id, row] : rows.asMap()) {
            const bool isBoss = textOf(row, "decideFunc") == "randomBoss",
                       isLegion = textOf(row, "condition") == "destroyLegionRandomBoss";
            if (!isBoss && !isLegion) continue;
            if (isBoss && isLegion)
                tell(wave, id.string(), "decideFunc", "its \"condition\" draws already, so it would never come");
            for (const auto& [other, before] : drawn)
                if (!excludeEachOther(row, before)) {
                    // One clash is enough to tell of, hence the break. The row is still added
                    // below, so that later ones are compared with it as well.
                    tell(wave, id.string(), isBoss ? "decideFunc" : "condition",
                         "group " + other + " draws already, and an area draws once: it could never be won");
                    break;
                }
            drawn.emplace_back(id.string(), row);
            // The longest list counts. If one row has 2 weights and another 3, there may be 3
            // groups with setRandomBoss, and a fourth is told of.
            weights = std::max(weights, listOf(row, "decideArg").size());
        }
        const bool bringsBoss = std::ranges::any_of( // a legion draws, too, and brings nobody
            drawn, [](const auto& row) { return textOf(row.second, "decideFunc") == "randomBoss"; });
        size_t groups = 0;
        for (auto [id, row] : rows.asMap())
            if (textOf(row, "condition") != "setRandomBoss")
                continue;
            else if (!bringsBoss)
                tell(wave, id.string(), "condition",
                     "no row draws it, so the area would never end: one needs the \"decideFunc\" \"randomBoss\"");
            else if (++groups > weights)
                tell(wave, drawn.front().first, "decideArg",
                     "has no weight for group " + id.string() + ", which would never come");
    }
    static bool excludeEachOther(const Value& one, const Value& other) { // levels count for who names an enemy
        // The upper level of one must lie below the lower level of the other: up to 30 and from 31
        // exclude each other, up to 30 and from 30 meet at 30. A negative upper level has no end,
        // so nothing lies above it.
        const auto isBelow = [](const Value& low, const Value& high) {
            const double most = numberOf(low, "upperLevel");
            return most >= 0 && most < numberOf(high, "underLevel");
        };
        return !textOf(one, "enemy").empty() && !textOf(other, "enemy").empty() &&
               (isBelow(one, other) || isBelow(other, one));
    }

    // What a group needs in order to come.
    void checkGroup(const std::string& wave, const std::string& key, const Value& row,
                    const std::string& condition) const {
        constexpr double longest = 10;
        const Value *triggers = row.find("triggerGroup"), *delay = row.find("appearDelay");
        const bool hasTrigger = triggers && !triggers->empty();
        // Only for enemies that are known: need has told of the others already, and a second
        // finding would say nothing new. The cell may also come from the row that "baseId" names.
        if (const std::string enemy = textOf(row, "enemy");
            enemies_.contains(enemy) && EnemyRows::cell(enemyRows_, enemy, "model").isNull())
            tell(wave, key, "enemy", "\"" + enemy + "\" has no \"model\", and no \"baseId\" that has one");
        // Conditions that begin with setStart are let off, namely setStartParam and setStartMapFx.
        if (!textOf(row, "enemy").empty() && !condition.starts_with("setStart") && numberOf(row, "upperLevel") == 0)
            tell(wave, key, "enemy", "needs \"upperLevel\", -1 for any: without it the group never comes");
        if ((condition == "setRandomBoss" || condition == "waitScriptSignal") && !hasTrigger)
            tell(wave, key, "condition",
                 "needs a \"triggerGroup\", " +
                     std::string(condition == "setRandomBoss" ? "[0.0]" : "the number that a script calls") +
                     ": without it the group never comes");
        // Only asks whether the column is there, not what it holds. A path by the name "none" is
        // no path.
        if (const std::string path = textOf(row, "spline");
            !textOf(row, "enemy").empty() && !path.empty() && path != "none" && !row.contains("speed"))
            tell(wave, key, "spline", "needs a \"speed\": without it they stay where the path begins");
        if (delay && delay->asDouble() > longest)
            tell(wave, key, "appearDelay", "counts seconds from one enemy to the next: 10 at most");
        // Both spellings are needed, as the known functions are autoVColony and manualVcolony. The
        // first entry of "decideArg" names the core. If that is missing the name stays empty,
        // which no template has.
        if (const std::string decision = textOf(row, "decideFunc");
            decision.ends_with("VColony") || decision.ends_with("Vcolony")) {
            const Value* core = row.find("decideArg");
            const std::string name(core && !core->empty() ? (*core)[0].asText() : "");
            if (!templates_.contains(name))
                tell(wave, key, core ? "decideArg" : "decideFunc", "names no template of a core, such as \"core_001\"");
        }
        if (const std::string alarm = textOf(row, "warning"); !alarm.empty() && alarm != "none") {
            const Value icon = EnemyRows::cell(enemyRows_, textOf(row, "enemy"), "icon");
            const std::string name(icon.isNull() ? "" : icon.asText());
            if (!rows_.has({"bundles"}, name))
                tell(wave, key, "enemy",
                     "comes with an alarm, so its \"icon\" stands in the briefing: there is no picture \"" + name +
                         "\"");
        }
    }

    // In a room the host alone fells whom he doesn't tell the others of, whatever they do.
    void checkGuests(const Value& stage) const {
        // Goes from the stage to its waves and on to each group. A small enemy that only comes
        // because another calls it matters just as much, so the whole chain of calls is looked at
        // and not only the one in the row.
        const Value* waves = stage.find("wave");
        for (const Value& wave : waves ? waves->asList() : std::span<const Value>()) {
            const std::string name(wave.asText());
            for (auto [id, row] : rows_.rowsOf(name).asMap()) {
                const Value* enemy = row.find("enemy");
                const std::string group = id.string(), its(enemy ? enemy->asText() : "");
                Names called;
                addCalled(its, called);
                for (const std::string& each : called)
                    if (isLostOnGuests(each))
                        tell(name, group, "enemy",
                             std::string("in a room guests can't hurt ") + (each == its ? "\"" : "whom it calls, \"") +
                                 each + "\": small enemies need the \"type\" 5 there");
            }
        }
    }
    // Where a hex has an element, models of that element stand for many.
    void checkElements(const std::string& hexes, const std::string& id, const Value& hex) const {
        // The hex leads to its quest, the quest to its waves and these to their enemies, each of
        // whom is kept once however often it comes. If the quest has no stage nobody is met, and
        // nothing is told.
        const Value* stage = rows_.rowsOf("stage_data_frontier").find(textOf(hex, "questId"));
        Names met;
        for (const Value& wave : stage ? listOf(*stage, "wave") : std::span<const Value>())
            for (auto [group, row] : rows_.rowsOf(std::string(wave.asText())).asMap())
                addCalled(textOf(row, "enemy"), met);
        for (const std::string& enemy : met) {
            const char* column = EnemyParams::isBossType(typeOf(enemy)) ? "bossAttr" : "zakoAttr";
            const Value* set = rows_.rowsOf("enemyAttributeSet").find(textOf(hex, column));
            // Without a set there is no element, and the condition below passes over the enemy.
            const int64_t element = set ? wholeOf(*set, "attribute2nd") : Common::Attribute::Nothing;
            const Value* own = enemyRows_.find(enemy); // its base has no say in this
            // Only the lowest bit of involveAttribute decides: 1 and 3 take part, 2 doesn't.
            if (!own || !(wholeOf(*own, "involveAttribute") & 1) || element == Common::Attribute::Normal ||
                element == Common::Attribute::Nothing ||
                !EnemyRows::cell(enemyRows_, enemy, "overrideMaskId").isNull()) // it may keep its own element
                continue;
            const Value model = EnemyRows::cell(enemyRows_, enemy, "model");
            // The element is added to the model's name with two digits: 3 gives "_03" and 12 gives
            // "_12".
            const std::string its = std::string(model.isNull() ? "" : model.asText()) + (element < 10 ? "_0" : "_") +
                                    std::to_string(element);
            if (!rows_.has({"bundles"}, its))
                tell(hexes, id, column, "there is no model \"" + its + "\", so \"" + enemy + "\" would never come");
        }
    }

    void addCalled(const std::string& enemy, Names& all) const { // with itself
        // An enemy that is in the set already ends the descent. Without this, two that call each
        // other would go on for ever.
        if (enemy.empty() || !all.insert(enemy).second) return;
        const Value children = EnemyRows::cell(enemyRows_, enemy, "childIds");
        for (const Value& child : children.isList() ? children.asList() : std::span<const Value>())
            addCalled(std::string(child.asText()), all);
    }
    // Let off are scenery, the type SZakoMulti, and bosses with their parts. An enemy without a
    // type counts as type 0 and one without a category isn't scenery.
    bool isLostOnGuests(const std::string& enemy) const {
        const Value category = EnemyRows::cell(enemyRows_, enemy, "category");
        const EnemyParams::Type type = typeOf(enemy);
        const bool isScenery = !category.isNull() && EnemyParams::isGimmick(EnemyParams::Category(category.asDouble()));
        return !isScenery && type != EnemyParams::Type::SZakoMulti && !EnemyTypeHelper::isBossBodyType(type) &&
               !EnemyTypeHelper::isBossPartsType(type);
    }

    // Groups that wait for each other never come, nor do those that wait for them.
    void checkOrder(const std::string& wave, const Value& rows) const {
        // Holds for each group the groups that it waits for. One that is missing here waits for
        // nobody, as far as this check goes, and so it can come.
        std::map<std::string, std::vector<std::string>> waiting;
        for (auto [id, row] : rows.asMap()) {
            const Value *condition = row.find("condition"), *triggers = row.find("triggerGroup");
            if (!condition || !triggers || !condition->asText().starts_with("destroy")) continue;
            if (condition->asText() != "destroyAll" && condition->asText() != "destroyGroup") continue;
            for (const Value& group : triggers->asList())
                waiting[id.string()].push_back(std::to_string(int64_t(group.asDouble())));
        }
        const auto comes = [&](const auto& one) {
            return std::ranges::none_of(one.second, [&](const std::string& group) { return waiting.contains(group); });
        };
        // Each round takes out the groups that wait for nobody who is still waiting, until a round
        // finds none. If 1 waits for 2 and 2 for 3, then 2 can go since 3 isn't in the map, and
        // after it 1. If 3 also waits for 1, all of them stay. What is left waits in a circle, or
        // for somebody in one.
        while (std::erase_if(waiting, comes)) {
        }
        for (const auto& [group, others] : waiting)
            for (const std::string& other : others)
                if (waiting.contains(other))
                    tell(wave, group, "triggerGroup", "waits for " + other + ", which waits for others without end");
    }

    // Who has a treasure must come, or nobody sees it fall.
    void checkTreasures() const {
        // The file may be missing, and then there is nothing to check.
        if (!exists(rewards_)) return;
        for (auto [id, stage] : base::readJson(textIn(rewards_))["stages"].asMap()) {
            const Value* treasures = stage.find("treasures");
            for (const Value& treasure : treasures ? treasures->asList() : std::span<const Value>()) {
                const Value *area = treasure.find("area"), *wave = treasure.find("wave_id");
                // A treasure with neither of the two is bound to no group. With only one of them
                // no group can be found, and that is told of below.
                if (!area && !wave) continue;
                const std::string name = wave ? std::to_string(wave->asInt64()) : "";
                const Value group = area && wave ? groupOf(id.string(), area->asInt64(), name) : Value();
                const Value* target = treasure.find("target"); // a member, counted from 1; none: the last one
                const size_t members = group.isNull() ? 0 : membersOf(group);
                // With 4 members the targets 1 to 4 pass, 0 and 5 don't. Having no target is fine
                // as long as the group is there.
                if (members && (!target || (target->asInt64() > 0 && size_t(target->asInt64()) <= members))) continue;
                // The target can be read here: if there are members and no target, the line above
                // has gone on to the next treasure.
                const std::string what = members
                                             ? "group " + name + " has no member " + std::to_string(target->asInt64()) +
                                                   ", only " + std::to_string(members)
                                             : "there is no such group";
                refuseAt(rewards_, "a treasure of \"" + id.string() + "\"", what);
            }
        }
    }
    Value groupOf(const std::string& stage, int64_t area, const std::string& group) const {
        for (const char* table : stageTables) {
            const Value rows = rows_.rowsOf(table);
            const Value *row = rows.find(stage), *waves = row ? row->find("wave") : nullptr;
            // Areas count from 1 and the list from 0, so area 1 is entry 0. If the area is out of
            // range the search goes on in the next table, and if none has the group the result is
            // null.
            if (!waves || area <= 0 || area > int64_t(waves->size())) continue;
            const Value groups = rows_.rowsOf(std::string((*waves)[size_t(area - 1)].asText()));
            if (const Value* found = groups.find(group)) return *found;
        }
        return {};
    }

    // As the battle counts them: a boss by its parts, all others by their places.
    size_t membersOf(const Value& group) const {
        const std::string enemy = textOf(group, "enemy");
        // Somebody who is no boss counts as many as the formation has places: one with 5 children
        // makes 5 members. Without a known formation it is a single one.
        if (!EnemyTypeHelper::isBossBodyType(typeOf(enemy))) {
            const auto formation = places_.find(textOf(group, "formation"));
            return formation == places_.end() ? 1 : formation->second;
        }
        const Value parts = EnemyRows::cell(enemyRows_, enemy, "childIds");
        if (parts.isNull()) return 1;
        const auto isPart = [&](const Value& part) { return EnemyTypeHelper::isBossPartsType(typeOf(part.asText())); };
        // Only children of a part's type count, so a boss that also calls small enemies doesn't
        // get more members by them. A boss with 3 parts has 3 members, and one without any still
        // has 1.
        return std::max<size_t>(1, size_t(std::ranges::count_if(parts.asList(), isPart)));
    }

    // An enemy that is unknown or has no type gets 0, so callers needn't ask first whether there
    // is one.
    EnemyParams::Type typeOf(std::string_view enemy) const {
        const Value type = EnemyRows::cell(enemyRows_, enemy, "type");
        return EnemyParams::Type(type.isNull() ? 0 : int(type.asDouble()));
    }

    // Looks up each name of a cell, be it a single one or a list, and tells of every one that
    // isn't known. A missing cell, an empty name and "none" pass, so whoever needs a value there
    // has to ask for it separately.
    void need(const std::string& table, const std::string& id, const Value& row, const char* column, const Names& known,
              const char* kind) const {
        const Value* cell = row.find(column);
        if (!cell) return;
        for (const Value& each :
             cell->isList() ? std::vector(cell->asList().begin(), cell->asList().end()) : std::vector{*cell}) {
            const std::string name(each.asText());
            if (!name.empty() && name != "none" && !known.contains(name))
                tell(table, id, column,
                     std::string("there is no ") + kind + " \"" + name + "\"" + base::nearestNames(name, known));
        }
    }

    void tell(const std::string& table, const std::string& id, const std::string& column,
              const std::string& what) const {
        rows_.refuse(table, id, column, what);
    }

    // Only the root's own components are looked at, not those of its children.
    static bool isFormation(const TextForm::Node& node) {
        return std::ranges::any_of(node.components, [](const auto& each) { return each.name == "SplineWalker"; });
    }

    // Only a reference, so the rows must live as long as this object. checkStages builds it for a
    // single run.
    const KnownRows& rows_;
    const fs::path rewards_;
    Value enemyRows_;
    std::map<std::string, size_t, std::less<>> places_; // of each formation
    Names scripts_, templates_, waves_, maps_, music_, enemies_;
};

}

void checkStages(const fs::path& content, const KnownRows& rows) { Stages(content, rows).check(); }

}
