// Whether stages name what is there. A battle would begin all the same, and stand still or never end.
#include "base/Json.h"
#include "base/Nearest.h"
#include "battle/enemies/EnemyTypeHelper.h"
#include "packer/Assets.h"
#include "packer/Check.h"
#include "packer/EnemyRows.h"
#include "packer/References.h"
#include "tables/TableContent.h"
#include <algorithm>
#include <map>
#include <set>

namespace packer {

namespace fs = std::filesystem;
using base::Value;
using engine::TextForm;

namespace {

using Names = std::set<std::string, std::less<>>;

// What rows of Wave_Data may say in condition, decideFunc and defeatFunc. Names are compared
// letter by letter and others are told as mistakes, so a new one must be added here before content
// can use it.
const Names conditions{"waitStartSignal",  "waitScriptSignal",        "destroyAll",  "destroyGroup",  "destroyLegion",
                       "destrotLegionFix", "destroyLegionRandomBoss", "startCreate", "setRandomBoss", "setStartParam",
                       "setStartMapFx"};
const Names decisions{"randomBoss", "enableAuraSky", "defeatAddRateBoss", "manualVcolony", "autoVColony"};
const Names waitForGroups{"waitStartSignal", "destroyAll", "destroyGroup", "startCreate"}; // in their "triggerGroup"
const Names ends{"setVColonyRate", "addVColonyRate", "disableAuraSky"};

// The tables that check walks. Their order counts in groupOf, which takes the first of them that
// leads to the group.
constexpr const char* stageTables[] = {"stage_data_story", "stage_data_update", "stage_data_update_ev_sgl",
                                       "stage_data_update_ev_mlt", "stage_data_frontier"};

// Gathers the names of everything that exists in its constructor, then holds stages, waves and
// treasures against them in check. From then on nothing in it changes. Each mistake is thrown
// within an attempt of its own.
class Stages {
public:
    // Files are known by their bare names, without folder and ending: "battleAssets/a/b.template"
    // is "b". The folders walked here must exist, or the directory iterators throw.
    explicit Stages(const fs::path& content) : tables_(content / "tables"), rewards_(content / "server/rewards.json") {
        for (const auto& entry : fs::recursive_directory_iterator(content / "bundles/scriptAssets"))
            if (entry.path().extension() == ".txt") scripts_.insert(entry.path().stem());
        for (const auto& entry : fs::recursive_directory_iterator(content / "bundles/battleAssets"))
            if (entry.path().extension() == ".template") {
                templates_.insert(entry.path().stem());
                // A formation has as many places as its top node has children; membersOf counts by
                // this number later.
                if (const auto node = TextForm::read(textIn(entry.path()), theme); isFormation(node))
                    places_[entry.path().stem()] = node.children.size();
            }
        for (const auto& entry : fs::directory_iterator(tables_ / "Wave_Data")) waves_.insert(entry.path().stem());
        for (auto [list, table] :
             {std::pair{&maps_, "map"}, std::pair{&music_, "music"}, std::pair{&enemies_, "enemyParameter"}})
            for (auto [id, row] : TableContent::rowsOf(tables_, table).asMap()) list->insert(id.string());
        // The loop above keeps only the ids of the enemies. Their cells are kept here as well,
        // since membersOf needs their types and children.
        enemyRows_ = TableContent::rowsOf(tables_, "enemyParameter");
    }

    void check() const {
        for (const char* table : stageTables)
            for (auto [id, row] : TableContent::rowsOf(tables_, table).asMap()) checkStage(table, id.string(), row);
        for (const std::string& wave : waves_) checkWave(wave);
        checkTreasures();
    }

private:
    void checkStage(const std::string& table, const std::string& id, const Value& row) const {
        const Value* areas = row.find("areaNum");
        // The negative is raised to 0 before the cast: -1 as size_t would be a huge number, and
        // each list of the row would seem too short.
        const size_t count = areas ? size_t(std::max<int64_t>(areas->asInt64(), 0)) : 0;
        // With 3 areas a list of 2 entries is told and one of 4 passes. Cells that are no lists
        // aren't counted.
        for (auto [name, cell] : row.asMap())
            if (cell.isList() && name.string() != "additional" && cell.asList().size() < count)
                attempt([&] {
                    throw cellError(tables_, table, id, name.string(),
                                    "has " + std::to_string(cell.asList().size()) + " entries for " +
                                        std::to_string(count) + " areas");
                });
        // need is silent about a column that isn't there, so its absence is told here. There is no
        // cell to point at, hence areaNum as the place. A stage without areas may lack all four.
        for (const char* column : {"map", "wave", "scriptFiles", "stageTimeScore"})
            if (!row.find(column) && count > 0)
                tell(table, id, "areaNum", std::string("there is no \"") + column + "\"");
        need(table, id, row, "map", maps_, "map");
        need(table, id, row, "wave", waves_, "wave");
        need(table, id, row, "scriptFiles", scripts_, "script");
        need(table, id, row, "bgm", music_, "music");
        need(table, id, row, "resultBgm", music_, "music");
    }

    // Each row is a group, and its id is the number by which triggerGroup and the treasures name
    // it.
    void checkWave(const std::string& wave) const {
        const Value rows = TableContent::rowsOf(tables_ / "Wave_Data", wave);
        for (auto [id, row] : rows.asMap()) {
            const std::string key = id.string();
            need(wave, key, row, "condition", conditions, "condition");
            need(wave, key, row, "decideFunc", decisions, "function");
            need(wave, key, row, "defeatFunc", ends, "function");
            need(wave, key, row, "enemy", enemies_, "enemy");
            need(wave, key, row, "bgmName", music_, "music");
            need(wave, key, row, "formation", templates_, "formation");
            need(wave, key, row, "spline", templates_, "path");
            const Value *cell = row.find("condition"), *triggers = row.find("triggerGroup");
            const std::string condition(cell ? cell->asText() : "");
            // need lets a missing or empty condition pass, so that is told here.
            if (condition.empty()) tell(wave, key, "condition", "without a condition it never comes");
            bool hasZero = false;
            for (const Value& trigger : triggers ? triggers->asList() : std::span<const Value>()) {
                // Made whole before it becomes text: to_string of the double 2 would be "2.000000"
                // and would match no row id.
                const auto group = int64_t(trigger.asDouble());
                hasZero |= group == 0;
                // Only under these conditions does a positive trigger name a group of this wave.
                // Under others the number isn't looked up.
                if (group > 0 && waitForGroups.contains(condition) && !rows.contains(std::to_string(group)))
                    tell(wave, key, "triggerGroup", "there is no group " + std::to_string(group));
            }
            if (condition == "setStartParam" && !hasZero) tell(wave, key, "condition", "a start needs the trigger 0");
        }
    }

    // Who has a treasure must come, or nobody sees it fall.
    void checkTreasures() const {
        if (!exists(rewards_)) return;
        const std::string text = textIn(rewards_);
        for (auto [id, stage] : base::readJson(text)["stages"].asMap())
            for (const Value& treasure : stage["treasures"].asList()) {
                const Value *area = treasure.find("area"), *wave = treasure.find("wave_id");
                // A treasure with neither area nor wave_id is tied to no group and passes. With
                // only one of the two, the group stays null and is told as missing.
                if (!area && !wave) continue;
                const std::string name = wave ? std::to_string(wave->asInt64()) : "";
                const Value group = area && wave ? groupOf(id.string(), area->asInt64(), name) : Value();
                const Value* target = treasure.find("target"); // a member, counted from 1; none: the last one
                const size_t members = group.isNull() ? 0 : membersOf(group);
                // In a group of three a target of 3 passes; 4, 0 and negative ones don't. The sign
                // is tested before the cast, which would turn a negative target into a large
                // number.
                if (members && (!target || (target->asInt64() > 0 && size_t(target->asInt64()) <= members))) continue;
                // If members isn't 0 here, there is a target, because a group without one has
                // passed above. That is why it may be read.
                const std::string what = members
                                             ? "group " + name + " has no member " + std::to_string(target->asInt64()) +
                                                   ", only " + std::to_string(members)
                                             : "there is no such group";
                attempt([&] {
                    throw ContentError(rewards_, "a treasure of \"" + id.string() + "\": " + what,
                                       TableContent::lineOf(text, "\"" + id.string() + "\""));
                });
            }
    }
    // Finds the row of a treasure's group through the stage's wave list. Areas count from 1, so
    // area 2 takes the second wave. A table without the stage, or with too few waves, hands on to
    // the next one; if none has the group, the result is null.
    Value groupOf(const std::string& stage, int64_t area, const std::string& group) const {
        for (const char* table : stageTables) {
            const Value rows = TableContent::rowsOf(tables_, table);
            const Value *row = rows.find(stage), *waves = row ? row->find("wave") : nullptr;
            if (!waves || area <= 0 || area > int64_t(waves->size())) continue;
            const Value groups =
                TableContent::rowsOf(tables_ / "Wave_Data", std::string((*waves)[size_t(area - 1)].asText()));
            // Given back as a value, since groups ends with this round of the loop.
            if (const Value* found = groups.find(group)) return *found;
        }
        return {};
    }

    // As the battle counts them: a boss by its parts, all others by their places.
    size_t membersOf(const Value& group) const {
        const auto textOf = [&](const char* column) {
            const Value* cell = group.find(column);
            return std::string(cell ? cell->asText() : "");
        };
        const auto typeOf = [&](std::string_view enemy) {
            const Value type = EnemyRows::cell(enemyRows_, enemy, "type");
            return EnemyParams::Type(type.isNull() ? 0 : int(type.asDouble()));
        };
        const std::string enemy = textOf("enemy");
        // An enemy without a type counts as type 0.
        if (!EnemyTypeHelper::isBossBodyType(typeOf(enemy))) {
            const auto formation = places_.find(textOf("formation"));
            // A formation that isn't known counts as one place.
            return formation == places_.end() ? 1 : formation->second;
        }
        const Value parts = EnemyRows::cell(enemyRows_, enemy, "childIds");
        if (parts.isNull()) return 1;
        const auto isPart = [&](const Value& part) { return EnemyTypeHelper::isBossPartsType(typeOf(part.asText())); };
        // Only those children count that are parts by their own type: two parts and one other
        // child make 2. A boss without such children still counts as one member.
        return std::max<size_t>(1, size_t(std::ranges::count_if(parts.asList(), isPart)));
    }

    // Tells each name in the cell that known lacks, together with the nearest ones it has. The
    // cell may hold one name or a list; a missing cell, an empty name and "none" pass.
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

    void tell(const std::string& table, const std::string& id, const char* column, const std::string& what) const {
        attempt([&] {
            // The name alone decides the folder: one that waves_ has is looked for in Wave_Data,
            // all others among the tables.
            throw cellError(waves_.contains(table) ? tables_ / "Wave_Data" : tables_, table, id, column, what);
        });
    }

    static bool isFormation(const TextForm::Node& node) {
        return std::ranges::any_of(node.components, [](const auto& each) { return each.name == "SplineWalker"; });
    }

    fs::path tables_, rewards_;
    Value enemyRows_;
    std::map<std::string, size_t, std::less<>> places_; // of each formation
    Names scripts_, templates_, waves_, maps_, music_, enemies_;
};

}

void checkStages(const fs::path& content) { Stages(content).check(); }

}
